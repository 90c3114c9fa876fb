import type { Office } from '../office/office'
import { type Call, type Operations, refuse } from '../office/operation'
import type { Student } from '../records/types'
import {
  alike,
  average,
  countedPapers,
  type Exam,
  fullMarks,
  levels,
  median,
  type Paper,
  placeOf,
  rounded,
  termOf,
  totals,
} from './exams'
import { firstExams } from './first-exams'

/** What the classes wrote, and what it says: every figure is counted from the marks. */
export class Results {
  /** The newest first. Those who come to a class later have no part in what it wrote before. */
  readonly exams: Exam[]

  constructor(private readonly office: Office) {
    this.exams = firstExams(office)
  }

  readonly operations: Operations = {
    'api-grade/gradeList': call => {
      const student = this.#student(call)
      return this.exams
        .filter(({ students }) => students.includes(student))
        .map(exam => ({
          id: exam.id,
          title: exam.title,
          scoreBased: exam.grading,
          createByName: exam.createByName,
          createTime: exam.createTime,
          gradeList: [...exam.papers.map(paper => resultOf(paper, student)), ...placesOf(exam, student)],
        }))
    },
    'api-grade/totalGradeInfo': call => this.#total(this.#examOf(call, this.#student(call))),
    'api-grade/tTotalGradeInfo': call => this.#total(this.#examByName(call)),
    'api-grade/subjectGradeInfo': call => this.#subject(this.#examOf(call, this.#student(call)), call),
    'api-grade/tSubjectGradeInfo': call => this.#subject(this.#examByName(call), call),
    'api-grade/tExamList': ({ fields, identity }) => {
      const seen = this.office.directory.classesSeenBy(identity)
      const gradeNum = fields.number('gradeNum')
      // The app always sends the teacher's own class, also for those who lead the whole grade.
      const classNum = identity.isGradeLeader ? undefined : fields.number('classNum')
      return this.exams
        .filter(exam => seen.includes(exam.class))
        .filter(exam => gradeNum === undefined || exam.class.gradeNum === gradeNum)
        .filter(exam => classNum === undefined || exam.class.classNum === classNum)
        .map(exam => ({
          examId: exam.id,
          title: exam.title,
          createByName: exam.createByName,
          createTime: exam.createTime,
          gradeName: exam.class.gradeName,
          className: exam.class.className,
          scoreBased: exam.grading,
          ...middleOf(countedPapers(exam)),
        }))
    },
    'api-grade/studentsExamScore': call => {
      const exam = this.#classExam(call)
      const subjectId = call.fields.number('subjectId')
      const papers = countedPapers(exam).filter(
        paper => subjectId === undefined || paper.subjectId === subjectId,
      )
      const sums = totals(papers)
      const rankOf = (student: Student) =>
        subjectId === undefined ? exam.ranks.get(student) : papers[0]?.marks.get(student)?.rank
      return exam.students
        .map(student => ({
          studentName: student.userName,
          score: sums.get(student),
          rank: exam.grading === 0 ? rankOf(student) : undefined,
        }))
        .sort((a, b) => (b.score ?? -1) - (a.score ?? -1))
    },
    'api-grade/examGradeAnalysis': call => {
      const exam = this.#classExam(call)
      const papers = countedPapers(exam)
      const subjects = papers.map(({ subjectId, subjectName, detailId }) => ({
        subjectId,
        subjectName,
        detailId,
      }))
      return { subjects, ...this.#figures(exam, papers) }
    },
    'api-grade/subjectExamGradeAnalysis': call => {
      const detailId = call.fields.number('examDetailId')
      const exam = this.exams.find(({ papers }) => papers.some(paper => paper.detailId === detailId))
      const paper = exam?.papers.find(one => one.detailId === detailId)
      if (!exam || !paper || !this.#mayRead(call, exam)) refuse('没有查看该成绩的权限')
      return exam.grading === 0 ? countByLevel(paper) : this.#figures(exam, [paper])
    },
  }

  /** The child that a family asks about; staff may look at it as far as their classes go. */
  #student({ account, identity, fields }: Call): Student {
    const { directory } = this.office
    const student = directory.student(fields.number('studentId'))
    const own = student && directory.childrenOf(account).includes(student)
    const taught = directory.classesSeenBy(identity).some(({ classId }) => classId === student?.classId)
    return student && (own || taught) ? student : refuse('只能查看自己孩子的成绩')
  }

  #examOf({ fields }: Call, student: Student): [Exam, Student] {
    const exam = this.exams.find(({ id }) => id === fields.number('examId'))
    return exam?.students.includes(student) ? [exam, student] : refuse('没有找到这次考试的成绩')
  }

  #examByName(call: Call): [Exam, Student] {
    const exam = this.#classExam(call)
    const name = call.fields.text('studentName')
    const student = exam.students.find(({ userName }) => userName === name)
    return student ? [exam, student] : refuse('没有找到该学生的成绩')
  }

  #classExam(call: Call): Exam {
    const exam = this.exams.find(({ id }) => id === call.fields.number('examId'))
    return exam && this.#mayRead(call, exam) ? exam : refuse('没有查看该成绩的权限')
  }

  #mayRead({ identity }: Call, exam: Exam): boolean {
    return this.office.directory.classesSeenBy(identity).includes(exam.class)
  }

  #total([exam, student]: [Exam, Student]) {
    const papers = countedPapers(exam)
    const written = papers.filter(({ marks }) => marks.has(student))
    return {
      score: {
        ...middleOf(papers),
        studentScore: totals(papers).get(student),
        studentRank: exam.ranks.get(student),
      },
      subjectScore: written.map(({ subjectId, subjectName, maxScore, marks }) => ({
        subjectId,
        subjectName,
        maxScore,
        ...marks.get(student),
      })),
    }
  }

  #subject([exam, student]: [Exam, Student], { fields }: Call) {
    const paper = exam.papers.find(({ subjectId }) => subjectId === fields.number('subjectId'))
    const mark = paper?.marks.get(student)
    if (!paper || !mark) return refuse('没有这门学科的成绩')
    const { maxScore } = paper
    return {
      score: { ...middleOf([paper]), studentScore: mark.score, studentRank: mark.rank, maxScore },
      maxScore,
      history: this.#run(exam, [paper]).flatMap(({ createTime, papers: [one] }) => {
        const score = one!.marks.get(student)?.score
        return score === undefined ? [] : [{ createTime, score }]
      }),
      class: { ...countByLevel(paper), remark: mark.rank },
    }
  }

  /** What the class wrote in the same subjects that term, the earliest first. */
  #run(exam: Exam, papers: Paper[]): { examId: number; createTime: string; papers: Paper[] }[] {
    return this.exams
      .filter(other => other.class === exam.class && termOf(other.createTime) === termOf(exam.createTime))
      .flatMap(other => {
        const compared = alike(papers, other)
        return compared ? [{ examId: other.id, createTime: other.createTime, papers: compared }] : []
      })
      .sort((a, b) => a.createTime.localeCompare(b.createTime))
  }

  /** How a class did, in one subject or in all, beside the others of its grade. */
  #figures(exam: Exam, papers: Paper[]) {
    const scores = [...totals(papers).values()]
    const inGrade = this.exams
      .filter(({ round }) => round === exam.round)
      .map(other => [...totals(alike(papers, other) ?? []).values()])
    const everybody = inGrade.flat()
    const above = (share: number) => scores.filter(score => score >= share * fullMarks(papers)).length
    const percent = (count: number) => rounded((100 * count) / (scores.length || 1))
    const among = (places: number) => scores.filter(score => placeOf(score, everybody) <= places).length
    return {
      examId: exam.id,
      ...middleOf(papers),
      history: this.#run(exam, papers).map(({ papers: compared, ...other }) => ({
        ...other,
        ...middleOf(compared),
      })),
      passRate: percent(above(0.6)),
      failRate: percent(scores.length - above(0.6)),
      excellentRate: percent(above(0.9)),
      max: Math.max(0, ...scores),
      min: scores.length ? Math.min(...scores) : 0,
      yearRanking: placeOf(average(scores), inGrade.map(average)),
      tenCount: among(10),
      fiftyCount: among(50),
      yearMaxScore: Math.max(0, ...everybody),
      passCount: above(0.6),
      excellentCount: above(0.9),
      superExcellentCount: above(0.95),
    }
  }
}

function middleOf(papers: Paper[]) {
  const scores = [...totals(papers).values()]
  return { avg: rounded(average(scores)), med: rounded(median(scores)) }
}

function resultOf({ subjectName, grading, marks }: Paper, student: Student) {
  const mark = marks.get(student)
  const result = grading === 0 ? { rank: mark?.rank } : { score: mark?.score }
  return { subjectName, scoreBased: grading, isMissing: mark ? 0 : 1, ...result }
}

/** An entry of its own, for who wrote everything. */
function placesOf(exam: Exam, student: Student) {
  const sums = totals(countedPapers(exam))
  const score = sums.get(student)
  if (!exam.tellsPlace || score === undefined) return []
  return [{ subjectName: '班级排名', scoreBased: 1, isMissing: 0, score: placeOf(score, [...sums.values()]) }]
}

function countByLevel({ marks }: Paper) {
  const ranks = [...marks.values()].map(({ rank }) => rank)
  return Object.fromEntries(levels.map(level => [level, ranks.filter(rank => rank === level).length]))
}
