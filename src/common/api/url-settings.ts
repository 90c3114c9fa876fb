import { storage } from '@/platform/storage'
import { settings } from '@/settings'

/**
 * Where the service is. One record for everybody: a server chosen while the app runs counts for the
 * next call of each reader.
 */
export const urlSettings = {
  domainName: '',
  baseUrl: '',
  /** Root of every path of the catalogue. */
  apiHost: '',
  imageUrl: '',
  /** Follows another server only at the next start. */
  iconUrl: '',
  /** Pictures taken at the school gate. */
  photoUrl: settings.gatePictures,
  onlineUrl: settings.onlineServer,
  testUrl: settings.testServer,
  testPhone: settings.testPhone,
  debug: settings.debug,
}

export function useServer(root: string): void {
  urlSettings.domainName = root
  urlSettings.baseUrl = urlSettings.imageUrl = `${root}/schoolApp`
  urlSettings.apiHost = `${root}/schoolApp/v1/`
}

/** The server chosen on this phone, if there is one, else the built-in one. */
export function followChosenServer(): void {
  const chosen = storage.get('catchUrl')
  if (chosen && chosen !== urlSettings.domainName) useServer(chosen)
}

export function startUrlSettings(): void {
  useServer(settings.service)
  followChosenServer()
  urlSettings.iconUrl = `${urlSettings.domainName}/image`
}
