import { toast } from '@/platform/overlay'
import { interrupt, pages, pagesWait, relaunch } from '@/platform/screen'
import { storage } from '@/platform/storage'
import { session } from './session'

const signInPage = 'pages_other/login/login'
const guide = 'pages/guideindex/index'
export const signInFirst = '请先登录'

let leading = false

/** It has ended by itself, and nobody is back yet. */
export const isInterrupted = () => leading || pagesWait()

/**
 * The sign-in has ended, and not by the user's own hand: the open pages wait until the same person is back.
 * Once for all who notice it together; whoever is on the way in already is not led back to its beginning.
 * Tells whether it was the first to notice.
 */
export function leadToSignIn(): boolean {
  session.end()
  const entrance = storage.get('launchflag') ? signInPage : guide
  if (leading || [signInPage, guide].includes(pages()[0]?.route ?? '')) return false
  leading = true
  const led = entrance === guide ? relaunch(`/${guide}`) : interrupt(`/${signInPage}`)
  void led.finally(() => (leading = false))
  return true
}

/** Whoever has not passed the guide yet meets that first; their call stays open for good. */
export function refuseUnsigned<T>(): Promise<T> {
  const isFirst = leadToSignIn()
  if (!storage.get('launchflag')) return new Promise<T>(() => {})
  if (isFirst) toast(signInFirst, { icon: 'error' })
  return Promise.reject<T>(signInFirst)
}
