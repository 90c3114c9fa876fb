import { computed, reactive, ref, shallowRef } from 'vue'
import { globalData } from '@/App/app'
import { backlogItemClick } from '@/App/todo-walk'
import { api, succeeded } from '@/common/api/api'
import { teacherLeaveApi } from '@/common/api/teacher-leave-api'
import type { Id } from '@/common/types'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/told'
import { askText } from '@/components/ask-text'
import { useWholeList } from '@/components/paged-list/use-paged-list'
import { useOnce } from '@/components/use-once'
import { usePage } from '@/platform/screen'
import { decidedId, type TodoItem } from './todos'

interface TodoType {
  name: string
  type?: number
}

const all: TodoType = { name: '全部' }
const [agreed, refused] = [1, 2]

/** What waits for somebody. The to-do walk that starts here comes back after each item. */
export function useTodoList() {
  const page = usePage<{ telephone: string }>()
  const { telephone } = page.parameters
  const typeList = shallowRef([all])
  const typeSelIndex = ref(0)
  /** The row that was opened last, until its return has been dealt with. */
  const currentIndex = ref<number>()
  /** Set by the walk: the row at `currentIndex` is next. */
  const isGotoNext = ref(false)
  /** What was typed for somebody and has not gone out, by item. */
  const reasons = new Map<Id, string>()

  const list = useWholeList<TodoItem>(
    () =>
      api.backlogList({
        data: { type: typeList.value[typeSelIndex.value]?.type, telephone },
        message: '加载中',
        storage: { path: '/pages_message/sys_msg/sys_msg_list', data: { type: 2, telephone } },
      }),
    {
      key: ({ type, id }) => `${type} ${id}`,
      of: () => typeSelIndex.value,
      // Whoever comes back from the last item knows.
      empty: text => currentIndex.value === undefined && tip.success(text),
    },
  )

  async function getData(): Promise<void> {
    if (typeList.value.length === 1) void loadTypes()
    const came = await list.reload()
    // A newer question is under way.
    if (list.state === 'loading') return
    const at = came && isGotoNext.value ? currentIndex.value : undefined
    globalData.backlogList = [...list.rows]
    globalData.backlogIndex = 0
    isGotoNext.value = false
    currentIndex.value = undefined
    if (at !== undefined) open(Math.min(at, list.rows.length - 1))
  }

  async function loadTypes(): Promise<void> {
    const answer = await told(api.backlogType<TodoType[] | null>({ method: 'post' }), tip.error)
    if (answer) typeList.value = [all, ...(answer.data ?? [])]
  }

  function typeChange(index: number): void {
    typeSelIndex.value = index
    void getData()
  }

  function open(index: number): void {
    currentIndex.value = globalData.backlogIndex = index
    void backlogItemClick(list.rows[index]!, 2, page)
  }

  async function decide(item: TodoItem, verdict: Record<string, unknown>): Promise<void> {
    const { SelLeaveCommitRevoke } = Number(item.userFlag) === 1 ? teacherLeaveApi : api
    const data = { id: [decidedId(item)], ...verdict }
    const answer = await SelLeaveCommitRevoke({ data, message: '提交中' })
    if (!succeeded(answer)) return tip.error(answer.msg)
    reasons.delete(item.id)
    await getData()
  }

  const approve = useOnce((item: TodoItem) => decide(item, { status: agreed, reportFlag: 0 }))

  async function reject(item: TodoItem): Promise<void> {
    const send = async (reject: string) => {
      if (!reject.trim()) {
        tip.error('请填写驳回理由')
        return false
      }
      reasons.set(item.id, reject)
      await decide(item, { status: refused, reject }).catch(tip.error)
    }
    const value = reasons.get(item.id)
    const typed = await askText({ value, lines: 4, placeholder: '请输入驳回理由...', send })
    if (list.rows.some(({ id }) => id === item.id)) reasons.set(item.id, typed)
  }

  page.onShow(getData)
  page.onPullDown(getData)
  page.onReachBottom(getData)

  return {
    isGotoNext,
    currentIndex,
    todos: reactive({
      list,
      typeTexts: computed(() => typeList.value.map(({ name }) => name)),
      typeSelIndex,
      typeChange,
      open,
      approve,
      reject,
    }),
  }
}

export type TodoListState = ReturnType<typeof useTodoList>['todos']
