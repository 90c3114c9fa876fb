/*
 * Answers the requests that fill the choices in forms: schools, grades, classes, pupils, staff,
 * subjects, fixed word lists and semesters. Each entry of the operations table reads the
 * directory, the ground or the audience when it is called, then renames fields to what the form
 * expects. Some take the school from the request and others from the identity of the caller, which
 * decides whose classes are seen. No records are changed here.
 */
import type { Directory } from '../records/directory'
import type { SchoolClass } from '../records/types'
import type { Audience } from './audience'
import type { Ground } from './ground'
import type { Fields, Operations } from './operation'

/**
 * A row without a status counts as 1. PAY_TYPE therefore gives WX_PAY with classId 1 and status 1,
 * and APPLE_PAY with classId 2 and status 0. The classId is the place in the list, so a row put in
 * between renumbers those after it. An unknown parent_code gives an empty list.
 */
const dictionaries: Record<string, [code: string, name: string, status?: number][]> = {
  Student_Relationship: [
    ['FATHER', '爸爸'],
    ['MOTHER', '妈妈'],
    ['GRANDFATHER', '爷爷'],
    ['GRANDMOTHER', '奶奶'],
    ['MATERNAL_GRANDFATHER', '外公'],
    ['MATERNAL_GRANDMOTHER', '外婆'],
    ['OTHER', '其他'],
  ],
  PAY_TYPE: [
    ['WX_PAY', '微信支付'],
    ['APPLE_PAY', '苹果支付', 0],
  ],
  CLASS_ROOM: [
    ['1', '个人排行'],
    ['2', '小组排行'],
    ['3', '点评排行'],
    ['4', '进步排行'],
    ['5', '待点评'],
  ],
}

/** The lists that forms are filled from. */
export class Lookups {
  constructor(
    private readonly ground: Ground,
    private readonly directory: Directory,
    private readonly audience: Audience,
  ) {}

  readonly operations: Operations = {
    'api-public/getSchoolList': () => this.directory.schools,
    'api-public/getGradeList': ({ fields }) =>
      this.directory.grades
        .filter(({ schoolId }) => schoolId === fields.number('school_id'))
        .map(({ gradeId, ...grade }) => ({ id: gradeId, ...grade })),
    'api-public/getClassList': ({ fields }) => {
      // These are compared with gradeNum, not with the gradeId that getGradeList hands out as id.
      const grades = fields.list('grade_num_id').map(Number)
      // A head has no grade of its own, and may choose among all.
      return this.#classesOf(fields.number('school_id')).filter(
        ({ gradeNum }) => !grades.length || grades.includes(gradeNum),
      )
    },
    'api-public/getSchoolClass': ({ identity }) => this.#classesOf(identity.schoolId),
    'api-public/getClassStu': ({ fields, identity }) =>
      this.#classesOf(identity.schoolId)
        .filter(({ id }) => chosen(fields, 'classes').includes(id))
        .map(({ id, gradeName, className }) => ({
          id,
          name: gradeName + className,
          value: this.directory.studentsIn({ classId: id }),
        })),
    'api-public/getSchoolTeacher': ({ identity }) =>
      this.directory
        .staffIn({ schoolId: identity.schoolId })
        .map(({ id, userName, image }) => ({ teacherId: id, userName, image })),
    'api-leave/Commit/SelTeacherClass': ({ identity }) =>
      this.directory
        .classesSeenBy(identity)
        .map(one => ({ ...one, className: one.gradeName + one.className })),
    'api-homework/getSubjectOption': ({ fields, identity }) =>
      this.directory
        .subjectsTaughtBy(identity, fields.number('classId'))
        .map(({ subjectId, subjectName }) => ({ subjectId, className: subjectName })),
    'api-public/getLookUpClassInfo': ({ fields }) =>
      (dictionaries[fields.text('parent_code')] ?? []).map(([classCode, className, status = 1], index) => ({
        classId: index + 1,
        classCode,
        className,
        status,
      })),
    'api-user/getMenuLevel': ({ fields, identity }) =>
      this.audience.rights(identity, fields.number('menu_id')),
    'api-attendance/getSemesterDate': () => this.ground.semesters(),
    'api-Order/Menu/SelAllNewSemesterDate': () => this.ground.semesters(),
  }

  /**
   * Copies each class with classId renamed to id, leaving the directory's own records as they are.
   * The comparison is strict, so an undefined school matches no class that has one.
   */
  #classesOf(schoolId: number | undefined): (Omit<SchoolClass, 'classId'> & { id: number })[] {
    return this.directory.classes
      .filter(one => one.schoolId === schoolId)
      .map(({ classId, ...one }) => ({ id: classId, ...one }))
  }
}

/**
 * Ids are compared strictly by includes, where "12" would not equal 12, hence the conversion.
 */
const chosen = (fields: Fields, name: string) => fields.list(name).map(Number)
