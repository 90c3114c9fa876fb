import { computed, reactive, ref, shallowRef } from 'vue'
import { store } from '@/App/store'
import { api } from '@/common/api/api'
import { dataOf } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { useRecord } from '@/components/use-record'
import { numberOf, type OneSubject, type SubjectResult, type Summary, type WholeExam } from './study'

interface ExamAnswer {
  score?: Summary | null
  subjectScore?: SubjectResult[] | null
}

interface SubjectAnswer {
  score?: (Summary & Pick<SubjectResult, 'maxScore'>) | null
  maxScore?: number | string | null
  history?: OneSubject['history'] | null
  class?: OneSubject['class'] | null
}

export interface StudyQuery {
  examId: string
  scoreBased: string
  /** Teachers ask by the name. */
  studentName: string
  studentId: string
}

/** The figures of one student in one exam: first all subjects together, then each by itself. */
export function useStudy({ examId, studentName, studentId }: Partial<StudyQuery>) {
  const who = studentName ? { studentName } : { studentId: studentId || store.userInfo?.id }
  const askExam = studentName ? api.tTotalGradeInfo : api.totalGradeInfo
  const askSubject = studentName ? api.tSubjectGradeInfo : api.subjectGradeInfo
  const options = { method: 'get', message: '查询中' }

  const chosen = ref(0)
  const subjects = shallowRef<SubjectResult[]>()
  let summary: Summary = {}

  const figures = useRecord<WholeExam | OneSubject>(
    () => {
      const subject = subjects.value?.[chosen.value - 1]
      return subject ? loadSubject(subject) : loadExam()
    },
    { of: () => chosen.value, refused: tip.error },
  )

  async function loadExam(): Promise<WholeExam> {
    const exam = await dataOf(askExam<ExamAnswer | null>({ ...options, data: { examId, ...who } }))
    // An answer without figures of its own leaves the former ones.
    summary = exam.score ?? summary
    subjects.value = exam.subjectScore ?? []
    return { summary, subjects: subjects.value }
  }

  async function loadSubject(subject: SubjectResult): Promise<OneSubject> {
    const data = { examId, ...who, subjectId: subject.subjectId }
    const found = await dataOf(askSubject<SubjectAnswer | null>({ ...options, data }))
    return {
      subject,
      summary: found.score ?? {},
      maxScore: numberOf(found.maxScore) || numberOf(found.score?.maxScore),
      history: found.history ?? [],
      class: found.class ?? {},
    }
  }

  return reactive({
    chosen,
    figures,
    /** None until the exam is known. */
    tabs: computed(() => subjects.value && ['总分', ...subjects.value.map(({ subjectName }) => subjectName)]),
    show(index: number) {
      chosen.value = index
      return figures.load()
    },
  })
}
