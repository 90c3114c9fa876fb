import { store } from '@/App/store'
import { api } from '@/common/api/api'
import type { Id, StudentItem } from '@/common/types'
import { type PagedList, useWholeList } from '@/components/paged-list/use-paged-list'

/** One homework of one class, as it counts over the term. */
export interface EvaluationRecord {
  id: Id
  taskName: string
  /** 2: written down by a teacher; else it was set in the app. */
  typeFlag: number | string
}

/** A grade that the school gives, with its points. */
export interface HomeworkLevel {
  id: Id
  levelName: string
  levelScore: number
}

/** A post about the best works of one homework. */
export interface BestPost {
  releaseText?: string | null
  remindUserList?: { userName: string }[] | null
}

export function isWritten({ typeFlag }: EvaluationRecord): boolean {
  return Number(typeFlag) === 2
}

export function useLevels(message?: string): PagedList<HomeworkLevel> {
  const data = { school_id: store.userInfo?.schoolId }
  const levels = useWholeList<HomeworkLevel>(() => api.homeworkLevel({ data, message }))
  void levels.reload()
  return levels
}

/** "A: 5分; B: 3分; " */
export function levelsText(levels: readonly HomeworkLevel[]): string {
  return levels.map(({ levelName, levelScore }) => `${levelName}: ${levelScore}分; `).join('')
}

/** The post's own words: its first line only says what it is about. */
export function wordsOf(post: BestPost | null | undefined, title: string): string {
  return (post?.releaseText ?? '').replace(`${title}优秀作业\n`, () => '')
}

export interface ClassStudents {
  /** The class's. */
  name: string
  value: StudentItem[]
}

/** Who opens the choice of students gets them this way. */
export interface StudentHost {
  selctedCallBack(classes: ClassStudents[]): void
}
