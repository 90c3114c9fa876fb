import { computed, reactive, ref, shallowRef } from 'vue'
import { api, type ApiResponse, succeeded } from '@/common/api/api'
import type { Id } from '@/common/types'
import { useAnswer } from '@/components/use-answer'
import { byLevels } from './grading'
import type { Level } from './study'

export interface ExamSubject {
  subjectId: Id
  subjectName: string
  /** The subject within this exam. */
  detailId: Id
}

/** Rates and counts, in the order in which they are read. */
export const tiles = [
  { name: 'passRate', label: '及格率', sign: '%' },
  { name: 'failRate', label: '不及格率', sign: '%' },
  { name: 'excellentRate', label: '优秀率', sign: '%' },
  { name: 'max', label: '最高分', sign: '' },
  { name: 'min', label: '最低分', sign: '' },
  { name: 'yearRanking', label: '年级排名', sign: '' },
  { name: 'tenCount', label: '前十人数', sign: '' },
  { name: 'fiftyCount', label: '前五十人数', sign: '' },
  { name: 'yearMaxScore', label: '年级最高分', sign: '' },
  { name: 'passCount', label: '及格人数', sign: '' },
  { name: 'excellentCount', label: '优秀人数', sign: '' },
  { name: 'superExcellentCount', label: '极优人数', sign: '' },
] as const

type Figure = number | string | null

export interface ClassFigures extends Partial<Record<(typeof tiles)[number]['name'] | Level, Figure>> {
  avg?: Figure
  med?: Figure
  examId?: Id | null
  history?: { createTime: string; avg?: Figure; examId?: Id | null }[] | null
}

/** The figures of a tab; without a subject those of the whole exam. */
export interface TabFigures {
  subject?: ExamSubject
  figures: ClassFigures
}

type ExamAnswer = ClassFigures & { subjects?: ExamSubject[] | null }

/**
 * How a class did in one exam. What is graded by levels, or has one subject, has no figures as a whole:
 * its tabs are the subjects alone.
 */
export function useClassAnalysis(examId: string | undefined, grading: string | undefined) {
  const options = { method: 'get', message: '查询中' }
  const whole = { subjectName: '总分' }
  const tabs = shallowRef<(ExamSubject | typeof whole)[]>([whole])
  const chosen = ref(0)
  const subject = computed(() => {
    const tab = tabs.value[chosen.value]
    return tab && 'detailId' in tab ? tab : undefined
  })
  let asked = loadExam

  const answer = useAnswer<TabFigures>(() => asked(), { of: () => chosen.value })

  async function loadExam(): Promise<ApiResponse<TabFigures | null>> {
    const exam = await api.examGradeAnalysis<ExamAnswer | null>({ ...options, data: { examId } })
    // The page says that nothing came; the service's own words are for others.
    if (!succeeded(exam) || !exam.data) return { ...exam, msg: '', data: null }
    const subjects = exam.data.subjects ?? []
    const apart = byLevels(grading) || subjects.length === 1
    tabs.value = apart && subjects.length ? subjects : [whole, ...subjects]
    return subject.value ? loadSubject() : { ...exam, data: { figures: exam.data } }
  }

  async function loadSubject(): Promise<ApiResponse<TabFigures | null>> {
    const of = subject.value!
    const data = { examDetailId: of.detailId }
    const found = await api.subjectExamGradeAnalysis<ClassFigures | null>({ ...options, data })
    return { ...found, data: found.data && { subject: of, figures: found.data } }
  }

  return reactive({
    tabs,
    chosen,
    subject,
    list: computed(() => answer.list(answer.data && [answer.data], row => row.subject?.detailId ?? 'exam')),
    /** From the first tab again. */
    reload() {
      chosen.value = 0
      asked = loadExam
      return answer.load()
    },
    show(index: number) {
      chosen.value = index
      asked = subject.value ? loadSubject : loadExam
      return answer.load()
    },
  })
}
