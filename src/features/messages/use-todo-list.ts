import { computed, reactive, ref, shallowRef, toRef, watch } from 'vue'
import { globalData } from '@/App/app'
import { backlogItemClick } from '@/App/todo-walk'
import { api } from '@/common/api/api'
import { teacherLeaveApi } from '@/common/api/teacher-leave-api'
import type { Id } from '@/common/types'
import { sent, told } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { useWholeList } from '@/components/paged-list/use-paged-list'
import { useOnce } from '@/components/use-once'
import { useUnsent } from '@/components/use-unsent'
import { askReason } from '@/components/verdict/ask-reason'
import { awaitedId } from '@/components/verdict/leave-state'
import { usePage } from '@/platform/screen'
import type { TodoItem } from './todos'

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

  let asked = 0

  const list = useWholeList<TodoItem>(
    () =>
      api.backlogList({
        data: { type: typeList.value[typeSelIndex.value]?.type, telephone },
        message: '加载中',
        storage: { path: '/pages_message/sys_msg/sys_msg_list', data: { type: 2, telephone } },
      }),
    { key: ({ type, id }) => `${type} ${id}`, of: () => typeSelIndex.value },
  )

  // The pages of the walk count what is left.
  watch(
    () => list.rows,
    rows => (globalData.backlogList = [...rows]),
    { flush: 'sync' },
  )

  async function getData(): Promise<void> {
    if (typeList.value.length === 1) void loadTypes()
    const before = list.rows
    const mine = ++asked
    let came = await list.reload()
    // It may have been brought up to date in between: then that answer counts.
    while (list.state === 'loading' && mine === asked && !page.closed) came = await list.more()
    if (mine !== asked) return
    const at = currentIndex.value
    const goesOn = came && isGotoNext.value && at !== undefined
    isGotoNext.value = false
    currentIndex.value = undefined
    globalData.backlogIndex = 0
    if (goesOn) open(placeOfNext(before.slice(at)))
    // Whoever comes back from the last item knows.
    else if (at === undefined && list.state === 'end' && !list.rows.length) void tip.success('没有更多数据了')
  }

  /** Of the first that still waits: what has arrived above has moved it. */
  function placeOfNext(expected: TodoItem[]): number {
    const keys = list.rows.map(list.keyOf)
    const places = expected.map(item => keys.indexOf(list.keyOf(item)))
    return places.find(place => place >= 0) ?? keys.length - 1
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

  const decision = useOnce(async (item: TodoItem, verdict: Record<string, unknown>) => {
    const { SelLeaveCommitRevoke } = Number(item.userFlag) === 1 ? teacherLeaveApi : api
    await sent(SelLeaveCommitRevoke({ data: { id: [awaitedId(item)], ...verdict }, message: '提交中' }))
    void getData()
  })

  async function reject(item: TodoItem): Promise<void> {
    const refuse = (reason: string) => decision.run(item, { status: refused, reject: reason })
    reasons.set(item.id, await askReason(reasons.get(item.id), refuse))
  }

  useUnsent(() => list.rows.map(({ id }) => reasons.get(id)).filter(Boolean))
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
      deciding: toRef(decision, 'busy'),
      approve: (item: TodoItem) => decision.run(item, { status: agreed, reportFlag: 0 }),
      reject,
    }),
  }
}

export type TodoListState = ReturnType<typeof useTodoList>['todos']
