import { reactive, ref } from 'vue'
import { api } from '@/common/api/api'
import { quietly, sent } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { usePagedList } from '@/components/paged-list/use-paged-list'
import { useOnce } from '@/components/use-once'
import { usePage } from '@/platform/screen'
import type { SystemMessage } from './system-message'

const num = 20

/** What the school tells somebody, unread (tab 0) and read (tab 1). */
export function useMessageCentre(start: number) {
  const page = usePage()
  const tabIndex = ref(start)
  let refreshing = false

  const list = usePagedList<SystemMessage>(
    (number, isRefresh) => {
      refreshing = isRefresh
      const message = isRefresh ? '更新数据中' : '加载中'
      return api.msgStatus({ data: { page: number, status: tabIndex.value, num }, message })
    },
    {
      size: num,
      of: () => tabIndex.value,
      empty: text => tip.success(text),
      // Nobody has asked for the news of a row that they come back to.
      refused: text => refreshing || tip.error(text),
      failed: text => refreshing || tip.error(text),
    },
  )

  function tabclick(index: number): void {
    tabIndex.value = index
    void list.reload()
  }

  async function open({ id, pagePath }: SystemMessage, index: number): Promise<void> {
    list.opened = index
    if (!pagePath) return void page.open('/pages_message/sys_msg/sys_msg_detail', { id })
    // Only tells the service that the message was opened.
    void quietly(api.sysMsgDetail({ data: { id }, method: 'post' }))
    if (!(await page.goTo(pagePath, {}, { animated: false }))) await showRead()
  }

  /** The message that was opened is read by now. */
  async function showRead(): Promise<void> {
    if (list.rows[list.opened ?? -1]?.readFlag) await list.refreshRow()
  }

  const clearMsg = useOnce(async () => {
    if (!list.rows.length) return
    await sent(api.allRead({ method: 'post', message: '操作中' }))
    void list.reload()
  })

  void list.reload()
  page.onShow(showRead)
  page.onPullDown(list.reload)
  page.onReachBottom(list.more)

  return reactive({ list, tabIndex, tabclick, open, clearMsg })
}

export type MessageCentreState = ReturnType<typeof useMessageCentre>
