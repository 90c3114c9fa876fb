import type { School } from '../../school/school'
import { type Exam, type Grading, levelOf } from '../../school/results/exams'

interface Sitting {
  title?: string
  grading?: Grading
  createTime?: string
  tellsPlace?: boolean
  /** By subject: full marks, then what the first children of 三年级1班 reached; nothing where one was away. */
  papers: Record<string, [maxScore: number, ...scores: (number | undefined)[]]>
}

/** An exam of 三年级1班 with marks that a test can add up. */
export function sit(school: School, sitting: Sitting): Exam {
  const { title = '期中考试', grading = 1, createTime = '2024-01-16 16:30', tellsPlace = false } = sitting
  const one = school.classes.grade3class1
  const size = Math.max(...Object.values(sitting.papers).map(({ length }) => length - 1))
  const students = school.directory.studentsIn(one).slice(0, size)
  const exam: Exam = {
    id: school.nextId(),
    round: title,
    title,
    grading,
    class: one,
    students,
    papers: Object.entries(sitting.papers).map(([subjectName, [maxScore, ...scores]]) => ({
      ...school.directory.subjects.find(subject => subject.subjectName === subjectName)!,
      detailId: school.nextId(),
      grading,
      maxScore,
      marks: new Map(
        students.flatMap((student, at) => {
          const score = scores[at]
          return score === undefined ? [] : [[student, { score, rank: levelOf(score / maxScore) }]]
        }),
      ),
    })),
    ranks: new Map(students.map(student => [student, 'B'])),
    tellsPlace,
    createByName: '陈静怡',
    createTime,
  }
  school.results.exams.unshift(exam)
  return exam
}
