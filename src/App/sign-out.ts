import { session } from '@/common/api/session'
import { pages, relaunch } from '@/platform/screen'
import { storage } from '@/platform/storage'
import { globalData } from './app'
import {
  setGivesHomework,
  setHaveScoreMenu,
  setHaveShopMenu,
  setMenuRedDots,
  setTabBarRedDots,
  setUserInfo,
} from './store'

const signIn = 'pages_other/login/login'

/** Ends the sign-in on this phone, whatever the reason: nobody is current, and sign-in stands alone. */
export async function leaveAccount(): Promise<void> {
  session.end()
  const open = pages()
  // Somebody may be typing there already.
  if (open.length === 1 && open[0]!.route === signIn) return
  await relaunch(`/${signIn}`)
}

/**
 * Clears what was kept of the identity in use. The sign-in page does it when it shows, whichever way
 * led there: the pages before it may read the identity until they have closed.
 */
export function forgetIdentity(): void {
  setUserInfo(null)
  setTabBarRedDots(null)
  setMenuRedDots({})
  setGivesHomework(undefined)
  setHaveShopMenu(false)
  setHaveScoreMenu(false)
  storage.remove('scoreUrl')
  storage.remove('Training')
  storage.remove('haveShopMenu')
  Object.assign(globalData, {
    dialogList: undefined,
    haveNewMessageDialogId: undefined,
    circleUnReadNum: undefined,
    backlogList: undefined,
    backlogIndex: 0,
  })
}
