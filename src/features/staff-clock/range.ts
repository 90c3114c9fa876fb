import type { Id } from '@/common/types'

/** In degrees, as Chinese maps have them. */
export interface Point {
  longitude: Id
  latitude: Id
}

const earthRadius = 6378.137
const radians = (degrees: Id) => (Number(degrees) * Math.PI) / 180

/** In whole hundreds of metres, rounded down: whoever stands just behind the line is let in. */
export function metresBetween(a: Point, b: Point): number {
  const [from, to] = [radians(a.latitude), radians(b.latitude)]
  const north = Math.sin((from - to) / 2) ** 2
  const east = Math.sin((radians(a.longitude) - radians(b.longitude)) / 2) ** 2
  const kilometres = 2 * earthRadius * Math.asin(Math.sqrt(north + Math.cos(from) * Math.cos(to) * east))
  const tenthsOfMetres = Math.round(kilometres * 10_000)
  return Math.floor(tenthsOfMetres / 1000) * 100
}

export interface ClockRange {
  locationList?: readonly Point[] | null
  /** Metres. */
  deviation?: Id
}

export function isInside(point: Point | undefined, { locationList, deviation }: ClockRange): boolean {
  const radius = Math.trunc(Number(deviation))
  return Boolean(point && locationList?.some(place => metresBetween(place, point) <= radius))
}
