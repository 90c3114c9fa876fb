import type { Office } from '../office/office'
import type { PostKind, StaffMember } from '../records/types'
import { type ClockBook, type ClockGroup, firstDayOfHistory } from './book'
import { gates } from './town'

type Rules = Partial<ClockGroup> & Pick<ClockGroup, 'title' | 'numberType' | 'locationList'>

/** Teachers, those who keep the school running, and the kindergarten; some still belong to none. */
export function seedGroups(book: ClockBook, office: Office): void {
  const { people, directory } = office
  const [head] = people.head.identities()
  const [gradeLeader] = people.gradeLeader.identities()
  const from = firstDayOfHistory(office.today())
  const holds = ({ posts }: StaffMember, ...kinds: PostKind[]) =>
    posts.some(({ kind }) => kinds.includes(kind))

  function add(members: StaffMember[], rules: Rules) {
    const usual = {
      schoolId: members[0]!.schoolId,
      teacherIds: members.map(({ id }) => id),
      viewers: [head!.id],
      weeks: '1,2,3,4,5',
      weeksFilterate: 0 as const,
      storeType: 0,
      deviation: 300,
    }
    book.add({ ...usual, ...rules }, from)
  }

  const staff = directory.staff.filter(({ account }) => account !== people.subjectTeacher)
  const ofPrimary = staff.filter(({ schoolId }) => schoolId === head!.schoolId)
  const ofKindergarten = staff.filter(({ schoolId }) => schoolId !== head!.schoolId)
  const teachers = ofPrimary.filter(
    one => holds(one, 'classTeacher', 'subjectTeacher') && !holds(one, 'head'),
  )

  add(teachers, {
    title: '教学组',
    numberType: 2,
    morningStartTime: '08:00',
    morningEndTime: '11:40',
    afternoonStartTime: '13:40',
    afternoonEndTime: '17:00',
    viewers: [head!.id, gradeLeader!.id],
    locationList: [gates.east, gates.west],
  })
  add(
    ofPrimary.filter(one => holds(one, 'head', 'attendance', 'canteen')),
    {
      title: '行政与后勤组',
      numberType: 1,
      morningStartTime: '08:00',
      afternoonEndTime: '17:00',
      weeks: '1,2,3,4,5,6,7',
      locationList: [gates.east, gates.west],
    },
  )
  add(ofKindergarten, {
    title: '幼儿园教师组',
    numberType: 3,
    morningStartTime: '07:50',
    afternoonStartTime: '14:00',
    afternoonEndTime: '17:00',
    viewers: ofKindergarten.filter(one => holds(one, 'head')).map(({ id }) => id),
    locationList: [gates.kindergarten],
  })
}
