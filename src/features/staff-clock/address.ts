import { request } from '@/platform/http'
import { settings } from '@/settings'
import { toMap } from './map-coordinates'
import type { Point } from './range'

/** What stands at a point, in words; nothing when nobody can tell. */
export async function addressAt(point: Point): Promise<string | undefined> {
  const { longitude, latitude } = toMap(point)
  const { addresses, addressField } = settings.map
  const url = addresses.replace('{longitude}', String(longitude)).replace('{latitude}', String(latitude))
  const { status, body } = await request({ method: 'GET', url }).catch(() => ({ status: 0, body: undefined }))
  const found = addressField
    .split('.')
    .reduce<unknown>((record, name) => (record as Record<string, unknown> | undefined)?.[name], body)
  return status === 200 && typeof found === 'string' && found ? found : undefined
}
