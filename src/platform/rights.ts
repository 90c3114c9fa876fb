import { capture, captureFailure, release } from './capture'
import { native } from './native'

/** Android's names, without "android.permission.". */
export type Right = 'CAMERA' | 'RECORD_AUDIO' | 'ACCESS_FINE_LOCATION'

/** 1 granted, 0 refused just now, −1 refused for good: only the system's settings can change it. */
export type RightAnswer = 1 | 0 | -1

/** A refusal that comes faster than anybody reads and taps was made earlier, and nobody was asked. */
const tapTakes = 400

/** Asks the user where the system has to; fails when there is nothing to ask for (no camera). */
export function askRight(right: Right): Promise<RightAnswer> {
  if (right === 'ACCESS_FINE_LOCATION') return native ? askLocationOnPhone() : answerOf(locate)
  return answerOf(() => openOnce(right === 'CAMERA' ? { video: true } : { audio: true }))
}

const named = { camera: 'CAMERA', record: 'RECORD_AUDIO', location: 'ACCESS_FINE_LOCATION' } as const

export function hasRight(kind: keyof typeof named): Promise<boolean> {
  return askRight(named[kind]).then(
    answer => answer === 1,
    () => false,
  )
}

/** Whether the phone's location service is on; a browser does not tell, so there it counts as on. */
export async function locationServiceOn(): Promise<boolean> {
  if (!native) return true
  const { Geolocation } = await import('@capacitor/geolocation')
  return Geolocation.checkPermissions().then(
    () => true,
    () => false,
  )
}

async function askLocationOnPhone(): Promise<RightAnswer> {
  const { Geolocation } = await import('@capacitor/geolocation')
  const { location } = await Geolocation.requestPermissions({ permissions: ['location'] })
  if (location === 'granted') return 1
  return location === 'denied' ? -1 : 0
}

/** The web has no question of its own: using the thing asks. */
async function answerOf(use: () => Promise<void>): Promise<RightAnswer> {
  const asked = performance.now()
  try {
    await use()
    return 1
  } catch (error) {
    if (!isRefusal(error)) throw new Error(captureFailure(error), { cause: error })
    return performance.now() - asked < tapTakes ? -1 : 0
  }
}

function isRefusal(error: unknown): boolean {
  return error instanceof DOMException && error.name === 'NotAllowedError'
}

async function openOnce(wanted: MediaStreamConstraints): Promise<void> {
  release(await capture(wanted))
}

function locate(): Promise<void> {
  return new Promise((resolve, reject) => {
    navigator.geolocation.getCurrentPosition(
      () => resolve(),
      // Allowed, though the place can't be told right now.
      ({ code, message, PERMISSION_DENIED }) =>
        code === PERMISSION_DENIED ? reject(new DOMException(message, 'NotAllowedError')) : resolve(),
      // Any place will do: the question was only whether it may be told.
      { maximumAge: Infinity, timeout: 5000 },
    )
  })
}
