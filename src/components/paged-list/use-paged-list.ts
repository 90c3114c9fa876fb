import { reactive } from 'vue'
import { type ApiResponse, succeeded } from '@/common/api/base-request'
import { tip } from '@/common/utils/tip'
import { usePage } from '@/platform/screen'
import { useLatest } from '../use-latest'

/** The service puts a page's rows into one of these places. */
export type Rows<T> = T[] | { records: T[] } | { rows: T[] } | { list: T[] }

/** A function of `tip`, one of the page's own, or `silently`. */
export type Tell = (text: string) => unknown
export const silently: Tell = () => {}

export interface PagedListOptions<T> {
  /** What tells a row from others; without it the row's `id`. */
  key?(row: T): unknown
  /** Rows a page, if the page asks for a certain number. */
  size?: number
  /** A page without rows. */
  empty?: Tell
  /** The first page without rows, where it is told differently. */
  emptyFirst?: Tell
  /** Success without any data, where it is told differently; gets the service's text. */
  missing?: Tell
  /** The service said no; gets its text. */
  refused?: Tell
  /** The call was rejected; gets the text, if there is one. */
  failed?: Tell
}

export interface PagedList<T> {
  rows: T[]
  /** `more`: there may be further pages. `failed`: the last page asked for did not come. */
  readonly state: 'loading' | 'more' | 'end' | 'failed'
  /** The row whose page was opened from here: remember it for `refreshRow`. A reload forgets it. */
  opened: number | undefined
  readonly keyOf: (row: T) => unknown
  /** From page 1 again. Settles with the answer, whatever it is. */
  reload(): Promise<void>
  /** The next page; nothing new is asked while a page is on its way. */
  more(): Promise<void>
  /** Reloads as many pages as it takes to show `count` rows. */
  reloadTo(count: number): Promise<void>
  /** Asks for one row anew, by default for the opened one; reloads if another has taken its place. */
  refreshRow(index?: number): Promise<void>
  /** Takes out a row that the service's list no longer holds either. */
  remove(index: number): void
}

/** What it takes to draw a list; one that comes as a whole has it too. */
export type ShownList<T> = Pick<PagedList<T>, 'rows' | 'state' | 'keyOf' | 'reload' | 'more'>

/** How long the old rows stay in sight when the list is asked for anew: quick answers don't flicker. */
const patience = 300
const nothingMore = '没有更多数据了'

/**
 * A list that comes in pages. `<PagedList>` draws it.
 *
 *     const notices = usePagedList(page => api.getSchoolNoticeList<Paged<Notice>>({ data: { page } }))
 *     page.onShow(notices.reload)
 *     page.onPullDown(notices.reload)
 *     page.onReachBottom(notices.more)
 */
export function usePagedList<T>(
  load: (page: number) => Promise<ApiResponse<Rows<T>>>,
  options: PagedListOptions<T> = {},
): PagedList<T> {
  const {
    key = (row: T) => (row as { id?: unknown } | null)?.id,
    empty = tip.showNoneMessage,
    emptyFirst = empty,
    missing = () => empty(nothingMore),
    refused = tip.error,
    failed = tip.error,
  } = options
  const page = usePage()
  const latest = useLatest()
  const latestRow = useLatest()
  let lastPage = 0
  let size = options.size ?? 0
  let shortened = false
  let running = Promise.resolve()
  let keepRows = () => {}

  const list = reactive({
    rows: [],
    state: 'end',
    opened: undefined,
    keyOf: key,
    reload,
    more,
    reloadTo,
    refreshRow,
    remove,
  }) as { -readonly [Name in keyof PagedList<T>]: PagedList<T>[Name] }

  function reload(): Promise<void> {
    lastPage = 0
    shortened = false
    list.opened = undefined
    keepRows()
    keepRows = page.later(patience, clear)
    return (running = ask(1))
  }

  function more(): Promise<void> {
    if (list.state === 'loading') return running
    return (running = ask(nextPage()))
  }

  async function reloadTo(count: number): Promise<void> {
    await reload()
    while (list.state === 'more' && list.rows.length < count) await more()
  }

  /** Where rows were taken out, those behind them have moved up, over the border of the pages. */
  function nextPage(): number {
    return shortened && size ? Math.floor(list.rows.length / size) + 1 : lastPage + 1
  }

  async function ask(number: number): Promise<void> {
    list.state = 'loading'
    const answer = await latest(fetchPage(number))
    if (!answer) return
    keepRows()
    const { rows, tell } = answer
    if (!lastPage) clear()
    const fresh = rows && withoutKnown(rows)
    if (!fresh?.length) {
      list.state = rows ? 'end' : 'failed'
      // Rows that stand here already are no news, and no reason to say so.
      if (!rows?.length) tell()
      return
    }
    size ||= fresh.length
    lastPage = number
    list.rows.push(...fresh)
    // Known rows count too: a full page has another one behind it.
    list.state = rows!.length < (options.size ?? 0) ? 'end' : 'more'
  }

  /** Another list is read from its top, also where the old rows have stood until now. */
  function clear(): void {
    if (list.rows.length) page.scrollTo(0, false)
    list.rows = []
  }

  /** The page's rows, and what there is to say when it brings none. */
  async function fetchPage(number: number): Promise<{ rows?: T[]; tell(): unknown }> {
    try {
      const answer = await load(number)
      if (!succeeded(answer)) return { tell: () => refused(answer.msg) }
      const rows = rowsIn(answer.data)
      if (!rows) return { rows: [], tell: () => missing(answer.msg) }
      return { rows, tell: () => (number === 1 ? emptyFirst : empty)(nothingMore) }
    } catch (problem) {
      if (problem instanceof Error) reportError(problem)
      return { tell: () => failed(typeof problem === 'string' ? problem : '') }
    }
  }

  function withoutKnown(rows: T[]): T[] {
    if (!shortened) return rows
    const known = new Set(list.rows.map(key))
    return rows.filter(row => !known.has(key(row)))
  }

  async function refreshRow(index = list.opened): Promise<void> {
    const shown = index === undefined ? undefined : list.rows[index]
    if (index === undefined || shown === undefined) return
    if (!size) return reload()
    const answer = await latestRow(fetchPage(Math.floor(index / size) + 1))
    // A list that changed meanwhile has newer rows than this answer.
    if (!answer || list.rows[index] !== shown) return
    if (!answer.rows) return void answer.tell()
    const fresh = answer.rows[index % size]
    if (fresh === undefined || key(fresh) !== key(shown)) return reload()
    list.rows[index] = fresh
    list.opened = undefined
  }

  function remove(index: number): void {
    list.rows.splice(index, 1)
    list.opened = undefined
    shortened = true
    // A list that is worked off has nothing left to scroll for long before it is empty.
    if (list.rows.length <= size / 2 && list.state === 'more') void more()
  }

  return list
}

function rowsIn<T>(data: Rows<T> | null | undefined): T[] | undefined {
  if (!data || Array.isArray(data)) return data ?? undefined
  const { records, rows, list } = data as Partial<Record<'records' | 'rows' | 'list', T[]>>
  return records ?? rows ?? list
}
