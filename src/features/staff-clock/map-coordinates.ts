import gcoord from 'gcoord'
import { settings } from '@/settings'
import type { Point } from './range'

/** Places are kept in GCJ-02; whoever draws the map may count differently. */
const ofService = settings.map.coordinates === 'WGS84' ? gcoord.WGS84 : gcoord.GCJ02

function turned({ longitude, latitude }: Point, from: typeof ofService, to: typeof ofService) {
  const [x, y] = gcoord.transform([Number(longitude), Number(latitude)], from, to)
  return { longitude: x, latitude: y }
}

export const toMap = (point: Point) => turned(point, gcoord.GCJ02, ofService)
export const fromMap = (point: Point) => turned(point, ofService, gcoord.GCJ02)
