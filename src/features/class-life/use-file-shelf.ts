import { reactive, ref } from 'vue'
import type { ApiResponse } from '@/common/api/api'
import type { Id } from '@/common/types'
import { sent } from '@/common/utils/answers'
import { fileTools } from '@/common/utils/file_tool'
import { tip } from '@/common/utils/tip'
import { askText } from '@/components/ask-text'
import { useMarkedList } from '@/components/marked-list/use-marked-list'
import { usePagedList } from '@/components/paged-list/use-paged-list'
import { useOnce } from '@/components/use-once'
import { ask, toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'

interface ShelfFile {
  id: Id
  name: string
  /** A picture of it or of its kind; without one it gets the app's own. */
  face?: string
  fileUrl: string
  createTime: string
}

interface ShelfCalls<T> {
  load(page: { page: number; pageNum: number }): Promise<ApiResponse<T[]>>
  read(row: T): ShelfFile
  rename(id: Id, name: string): Promise<ApiResponse<unknown>>
  remove(ids: Id[]): Promise<ApiResponse<unknown>>
}

const beforeReload = 1000
const say = (text?: string) => toast(text)

/** Files that a teacher has put somewhere: opened by a tap, renamed one by one, deleted together. `FileShelf` draws them. */
export function useFileShelf<T>(calls: ShelfCalls<T>) {
  const page = usePage()
  const renaming = ref(false)
  /** The one whose name was changed last. */
  const touched = ref<Id>()

  const files = usePagedList<ShelfFile, T[]>(number => calls.load({ page: number, pageNum: 20 }), {
    size: 20,
    take: rows => rows.map(calls.read),
    empty: () => say('到底了'),
    emptyFirst: () => say('暂无数据'),
    failed: say,
  })
  const marked = useMarkedList(files, {
    question: { title: '删除', content: '确定删除所选中的图片吗？', grave: true },
    send: rows => calls.remove(rows.map(({ id }) => id)),
    done: () => say('删除成功'),
    pause: beforeReload,
    failed: say,
  })

  const naming = useOnce(async (id: Id, name: string, named: () => void) => {
    await sent(calls.rename(id, name), tip.error, say)
    named()
    say('修改成功')
    page.later(beforeReload, files.reload)
  })

  async function rename(id: Id): Promise<void> {
    touched.value = id
    await askText({
      title: '重命名',
      placeholder: '请输入文件名称',
      cancel: '取消',
      async send(name) {
        let done = false
        if (await ask({ title: '修改', content: '确定修改当前的文件名称吗？' }))
          await naming.run(id, name, () => (done = true))
        return done
      },
    })
  }

  function startRenaming(): void {
    renaming.value = true
  }

  function stopRenaming(): void {
    renaming.value = false
    touched.value = undefined
  }

  function tap({ id, fileUrl }: ShelfFile): void {
    if (renaming.value) void rename(id)
    else if (fileUrl) void fileTools.openFile(fileUrl)
  }

  void files.reload()
  page.onReachBottom(files.more)

  return reactive({ marked, renaming, touched, tap, startRenaming, stopRenaming })
}
