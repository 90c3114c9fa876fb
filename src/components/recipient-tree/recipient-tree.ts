import type { Id } from '@/common/types'
import { classNameOf } from '@/common/utils/class-name'
import type { Group, Marks, TreeNode } from '@/components/person-tree/person-tree'

/**
 * The school as a teacher may address it (`termToList`). Ticks, open groups and students that have been
 * loaded stay in its records while it travels between an editor and the picker.
 */
export interface RecipientTree {
  teachers: TreeTeacher[] | null
  students: TreeGrade[] | null
}

export interface TreeTeacher extends Marks {
  teacherStr: string
  userName: string
}

export interface TreeGrade extends Marks {
  gradeNum: Id
  gradeName: string
  /** The user may address the grade as a whole. */
  isGradeLeader?: number | boolean
  classList?: TreeClass[]
}

export interface TreeClass extends Marks {
  id: Id
  className: string
  gradeName: string
  /** Absent until it has been asked for. */
  studentList?: TreeStudent[]
}

export interface TreeStudent extends Marks {
  studentStr: string
  userName: string
}

/** Whom a task goes to, as it is published; nothing in place of an empty list. */
export interface Recipients {
  toGradeNums: Id[] | null
  toClassIds: Id[] | null
  /** Teachers and students who were chosen one by one. */
  toStudentIds: string[] | null
}

export interface ChosenRecipients extends Recipients {
  gradeNames: string[]
  classNames: string[]
  /** Of those chosen one by one. */
  teacherNumber: number
  studentNumber: number
}

/**
 * Reduces the ticks to whole grades, whole classes and single people. Nothing when nobody is ticked: the
 * editor then keeps the recipients that it had. `selectedStu` are students whose class is not loaded yet.
 */
export function chosenRecipients(
  { teachers, students }: RecipientTree,
  selectedStu: readonly string[] | null = [],
): ChosenRecipients | undefined {
  const chosenTeachers = (teachers ?? []).filter(({ select }) => select).map(({ teacherStr }) => teacherStr)
  const grades = (students ?? []).filter(({ select, isGradeLeader }) => select && isGradeLeader)
  const others = (students ?? []).filter(grade => !grades.includes(grade))
  const allClasses = others.flatMap(({ classList }) => classList ?? [])
  const classes = allClasses.filter(({ select }) => select)
  const chosenStudents = allClasses
    .filter(({ select }) => !select)
    .flatMap(({ studentList }) => studentList ?? [])
    .filter(({ select }) => select)
    .map(({ studentStr }) => studentStr)
    .concat(selectedStu ?? [])
  const people = [...chosenTeachers, ...chosenStudents]
  if (!grades.length && !classes.length && !people.length) return undefined
  return {
    toGradeNums: orNull(grades.map(({ gradeNum }) => gradeNum)),
    toClassIds: orNull(classes.map(({ id }) => id)),
    toStudentIds: orNull(people),
    gradeNames: grades.map(({ gradeNum }) => `${gradeNum}年级`),
    classNames: classes.map(classNameOf),
    teacherNumber: chosenTeachers.length,
    studentNumber: chosenStudents.length,
  }
}

function orNull<T>(list: T[]): T[] | null {
  return list.length ? list : null
}

/**
 * Ticks the recipients of a task that is edited or copied. Students whom it names one by one are not
 * known to the tree yet: the picker gets them as `selectedStu`.
 */
export function tickRecipients({ teachers, students }: RecipientTree, task: Partial<Recipients>): void {
  const [people, grades, classes] = [task.toStudentIds, task.toGradeNums, task.toClassIds].map(
    // Ids come as numbers or digit texts.
    ids => new Set(ids?.map(String)),
  ) as [Set<string>, Set<string>, Set<string>]
  for (const teacher of teachers ?? []) teacher.select = people.has(teacher.teacherStr)
  for (const grade of students ?? []) {
    grade.select = grades.has(String(grade.gradeNum))
    for (const one of grade.classList ?? []) {
      one.select = grade.select || classes.has(String(one.id))
      for (const student of one.studentList ?? []) student.select = one.select
    }
  }
}

/** The tree as `PersonPicker` takes it, with the teachers in a group of this name, if at all. */
export function recipientNodes(
  { teachers, students }: RecipientTree,
  teacherGroup: string | undefined,
  askStudents: (classId: Id) => Promise<TreeStudent[]>,
): TreeNode[] {
  const grades = (students ?? []).map(grade => gradeNode(grade, askStudents))
  if (!teacherGroup || !teachers?.length) return grades
  const below = teachers.map(teacher => ({
    key: teacher.teacherStr,
    name: teacher.userName,
    record: teacher,
  }))
  return [{ key: 'teachers', name: teacherGroup, below }, ...grades]
}

function gradeNode(grade: TreeGrade, askStudents: (classId: Id) => Promise<TreeStudent[]>): Group {
  const { gradeNum, gradeName, classList = [] } = grade
  return {
    key: `grade ${gradeNum}`,
    name: gradeName,
    record: grade,
    below: classList.map(one => ({
      key: `class ${one.id}`,
      name: one.className,
      record: one,
      below: studentNodes(one.studentList),
      async load() {
        one.studentList = await askStudents(one.id)
        return studentNodes(one.studentList)
      },
    })),
    untickable: !classList.length,
  }
}

/** A class that had nobody is asked again. */
function studentNodes(students: TreeStudent[] = []): TreeNode[] | undefined {
  if (!students.length) return undefined
  return students.map(student => ({ key: student.studentStr, name: student.userName, record: student }))
}
