import type { PluginListenerHandle } from '@capacitor/core'
import { native } from './native'
import { followStream } from './push-stream'
import { storage } from './storage'

export interface PushMessage {
  /** As it was sent: a record, or text (JSON, as a rule). */
  payload: Record<string, unknown> | string
  /** "receive" from the service, "local" from this phone's own `notify`. */
  type: 'receive' | 'local'
}

interface PushListener {
  /** While the app is in front. `true` when the user reads it there already: nothing else then shows it. */
  arrived(message: PushMessage): unknown
  /** The user tapped the notification. */
  tapped(message: PushMessage): void
}

export interface Notice {
  title: string
  content: string
  payload: PushMessage['payload']
}

declare const __ANDROID_PUSH__: boolean

const idKey = 'clientid'
const listeners = new Set<PushListener>()
let streamAddress: string | undefined

/** Where a browser hears of messages: an event stream that takes the client id as `cid`. */
export function configurePush(address: string): void {
  streamAddress = address
}

/**
 * Keeps the name under which the push service knows this phone as `clientid`, from now on also when the
 * service renews it. A phone without push has none, and does without.
 */
export async function keepClientId(): Promise<void> {
  if (!native) return void idOfBrowser()
  // Without the service's file the plugin would end the whole app.
  if (native === 'android' && !__ANDROID_PUSH__)
    return console.warn('no push: built without phone/google-services.json')
  try {
    await registerPhone()
  } catch (problem) {
    console.warn('no push client id', problem)
  }
}

function idOfBrowser(): string {
  const known = storage.get(idKey)
  if (known) return known
  const id = Array.from(crypto.getRandomValues(new Uint8Array(16)), byte =>
    byte.toString(16).padStart(2, '0'),
  ).join('')
  storage.set(idKey, id)
  return id
}

let hearsOfId: Promise<unknown> | undefined

async function registerPhone(): Promise<void> {
  const { PushNotifications } = await import('@capacitor/push-notifications')
  hearsOfId ??= Promise.all([
    PushNotifications.addListener('registration', ({ value }) => storage.set(idKey, value)),
    PushNotifications.addListener('registrationError', ({ error }) =>
      console.warn('no push client id', error),
    ),
  ])
  await hearsOfId
  // Whoever has refused is not asked again at each start.
  if (!storage.get(idKey)) await PushNotifications.requestPermissions()
  await PushNotifications.register()
}

/** Hears messages until the returned function is called. */
export function listenForPush(listener: PushListener): () => void {
  listeners.add(listener)
  const source = native ? listenOnPhone(listener) : listenInBrowser(listener)
  return () => {
    listeners.delete(listener)
    source.then(
      stop => stop(),
      () => undefined,
    )
  }
}

/** Shows a notification of the app's own; tapping it counts as tapping a message with this payload. */
export async function notify({ title, content, payload }: Notice): Promise<void> {
  if (!native) return notifyInBrowser({ title, content }, { payload, type: 'local' })
  const { LocalNotifications } = await import('@capacitor/local-notifications')
  // A number of its own each, or it would take the place of the one before.
  const id = Date.now() % 2 ** 31
  await LocalNotifications.schedule({ notifications: [{ id, title, body: content, extra: { payload } }] })
}

/** The number on the app's icon; 0 or less clears it. */
export async function badge(count: number): Promise<void> {
  if (!native) return navigator.setAppBadge?.(Math.max(0, count)).catch(() => undefined)
  const { Badge } = await import('@capawesome/capacitor-badge')
  // On iOS a number would ask the user for itself alone, before push asks for all that it needs.
  if ((await Badge.checkPermissions()).display !== 'granted') return
  await (count > 0 ? Badge.set({ count }) : Badge.clear())
}

async function listenOnPhone({ arrived, tapped }: PushListener): Promise<() => void> {
  const [{ PushNotifications }, { LocalNotifications }] = await Promise.all([
    import('@capacitor/push-notifications'),
    import('@capacitor/local-notifications'),
  ])
  const handles = await Promise.all([
    PushNotifications.addListener('pushNotificationReceived', ({ data }) =>
      arrived({ payload: data, type: 'receive' }),
    ),
    PushNotifications.addListener('pushNotificationActionPerformed', ({ notification }) =>
      tapped({ payload: notification.data, type: 'receive' }),
    ),
    LocalNotifications.addListener('localNotificationReceived', ({ extra }) =>
      arrived({ payload: extra?.payload, type: 'local' }),
    ),
    LocalNotifications.addListener('localNotificationActionPerformed', ({ notification }) =>
      tapped({ payload: notification.extra?.payload, type: 'local' }),
    ),
  ])
  return () => removeAll(handles)
}

function removeAll(handles: PluginListenerHandle[]): void {
  for (const handle of handles) void handle.remove()
}

async function listenInBrowser({ arrived }: PushListener): Promise<() => void> {
  if (!streamAddress) return () => undefined
  const query = new URLSearchParams({ cid: idOfBrowser() })
  return followStream(`${streamAddress}?${query}`, text => {
    const message: PushMessage = { payload: readable(text), type: 'receive' }
    const isRead = arrived(message) === true
    // On a phone the system shows what the service sends.
    const { title, content } = message.payload as Partial<Notice>
    if (title && !isRead) void notifyInBrowser({ title, content: content ?? '' }, message)
  })
}

function readable(text: string): PushMessage['payload'] {
  try {
    const payload: unknown = JSON.parse(text)
    return payload instanceof Object ? (payload as Record<string, unknown>) : text
  } catch {
    return text
  }
}

async function notifyInBrowser(
  shown: { title: string; content: string },
  message: PushMessage,
): Promise<void> {
  const tapped = () => listeners.forEach(listener => listener.tapped(message))
  if (document.hidden && showBySystem(shown, tapped)) return
  const { showBanner } = await import('./push-banner')
  showBanner(shown, tapped)
}

function showBySystem({ title, content }: { title: string; content: string }, tapped: () => void): boolean {
  if (!('Notification' in window) || Notification.permission !== 'granted') return false
  try {
    new Notification(title, { body: content }).onclick = () => {
      window.focus()
      tapped()
    }
    return true
  } catch {
    // Android's browsers leave notifications to service workers.
    return false
  }
}
