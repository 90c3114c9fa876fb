import { digest } from './digest'
import type { Directory } from './directory'
import { nameGiver } from './names'
import type { Account, Post, PostKind, SchoolClass, Student } from './types'

const primary = 101
const kindergarten = 102
const password = digest('123456')

const subjectNames = [
  '语文',
  '数学',
  '英语',
  '道德与法治',
  '科学',
  '体育',
  '音乐',
  '美术',
  '信息科技',
  '劳动',
  // What kindergartens have in place of lessons.
  '一日生活',
]

/** Fills the directory with a primary school and a kindergarten, and returns those whom tests and visitors sign in as. */
export function seedPeople(directory: Directory) {
  const name = nameGiver()

  directory.schools.push(
    { schoolId: primary, organizeName: '澄翊实验小学' },
    { schoolId: kindergarten, organizeName: '澄翊幼儿园' },
  )
  directory.subjects.push(
    ...subjectNames.map((subjectName, index) => ({ subjectId: index + 1, subjectName })),
  )
  directory.grades.push(
    { gradeId: 201, schoolId: primary, gradeNum: 1, gradeName: '一年级' },
    { gradeId: 203, schoolId: primary, gradeNum: 3, gradeName: '三年级' },
    { gradeId: 212, schoolId: kindergarten, gradeNum: 2, gradeName: '中班' },
    { gradeId: 213, schoolId: kindergarten, gradeNum: 3, gradeName: '大班' },
  )

  const addClass = (classId: number, schoolId: number, gradeNum: number, classNum: number): SchoolClass => {
    const { gradeName } = directory.grade(schoolId, gradeNum)!
    const added = { classId, schoolId, gradeNum, gradeName, classNum, className: `${classNum}班` }
    directory.classes.push(added)
    return added
  }
  const classes = {
    grade1class1: addClass(311, primary, 1, 1),
    grade1class2: addClass(312, primary, 1, 2),
    grade3class1: addClass(331, primary, 3, 1),
    grade3class2: addClass(332, primary, 3, 2),
    kindergarten1: addClass(341, kindergarten, 3, 1),
    kindergarten2: addClass(342, kindergarten, 2, 1),
  }
  const { grade1class1, grade1class2, grade3class1, grade3class2, kindergarten1, kindergarten2 } = classes

  const addStudent = (place: SchoolClass, number: number, userName: string, sex: number): Student => {
    const { classId, schoolId, gradeNum } = place
    const student = {
      studentId: 20_001 + directory.students.length,
      schoolId,
      gradeNum,
      classId,
      userName,
      sex,
      number,
      personCode: `S${20_001 + directory.students.length}`,
      image: `/schoolApp/images/people/${sex === 1 ? 'boy' : 'girl'}.svg`,
    }
    directory.students.push(student)
    return student
  }
  const addAccount = (number: number, userName: string) =>
    directory.addAccount(String(10_000_000_000 + number), userName, password)
  const bind = (account: Account, student: Student, relation: string) =>
    directory.guardians.push({ account, student, relation })

  // Those who can sign in come first in their class, so that lists show them at the top.
  const parentOfTwo = addAccount(11, '周晓琳')
  bind(parentOfTwo, addStudent(grade3class1, 1, '林知夏', 2), '妈妈')
  bind(parentOfTwo, addStudent(grade1class1, 1, '林致远', 1), '妈妈')
  const parentOfOne = addAccount(12, '许文斌')
  bind(parentOfOne, addStudent(grade3class1, 2, '许沐阳', 1), '爸爸')
  const teacherAndParent = addAccount(21, '沈佳慧')
  bind(teacherAndParent, addStudent(grade3class2, 1, '顾书瑶', 2), '妈妈')
  const kindergartenParent = addAccount(32, '程海涛')
  bind(kindergartenParent, addStudent(kindergarten1, 1, '程乐瑶', 2), '爸爸')

  const rolls: [SchoolClass, number][] = [
    [grade1class1, 32],
    [grade1class2, 34],
    [grade3class1, 36],
    [grade3class2, 33],
    [kindergarten1, 30],
    [kindergarten2, 30],
  ]
  let guardians = 3000
  for (const [one, size] of rolls) {
    for (let number = directory.studentsIn(one).length + 1; number <= size; number++) {
      const index = directory.students.length
      const sex = index % 2 ? 1 : 2
      const student = addStudent(one, number, name(sex === 1 ? 'boy' : 'girl'), sex)
      // The last child has just come to the school: its parents still have to bind it.
      if (number === size) continue
      if (index % 3) bind(addAccount(++guardians, name('woman')), student, index % 11 ? '妈妈' : '奶奶')
      if (index % 3 !== 1) bind(addAccount(++guardians, name('man', student.userName[0])), student, '爸爸')
    }
  }

  const addStaff = (account: Account, sex: number, posts: Post[], schoolId = primary) =>
    directory.staff.push({
      id: 1001 + directory.staff.length,
      account,
      schoolId,
      userName: account.userName,
      sex,
      personCode: `T${1001 + directory.staff.length}`,
      image: `/schoolApp/images/people/${sex === 1 ? 'man' : 'woman'}.svg`,
      posts,
    })
  const post = (kind: PostKind): Post => ({ kind })
  const leads = ({ gradeNum }: SchoolClass): Post => ({ kind: 'gradeLeader', gradeNum })
  const classTeacherOf = ({ gradeNum, classId }: SchoolClass): Post => ({
    kind: 'classTeacher',
    gradeNum,
    classId,
  })
  const teaches = (subject: string, ...places: SchoolClass[]): Post[] =>
    places.map(({ gradeNum, classId }) => ({
      kind: 'subjectTeacher',
      gradeNum,
      classId,
      subjectId: subjectNames.indexOf(subject) + 1,
    }))
  const grade1 = [grade1class1, grade1class2]
  const grade3 = [grade3class1, grade3class2]

  const classTeacher = addAccount(1, '陈静怡')
  addStaff(classTeacher, 2, [classTeacherOf(grade3class1), ...teaches('数学', ...grade3)])
  const gradeLeader = addAccount(2, '梁国平')
  addStaff(gradeLeader, 1, [
    leads(grade3class2),
    classTeacherOf(grade3class2),
    ...teaches('语文', grade3class2),
  ])
  const head = addAccount(3, '方慧敏')
  addStaff(head, 2, [post('head'), post('canteen'), post('attendance'), ...teaches('道德与法治', ...grade3)])
  const subjectTeacher = addAccount(4, '何俊峰')
  addStaff(subjectTeacher, 1, [...teaches('英语', ...grade1, ...grade3), post('dormitory')])
  addStaff(teacherAndParent, 2, [classTeacherOf(grade1class1), ...teaches('语文', grade1class1)])
  const kindergartenTeacher = addAccount(31, '叶晓燕')
  addStaff(
    kindergartenTeacher,
    2,
    [classTeacherOf(kindergarten1), ...teaches('一日生活', kindergarten1)],
    kindergarten,
  )
  const nobody = addAccount(99, '新用户')

  const colleagues: [sex: 1 | 2, posts: Post[], schoolId?: number][] = [
    [2, [leads(grade1class2), classTeacherOf(grade1class2), ...teaches('语文', grade1class2)]],
    [2, teaches('语文', grade3class1)],
    [1, teaches('数学', ...grade1)],
    [2, teaches('道德与法治', ...grade1)],
    [1, teaches('科学', ...grade3)],
    [2, teaches('科学', ...grade1)],
    [1, teaches('体育', ...grade3)],
    [1, teaches('体育', ...grade1)],
    [2, teaches('音乐', ...grade1, ...grade3)],
    [2, teaches('美术', ...grade1, ...grade3)],
    [1, teaches('信息科技', ...grade3)],
    [2, teaches('劳动', ...grade1, ...grade3)],
    [1, [post('attendance')]],
    [2, [post('canteen')]],
    [2, [post('dormitory')]],
    [1, [post('dormitory')]],
    [2, []],
    [1, []],
    [2, []],
    [2, [post('head'), post('canteen')], kindergarten],
    [2, [classTeacherOf(kindergarten2), ...teaches('一日生活', kindergarten2)], kindergarten],
    [2, teaches('一日生活', kindergarten1), kindergarten],
  ]
  colleagues.forEach(([sex, posts, schoolId], index) => {
    addStaff(addAccount(2001 + index, name(sex === 1 ? 'man' : 'woman')), sex, posts, schoolId)
  })

  const people = {
    classTeacher,
    gradeLeader,
    head,
    subjectTeacher,
    parentOfTwo,
    parentOfOne,
    teacherAndParent,
    kindergartenTeacher,
    kindergartenParent,
    nobody,
  }
  return { people, classes }
}
