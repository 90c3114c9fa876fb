import { reactive } from 'vue'
import type { ApiResponse } from '@/common/api/base-request'
import { strange } from '@/common/api/as-agreed'
import { answerTo, reasonOf, silently, type Tell } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { rowsMoved } from '@/platform/moved-rows'
import { usePage } from '@/platform/screen'
import { useLatest } from '../use-latest'
import { useUpToDate } from '../use-up-to-date'

/** The service puts a page's rows into one of these places. */
export type Rows<T> = T[] | { records: T[] } | { rows: T[] } | { list: T[] }

/** `refreshing`: nobody has asked for it, and rows stand there already: the cover may have another text or none. */
export type LoadPage<D> = (page: number, refreshing: boolean) => Promise<ApiResponse<D>>

export interface PagedListOptions<T> {
  /**
   * What tells a row from others; without it the row's `id`. A row that is known by its key does not
   * come a second time: where rows of two kinds stand together, the key needs both kind and id.
   */
  key?(row: T): unknown
  /** Rows a page, if the page asks for a certain number. */
  size?: number
  /**
   * What is asked, besides the page: `() => [tab.value, childId.value]`. As long as that is the same, a
   * reload leaves the old rows in sight until new ones come, also when it fails.
   */
  of?(): unknown
  /** The old rows stay even for another question that brings none: filters that wait for their rows. */
  keepsRows?(): boolean
  /** A page without rows. */
  empty?: Tell
  /** The first page without rows, where it is told differently; it never bears a tick, for nothing was done. */
  emptyFirst?: Tell
  /** Success without any data, where it is told differently; gets the service's text. */
  missing?: Tell
  /** The service said no; gets its text. */
  refused?: Tell
  /** The call was rejected; gets the text, if there is one. */
  failed?: Tell
}

export interface TakingOptions<T, D> extends PagedListOptions<T> {
  /** Gives the rows where they lie elsewhere, and may keep the totals that come along with them. */
  take(data: D): T[] | null | undefined
}

/** `loading` also before anything was asked: nobody knows yet whether there are rows. */
type State = 'loading' | 'more' | 'end' | 'failed'

/** What it takes to draw a list. */
export interface ShownList<T> {
  /** Another array after each reload. */
  rows: T[]
  /** `more`: there may be further pages. `failed`: the last page asked for did not come. */
  readonly state: State
  /** Said where there are no rows, instead of the page's word for it. */
  readonly why?: string
  readonly keyOf: (row: T) => unknown
  /** Grows when there is something else to read, from its top. */
  readonly begun?: number
  reload(): Promise<unknown>
  more(): Promise<unknown>
  /** As `more`, where nobody has asked for it: without a cover and without a word. */
  fillWindow?(): Promise<unknown>
}

export interface PagedList<T> extends ShownList<T> {
  /** The row whose page was opened from here: remember it for `refreshRow`. A reload forgets it. */
  opened: number | undefined
  readonly begun: number
  /** From page 1 again. Settles with the answer, whatever it is: `true` when rows came. */
  reload(): Promise<boolean>
  /** Brings all that stands there up to date, behind the user's back: without a cover and without a word. */
  refresh(): Promise<boolean>
  /** The next page; nothing new is asked while a page is on its way. */
  more(): Promise<boolean>
  /** Asks anew for the pages of the first `count` rows, all at once. The reader's place stays. */
  reloadTo(count: number): Promise<boolean>
  /** Asks anew for the page of this row. Those before stay, those behind come again by scrolling. */
  reloadFrom(index: number): Promise<boolean>
  /** Brings the page of a row up to date, by default of the opened one. */
  refreshRow(index?: number): Promise<void>
  /** Takes out a row that the service's list no longer holds either. */
  remove(index: number): void
}

interface Brought<T> {
  /** Absent when the page did not come. */
  rows?: T[]
  /** Says why there are none. */
  tell(): unknown
}

/** How long the old rows stay in sight when something else is asked: quick answers don't flicker. */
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
export function usePagedList<T>(load: LoadPage<Rows<T>>, options?: PagedListOptions<T>): PagedList<T>
export function usePagedList<T, D>(load: LoadPage<D>, options: TakingOptions<T, D>): PagedList<T>
export function usePagedList<T>(
  load: LoadPage<unknown>,
  options: PagedListOptions<T> & Partial<TakingOptions<T, never>> = {},
): PagedList<T> {
  const {
    key = (row: T) => (row as { id?: unknown }).id,
    of = () => undefined,
    keepsRows = () => false,
    take = rowsIn<T>,
    empty = tip.showNoneMessage,
    emptyFirst = empty === tip.success ? tip.showNoneMessage : empty,
    missing,
    refused = tip.error,
    failed = tip.error,
  } = options
  const page = usePage()
  const latest = useLatest()
  const latestRow = useLatest()
  let size = options.size ?? 0
  /** The last page that brought rows. */
  let lastPage = 0
  /** What the rows in sight were asked by, and how the list stood with them. */
  let shownOf: string | undefined
  let resting: State = 'end'
  let question = next
  let running: Promise<boolean> | undefined
  let keepOldRows = () => {}
  const source = useUpToDate(refresh)

  const list = reactive({
    rows: [],
    state: 'loading',
    begun: 0,
    opened: undefined,
    keyOf,
    reload,
    refresh,
    more,
    fillWindow,
    reloadTo,
    reloadFrom,
    refreshRow,
    remove,
  }) as { -readonly [Name in keyof PagedList<T>]: PagedList<T>[Name] }

  function reload(): Promise<boolean> {
    return ask(() => renew(1))
  }

  function refresh(): Promise<boolean> {
    return ask(() => renew(1, pageOf(list.rows.length - 1), true))
  }

  function reloadTo(count: number): Promise<boolean> {
    return size ? ask(() => renew(1, pageOf(count - 1))) : reload()
  }

  function reloadFrom(index: number): Promise<boolean> {
    return ask(() => renew(pageOf(index)))
  }

  function more(): Promise<boolean> {
    if (list.state === 'loading' && running) return running
    return size === Infinity ? Promise.resolve(false) : ask(next)
  }

  function fillWindow(): Promise<boolean> {
    return list.state === 'more' ? ask(() => next(true)) : Promise.resolve(false)
  }

  function ask(asked: () => Promise<boolean>): Promise<boolean> {
    if (page.closed) return Promise.resolve(false)
    question = asked
    list.state = 'loading'
    return (running = asked())
  }

  function rest(state: State, came = false): boolean {
    list.state = resting = state
    return came
  }

  function pageOf(index: number): number {
    return size ? Math.floor(Math.max(index, 0) / size) + 1 : 1
  }

  /** Puts what these pages hold now in the place of all that stands there and behind them. */
  async function renew(first: number, last = first, unasked = false): Promise<boolean> {
    source.begin()
    const wanted = JSON.stringify(of())
    const other = wanted !== shownOf && !keepsRows()
    list.opened = undefined
    keepOldRows()
    if (other) keepOldRows = page.later(patience, clear)
    const numbers = Array.from({ length: last - first + 1 }, (_, at) => first + at)
    const answers = await latest(Promise.all(numbers.map(number => fetchPage(number, unasked))))
    if (!answers) return false
    keepOldRows()

    const brought = answers.map(open => open())
    const lost = brought.find(({ rows }) => !rows)
    const pages = brought.flatMap(({ rows }) => (rows?.length ? [rows] : []))
    if (lost || (first === 1 && !pages.length)) {
      if (lost ? other : !keepsRows()) clear()
      // Another word stands there, about what has just failed.
      if (!unasked) (lost ?? brought[0]!).tell()
      return rest(list.rows.length ? resting : lost ? 'failed' : 'end')
    }

    const before = list.rows
    if (first === 1) size = options.size || pages[0]!.length
    list.rows = pages.reduce(
      (rows, fresh) => [...rows, ...newTo(rows, fresh)],
      before.slice(0, size * (first - 1) || 0),
    )
    lastPage = first - 1 + pages.length
    shownOf = wanted
    const moved = before.some((row, at) => at < list.rows.length && keyOf(row) !== keyOf(list.rows[at]!))
    if (moved && !other && !page.covered) rowsMoved()
    if (before.length && (other || (last === 1 && list.rows.length < before.length))) list.begun++
    return rest(pages.length === answers.length && isFull(pages.at(-1)!) ? 'more' : 'end', true)
  }

  async function next(unasked = false): Promise<boolean> {
    let keysBefore: unknown[] = []
    for (;;) {
      const brought = (await latest(fetchPage(lastPage + 1, unasked)))?.()
      if (!brought) return false
      const { rows, tell } = brought
      if (!rows?.length) {
        if (!unasked) tell()
        return rest(rows ? 'end' : 'failed')
      }
      if (!list.rows.length) size = options.size || rows.length
      const fresh = newTo(list.rows, rows)
      const keys = rows.map(keyOf)
      // All known: so much has arrived above. The page behind may hold news, unless the service gives
      // the same rows for each page.
      if (!fresh.length && (rows.length < size || keys.every((key, at) => key === keysBefore[at])))
        return rest('end')
      lastPage++
      keysBefore = keys
      list.rows.push(...fresh)
      if (fresh.length) return rest(isFull(rows) ? 'more' : 'end', true)
    }
  }

  /** Without a size that was asked for, only an empty page tells the end. */
  function isFull(rows: T[]): boolean {
    return rows.length >= (options.size ?? 0)
  }

  /** A row that arrives above pushes another onto the next page, where it would come once more. */
  function newTo(known: T[], rows: T[]): T[] {
    const keys = new Set(known.map(keyOf))
    return rows.filter(row => row != null && (keyOf(row) == null || !keys.has(keyOf(row))))
  }

  /** None for a row that lacks what its key is made of. */
  function keyOf(row: T): unknown {
    try {
      return key(row)
    } catch {
      return undefined
    }
  }

  function clear(): void {
    if (list.rows.length) list.begun++
    list.rows = []
    lastPage = 0
  }

  /** What came, to be opened once it is clear that it still counts. */
  async function fetchPage(number: number, refreshing: boolean): Promise<() => Brought<T>> {
    try {
      const answer = await answerTo(load(number, refreshing))
      return () => opened(answer, number)
    } catch (problem) {
      return () => lacking(problem, refreshing)
    }
  }

  function opened({ data, msg }: ApiResponse, number: number): Brought<T> {
    try {
      const rows = data == null ? undefined : take(data as never)
      if (!rows && missing) return { rows: [], tell: () => missing(msg) }
      return { rows: rows ?? [], tell: () => (number === 1 ? emptyFirst : empty)(nothingMore) }
    } catch (problem) {
      return lacking(problem)
    }
  }

  function lacking(problem: unknown, refreshing = false): Brought<T> {
    const { text, why } = reasonOf(problem)
    if (why === 'interrupted') {
      source.again()
      return { tell: () => undefined }
    }
    if (why === 'refused') return { tell: () => refused(text) }
    // Nobody waits for a look at what is new.
    return { tell: () => (refreshing ? undefined : failed(text)) }
  }

  async function refreshRow(index = list.opened): Promise<void> {
    const shown = index === undefined ? undefined : list.rows[index]
    if (index === undefined || shown === undefined) return
    const brought = (await latestRow(fetchPage(pageOf(index), true)))?.()
    // A list that changed meanwhile has newer rows than this answer.
    if (!brought || list.rows[index] !== shown) return
    if (!brought.rows) return void brought.tell()
    const fresh = new Map<unknown, T>(newTo([], brought.rows).map(row => [keyOf(row) ?? row, row]))
    if (!fresh.has(keyOf(shown))) return void (await reloadTo(list.rows.length))
    list.rows.forEach((row, at) => (list.rows[at] = fresh.get(keyOf(row)) ?? row))
    list.opened = undefined
  }

  function remove(index: number): void {
    list.rows.splice(index, 1)
    list.opened = undefined
    // Those behind it have moved up, over the border of the pages.
    lastPage = Math.min(lastPage, Math.floor(list.rows.length / size))
    // What is on its way may have been counted before the row left.
    if (list.state === 'loading') void ask(question)
    // A list that is worked off has nothing left to scroll for long before it is empty.
    else if (list.rows.length <= size / 2 && list.state === 'more') void more()
  }

  return list
}

/** A list that one answer holds as a whole, for example `useWholeList(() => api.getAllFloor<Floor[]>({}))`. */
export function useWholeList<T>(load: LoadPage<Rows<T>>, options?: PagedListOptions<T>): PagedList<T>
export function useWholeList<T, D>(load: LoadPage<D>, options: TakingOptions<T, D>): PagedList<T>
export function useWholeList<T>(
  load: LoadPage<unknown>,
  options?: PagedListOptions<T> & Partial<TakingOptions<T, never>>,
): PagedList<T> {
  return usePagedList(load as LoadPage<Rows<T>>, { size: Infinity, empty: silently, ...options })
}

function rowsIn<T>(data: Rows<T>): T[] | undefined {
  if (Array.isArray(data)) return data
  if (typeof data !== 'object') throw strange.msg
  const { records, rows, list } = data as Partial<Record<'records' | 'rows' | 'list', T[]>>
  return [records, rows, list].find(Array.isArray)
}
