import { computed, reactive, ref, shallowRef } from 'vue'
import { api, type ApiResponse, succeeded } from '@/common/api/api'
import { store } from '@/App/store'
import { useAnswer } from '@/components/use-answer'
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

  const figures = useAnswer<WholeExam | OneSubject>(
    () => {
      const subject = subjects.value?.[chosen.value - 1]
      return subject ? loadSubject(subject) : loadExam()
    },
    { of: () => chosen.value },
  )

  async function loadExam(): Promise<ApiResponse<WholeExam | null>> {
    const answer = await askExam<ExamAnswer | null>({ ...options, data: { examId, ...who } })
    if (!succeeded(answer) || !answer.data) return { ...answer, data: null }
    // An answer without figures of its own leaves the former ones.
    summary = answer.data.score ?? summary
    subjects.value = answer.data.subjectScore ?? []
    return { ...answer, data: { summary, subjects: subjects.value } }
  }

  async function loadSubject(subject: SubjectResult): Promise<ApiResponse<OneSubject | null>> {
    const { subjectId } = subject
    const answer = await askSubject<SubjectAnswer | null>({ ...options, data: { examId, ...who, subjectId } })
    const { data } = answer
    return {
      ...answer,
      data: data && {
        subject,
        summary: data.score ?? {},
        maxScore: numberOf(data.maxScore) || numberOf(data.score?.maxScore),
        history: data.history ?? [],
        class: data.class ?? {},
      },
    }
  }

  return reactive({
    chosen,
    /** None until the exam is known. */
    tabs: computed(() => subjects.value && ['总分', ...subjects.value.map(({ subjectName }) => subjectName)]),
    list: computed(() => figures.list(figures.data && [figures.data], keyOf)),
    show(index: number) {
      chosen.value = index
      return figures.load()
    },
  })
}

const keyOf = (figures: WholeExam | OneSubject) => ('subject' in figures ? figures.subject.subjectId : 'exam')
