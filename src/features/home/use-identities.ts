import { ref, shallowRef } from 'vue'
import { leaveAccount } from '@/App/sign-out'
import { setUserInfo, store } from '@/App/store'
import { api } from '@/common/api/api'
import { succeeded } from '@/common/api/base-request'
import { session } from '@/common/api/session'
import type { UserRole } from '@/common/types'
import { ask, choose, toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { storage } from '@/platform/storage'
import { oneAtATime } from './one-at-a-time'

/** Whom the account can be, one teacher or one child's parent at a time, and who it is now. */
export function useIdentities() {
  const page = usePage()
  const roles = shallowRef(store.userInfo ? (storage.get<UserRole[]>('roleList') ?? []) : [])
  const position = ref(storage.get<number>('roleSelIndex') ?? 0)

  /** Whoever is current is remembered by their place in the list. */
  function become(index: number): void {
    const role = roles.value[index]!
    position.value = index
    storage.set('roleSelIndex', index)
    storage.set('token', role.token)
    storage.set('userInfo', role)
    setUserInfo(role)
  }

  /** False when there is nobody to be, or no answer; the user has been told. */
  async function load(): Promise<boolean> {
    const { acctToken } = session.tokens()
    const answer = await api.getUserRole<UserRole[] | null>({}).catch((problem?: string) => {
      toast(problem ?? '网络连接失败，请稍后重试')
    })
    if (!answer || session.tokens().acctToken !== acctToken) return false
    if (!succeeded(answer)) {
      toast(answer.msg)
      return false
    }
    if (!answer.data?.length) {
      void completeAccount()
      return false
    }
    roles.value = answer.data
    storage.set('roleList', answer.data)
    become(position.value < answer.data.length ? position.value : 0)
    return true
  }

  const completeAccount = oneAtATime(async () => {
    if (!(await page.inFront())) return
    const goes = await ask({
      title: '提示',
      content: '当前账号还没完善用户资料，请先前往设置完善',
      cancel: '退出程序',
      confirm: '立即前往',
    })
    const chosen = goes ? await choose(['绑定孩子', '申请成为教师']) : -1
    if (chosen === 0) await page.replace('/pages_other/login/bind/writebind')
    else if (chosen === 1) await page.open('/pages_task/bindClassTeacher/bindClassTeacher')
    else await leaveAccount()
  })

  return { roles, position, become, load }
}
