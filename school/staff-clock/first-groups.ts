import type { Office } from '../office/office'
import type { StaffMember } from '../records/types'
import { type ClockBook, type ClockGroup, firstDayOfHistory } from './book'
import { gates } from './town'

/** Teachers, those who keep the school running, and the kindergarten; some still belong to none. */
export function seedGroups(book: ClockBook, office: Office): void {
  const { people, directory } = office
  const from = firstDayOfHistory(office.today())
  const idOf = (person: keyof typeof people) =>
    directory.staff.filter(({ account }) => account === people[person]).map(({ id }) => id)
  const [schoolId] = directory.staff.filter(({ id }) => idOf('head').includes(id)).map(one => one.schoolId)
  const inKindergarten = ({ schoolId: other }: StaffMember) => other !== schoolId
  const holds = ({ posts }: StaffMember, ...kinds: string[]) => posts.some(({ kind }) => kinds.includes(kind))

  function add(
    members: StaffMember[],
    group: Partial<ClockGroup> & Pick<ClockGroup, 'title' | 'numberType'>,
  ) {
    if (!members.length) return
    const rules = {
      schoolId: members[0]!.schoolId,
      weeks: '1,2,3,4,5',
      weeksFilterate: 0,
      storeType: 0,
      deviation: 300,
      teacherIds: members.map(({ id }) => id),
      viewers: idOf('head'),
      locationList: [gates.east, gates.west],
    } as const
    book.add({ ...rules, ...group } as ClockGroup, from)
  }

  const staff = directory.staff.filter(({ account }) => account !== people.subjectTeacher)
  add(
    staff.filter(
      one => !inKindergarten(one) && holds(one, 'classTeacher', 'subjectTeacher') && !holds(one, 'head'),
    ),
    {
      title: '教学组',
      numberType: 2,
      morningStartTime: '08:00',
      morningEndTime: '11:40',
      afternoonStartTime: '13:40',
      afternoonEndTime: '17:00',
      viewers: [...idOf('head'), ...idOf('gradeLeader')],
    },
  )
  add(
    staff.filter(one => !inKindergarten(one) && holds(one, 'head', 'attendance', 'canteen')),
    {
      title: '行政与后勤组',
      numberType: 1,
      morningStartTime: '08:00',
      afternoonEndTime: '17:00',
      weeks: '1,2,3,4,5,6,7',
    },
  )
  add(staff.filter(inKindergarten), {
    title: '幼儿园教师组',
    numberType: 3,
    morningStartTime: '07:50',
    afternoonStartTime: '14:00',
    afternoonEndTime: '17:00',
    viewers: staff.filter(one => inKindergarten(one) && holds(one, 'head')).map(({ id }) => id),
    locationList: [gates.kindergarten],
  })
}
