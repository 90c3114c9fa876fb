import { store } from '@/App/store'
import type { UserRole } from '@/common/types'
import { ask } from '@/platform/overlay'
import { open, usePage } from '@/platform/screen'
import { settings } from '@/settings'
import { isKindergarten } from './menu'
import { oneAtATime } from './one-at-a-time'

/** Asks whoever has no face photo yet to take one; the question waits until home is in front. */
export function useFacePhoto(): () => Promise<void> {
  const page = usePage()

  return oneAtATime(async () => {
    await page.inFront()
    if (!store.userInfo || !lacksPhoto(store.userInfo)) return
    const now = await ask({
      title: '提示',
      content: '当前账号还没设置人脸照片',
      cancel: '暂不设置',
      confirm: '立即设置',
    })
    if (now) await open('/pages_other/updata_photo/updata_photo')
  })
}

function lacksPhoto(user: UserRole): boolean {
  return !user.image && !isKindergarten(user) && !settings.classesWithoutPhoto.includes(Number(user.classId))
}
