/*
 * Holds what the tests beside it share: the paths of the pages, look-ups in the school's records,
 * and two helpers that clear or add points there directly, without going through a page. A test
 * that counts on exact sums calls wipePoints before comment.
 */
import type { Account, Student, Subject } from '../../school/records/types'
import type { School } from '../../school/school'

export const pages = {
  child: 'pages_class/studentClass/index',
  performance: 'pages_class/studentClass/classroomPerformance',
  handbook: 'pages_class/studentClass/statistics',
  questionnaire: 'pages_class/studentClass/parentFeedback',
  sheets: 'pages_class/studentClass/feedbackList',
  face: 'pages_class/studentClass/editUserHead',
  faces: 'pages_class/studentClass/selectUserHead',
  classSheets: 'pages_class/teacherClass/feedback',
  classSheet: 'pages_class/teacherClass/parentFeedback',
  share: 'pages_class/teacherClass/photoIndex',
  files: 'pages_class/teacherClass/attachmentList',
  resources: 'pages_class/teacherClass/commentRecord',
}

/**
 * Takes the parent's first identity, so a parent of two gets the first child here.
 */
export function childOf(school: School, parent: Account): Student {
  return school.directory.student(parent.identities()[0]!.id)!
}

export function subjectOf(school: School, name: string): Subject {
  return school.directory.subjects.find(({ subjectName }) => subjectName === name)!
}

/** Nobody has got anything yet. */
export function wipePoints({ classLife }: School): void {
  // Without a filter, scores yields those of everyone.
  classLife.revoke(classLife.scores())
}

/** A teacher says something about a child in class. */
export function comment(
  school: School,
  {
    student,
    subject = '数学',
    type,
    time,
  }: { student: Student; subject?: string; type: string; time?: string },
): void {
  // The class teacher is the author whichever child it is; without a time, the comment is given
  // now and so counts for today.
  const [teacher] = school.people.classTeacher.identities()
  school.classLife.give({
    id: school.nextId(),
    time: time ?? school.time(),
    classId: student.classId,
    subject: subjectOf(school, subject),
    type: school.classLife.types.find(({ assessmentName }) => assessmentName === type)!,
    teacher: teacher!,
    student,
  })
}
