import { computed, reactive, ref, shallowRef } from 'vue'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { dataOf } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { useRecord } from '@/components/use-record'
import { byLevels } from './grading'
import type { Level } from './study'

interface ExamSubject {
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

  const record = useRecord(() => asked(), {
    of: () => chosen.value,
    // Why there is no exam is said in its place.
    refused: text => subject.value && tip.error(text),
    failed: tip.error,
  })

  async function loadExam(): Promise<TabFigures> {
    const figures = await dataOf(api.examGradeAnalysis<ExamAnswer | null>({ ...options, data: { examId } }))
    const subjects = figures.subjects ?? []
    const apart = byLevels(grading) || subjects.length === 1
    tabs.value = apart && subjects.length ? subjects : [whole, ...subjects]
    return subject.value ? loadSubject() : { figures }
  }

  async function loadSubject(): Promise<TabFigures> {
    const of = subject.value!
    const data = { examDetailId: of.detailId }
    const call = api.subjectExamGradeAnalysis<ClassFigures | null>({ ...options, data })
    return { subject: of, figures: await dataOf(call) }
  }

  return reactive({
    tabs,
    chosen,
    subject,
    record,
    /** From the first tab again. */
    reload() {
      chosen.value = 0
      asked = loadExam
      return record.load()
    },
    show(index: number) {
      chosen.value = index
      asked = subject.value ? loadSubject : loadExam
      return record.load()
    },
  })
}
