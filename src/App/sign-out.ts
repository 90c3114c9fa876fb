import { session } from '@/common/api/session'
import { forgetFiles } from '@/platform/phone-file'
import { dismiss, relaunch } from '@/platform/screen'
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

/** The user leaves by their own hand: nothing stays open. */
export function leaveAccount(): Promise<boolean> {
  session.end()
  dismiss()
  return relaunch('/pages_other/login/login')
}

/**
 * Clears what was kept of the identity in use, the pages that wait for it included. The sign-in page does
 * it when it shows and nobody is waited for, else whoever finds that somebody else has come.
 */
export function forgetIdentity(): void {
  dismiss()
  void forgetFiles()
  storage.remove('gotoPage')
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
    tappedDialogId: undefined,
    circleUnReadNum: undefined,
    backlogList: undefined,
    backlogIndex: 0,
  })
}
