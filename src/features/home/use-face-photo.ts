import { isAtHome } from '@/App/at-home'
import { store } from '@/App/store'
import type { UserRole } from '@/common/types'
import { oneAtATime } from '@/common/utils/one-at-a-time'
import { ask } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { settings } from '@/settings'
import { isKindergarten } from './menu'

/** Asks whoever has no face photo yet to take one. */
export function useFacePhoto(): () => Promise<void> {
  const page = usePage()

  return oneAtATime(async () => {
    // A home that was opened anew meanwhile asks for itself.
    if (!(await isAtHome()) || page.closed) return
    if (!store.userInfo || !lacksPhoto(store.userInfo)) return
    const now = await ask({
      title: '提示',
      content: '当前账号还没设置人脸照片',
      cancel: '暂不设置',
      confirm: '立即设置',
    })
    if (now) await page.open('/pages_other/updata_photo/updata_photo')
  })
}

function lacksPhoto(user: UserRole): boolean {
  return !user.image && !isKindergarten(user) && !settings.classesWithoutPhoto.includes(Number(user.classId))
}
