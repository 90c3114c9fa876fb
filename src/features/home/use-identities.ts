import { computed, ref, shallowRef } from 'vue'
import { resumePages } from '@/App/pending-page'
import { forgetIdentity, leaveAccount } from '@/App/sign-out'
import { setUserInfo, store } from '@/App/store'
import { api } from '@/common/api/api'
import { session } from '@/common/api/session'
import type { UserRole } from '@/common/types'
import { told } from '@/common/utils/answers'
import { oneAtATime } from '@/common/utils/one-at-a-time'
import { useLatest } from '@/components/use-latest'
import { ask, choose, toast } from '@/platform/overlay'
import { pagesWait, usePage } from '@/platform/screen'
import { storage } from '@/platform/storage'

/** Whom the account can be, one teacher or one child's parent at a time, and who it is now. */
export function useIdentities() {
  const page = usePage()
  const latest = useLatest()
  /** Whose pages wait behind a sign-in is not yet back: it may be somebody else. */
  const known = ref(!pagesWait())
  const now = computed(() => (known.value ? store.userInfo : null))
  const roles = shallowRef(now.value ? (storage.get<UserRole[]>('roleList') ?? []) : [])
  const position = ref(storage.get<number>('roleSelIndex') ?? 0)

  function become(index: number): void {
    const role = roles.value[index]!
    if (pagesWait() && !isNow(role)) forgetIdentity()
    known.value = true
    position.value = index
    storage.set('roleSelIndex', index)
    storage.set('token', role.token)
    storage.set('userInfo', role)
    setUserInfo(role)
  }

  /**
   * Whether there is somebody to be, or the list is `lost`; the user has been told. Nothing when it is being
   * asked for anew.
   */
  async function load(): Promise<boolean | 'lost' | undefined> {
    const { acctToken } = session.tokens()
    let failed = false
    const answer = await told(latest(api.getUserRole<UserRole[] | null>({})), text => {
      failed = true
      toast(text)
    })
    if (session.tokens().acctToken !== acctToken) return undefined
    if (!answer) return failed ? 'lost' : undefined
    if (!answer.data?.length) {
      // Whoever was about to become a parent or a teacher goes on with it.
      if (store.userInfo || !pagesWait()) beNobody()
      void resumePages(page).then(completeAccount)
      return false
    }
    roles.value = answer.data
    storage.set('roleList', answer.data)
    become(placeIn(answer.data))
    void resumePages(page)
    return true
  }

  const isNow = ({ userId, identity, id }: UserRole) => {
    const now = store.userInfo
    return userId === now?.userId && identity === now.identity && id === now.id
  }

  /** Whoever is current stays so, also when somebody before them in the list has gone. */
  function placeIn(all: UserRole[]): number {
    const now = store.userInfo
    const same = all.findIndex(({ id, identity }) => id === now?.id && identity === now.identity)
    if (same >= 0) return same
    return position.value < all.length ? position.value : 0
  }

  function beNobody(): void {
    roles.value = []
    for (const key of ['token', 'userInfo', 'roleList']) storage.remove(key)
    forgetIdentity()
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

  return { now, roles, position, become, load }
}
