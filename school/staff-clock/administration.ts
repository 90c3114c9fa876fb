import type { Office } from '../office/office'
import { type Call, type Operations, refuse } from '../office/operation'
import type { Identity, StaffMember } from '../records/types'
import type { ClockGroup, ClockPlace } from './book'
import type { Occasion } from './days'
import { slotsOf } from './slots'
import { daysAsked, type StaffClock, shiftOf, timeOf } from './staff-clock'

/** A group in the time that was asked for, with those who belonged to it then. */
interface Team {
  group: ClockGroup
  members: StaffMember[]
  occasions: Occasion[]
}

const states: Record<number, [state: Occasion['state'], name: string]> = {
  1: ['leave', '请假'],
  2: ['late', '迟到'],
  3: ['absent', '缺勤'],
}

/** Who draws up the groups and sees everybody's times. */
export class ClockAdministration {
  constructor(
    private readonly office: Office,
    private readonly clock: StaffClock,
  ) {}

  readonly operations: Operations = {
    'api-teacher/clock/store/selStoreList': ({ fields, identity }) => {
      const wanted = fields.text('teacherName').trim()
      return this.#groups(identity)
        .filter(group =>
          [group.title, ...this.#members(group).map(({ userName }) => userName)].some(name =>
            name.includes(wanted),
          ),
        )
        .map(group => ({
          id: group.id,
          title: group.title,
          teacherCount: group.teacherIds.length,
          ...shiftOf(group),
        }))
    },

    'api-teacher/clock/store/selStoreIsById': call => {
      const { schoolId, viewers, ...group } = this.#group(call)
      return { ...group, userVisibleList: viewers }
    },

    'api-teacher/clock/store/addTeacherClockStore': call => {
      const { schoolId } = this.#administrator(call.identity)
      this.clock.book.add({ teacherIds: [], viewers: [], ...this.#sent(call), schoolId })
    },

    'api-teacher/clock/store/editIsStore': call => {
      const { id, schoolId, teacherIds, viewers } = this.#group(call)
      this.clock.book.change(id, { teacherIds, viewers, ...this.#sent(call, id), id, schoolId })
    },

    'api-teacher/clock/store/delTeacherClockStore': call => {
      this.clock.book.remove(this.#group(call).id)
    },

    'api-teacher/clock/store/selGradeTeacherList': ({ fields, identity }) => {
      const others = this.#groups(identity).filter(({ id }) => id !== fields.number('storeId'))
      return this.#sections(identity, ({ id }) => !others.some(({ teacherIds }) => teacherIds.includes(id)))
    },

    'api-teacher/clock/store/selViewTeacherList': ({ identity }) => this.#sections(identity),

    'api-teacher/clock/store/getTeamStatisticsList': call => {
      this.#administrator(call.identity)
      const teams = this.#teams(call)
      return {
        CountData: countOf(
          teams.flatMap(({ occasions }) => occasions),
          new Set(teams.flatMap(({ members }) => members)).size,
        ),
        DataDetail: teams.map(({ group, members, occasions }) => ({
          id: group.id,
          title: group.title,
          ...countOf(occasions, members.length),
        })),
      }
    },

    'api-teacher/clock/store/getTeamTeacherDetails': call => {
      this.#administrator(call.identity)
      const { group, members, occasions } = this.#team(call)
      return {
        CountData: { title: group.title, ...countOf(occasions, members.length) },
        DataDetail: members.map(member => ({
          teacherName: member.userName,
          ...countOf(
            occasions.filter(({ of }) => of.member === member),
            1,
          ),
        })),
      }
    },

    'api-teacher/clock/store/getTeamStatisticsDetails': call => {
      const { fields, identity } = call
      const [state, name] = states[fields.number('state') ?? 0] ?? refuse('考勤状态有误')
      const viewed = this.clock.book.group(fields.number('id'))
      // Whoever may see a group's figures may see who was late, and no more.
      const mayView =
        state === 'late' && identity.identity === 1 && viewed?.viewers.includes(identity.id) === true
      if (!mayView) this.#administrator(identity)
      const teams = fields.has('id') ? [this.#team(call)] : this.#teams(call)
      return teams
        .flatMap(({ occasions }) => occasions)
        .filter(occasion => occasion.state === state)
        .map(occasion => ({
          teacherName: occasion.of.member.userName,
          title: occasion.of.group.title,
          toTime: timeOf(occasion),
          typeName: name,
        }))
    },
  }

  #administrator(identity: Identity): Identity {
    const may = this.office.directory.holdsPost(identity, 'head', 'attendance')
    return may ? identity : refuse('没有管理教师打卡的权限')
  }

  #groups(identity: Identity): ClockGroup[] {
    return this.clock.book.groups(this.#administrator(identity).schoolId)
  }

  #group({ fields, identity }: Call): ClockGroup {
    return this.#groups(identity).find(({ id }) => id === fields.number('id')) ?? refuse('考勤组不存在')
  }

  #members({ teacherIds }: ClockGroup): StaffMember[] {
    return this.office.directory.staff.filter(({ id }) => teacherIds.includes(id))
  }

  #team(call: Call): Team {
    return (
      this.#teams(call).find(({ group }) => group.id === call.fields.number('id')) ?? refuse('考勤组不存在')
    )
  }

  /** Each day counts for the group that a teacher belonged to then, also where that has been deleted since. */
  #teams({ fields, identity: { schoolId } }: Call): Team[] {
    const { book, days } = this.clock
    const staff = this.office.directory.staff.filter(one => one.schoolId === schoolId)
    const asked = daysAsked({ fields })
    const occasions = days.occasions(staff, asked, [undefined, 1, 2][fields.number('type') ?? 0])

    const today = this.office.today()
    const known = asked.map(day => (day < today ? day : today))
    const stays = staff.flatMap(member =>
      known.flatMap(day => book.groupOf(member.id, day) ?? []).map(group => ({ member, group })),
    )
    // Whoever asks for one group may look at days before it, too.
    const empty = book
      .groups(schoolId)
      .filter(({ id }) => known.includes(today) || id === fields.number('id'))
    const groups = [...stays.map(({ group }) => group), ...empty]
    return [...new Map(groups.map(group => [group.id, group])).values()]
      .sort((a, b) => b.id - a.id)
      .map(group => ({
        group,
        members: [...new Set(stays.filter(one => one.group.id === group.id).map(({ member }) => member))],
        occasions: occasions.filter(({ of }) => of.group.id === group.id),
      }))
  }

  /** The staff by grades; whoever works in several stands in each. */
  #sections(identity: Identity, offered: (member: StaffMember) => boolean = () => true) {
    const { schoolId } = this.#administrator(identity)
    const staff = this.office.directory.staff.filter(one => one.schoolId === schoolId && offered(one))
    const gradesOf = ({ posts }: StaffMember) => posts.flatMap(({ gradeNum }) => gradeNum ?? [])
    const section = (gradeName: string, members: StaffMember[]) => ({
      gradeName,
      teacherList: members.map(({ id, userName }) => ({ teacherId: id, teacherName: userName })),
    })
    return [
      ...this.office.directory.grades
        .filter(grade => grade.schoolId === schoolId)
        .map(({ gradeNum, gradeName }) =>
          section(
            gradeName,
            staff.filter(one => gradesOf(one).includes(gradeNum)),
          ),
        ),
      section(
        '行政与后勤',
        staff.filter(one => !gradesOf(one).length),
      ),
    ]
  }

  /** A group as the editor sent it, without the lists that it left alone. */
  #sent({ fields, identity }: Call, id?: number) {
    const rules = {
      title: fields.text('title'),
      weeks: fields.text('weeks'),
      weeksFilterate: fields.flag('weeksFilterate') ? (1 as const) : (0 as const),
      storeType: fields.number('storeType') ?? 0,
      numberType: fields.number('numberType') ?? 0,
      deviation: fields.number('deviation') ?? 0,
      locationList: placesIn(fields.json('locationList')),
    }
    if (!rules.title) refuse('考勤组名称不能为空')
    if (!/^[1-7](,[1-7])*$/.test(rules.weeks)) refuse('请选择考勤组时间')
    if (!rules.locationList.length) refuse('请添加打卡地址')
    if (rules.deviation <= 0) refuse('请选择允许偏差')
    const times = slotsOf(rules).map(slot => [`${slot}Time`, fields.text(`${slot}Time`)] as const)
    if (!times.length || times.some(([, time]) => !/^([01]\d|2[0-3]):[0-5]\d$/.test(time))) {
      refuse('请选择打卡时间')
    }
    return {
      ...rules,
      ...Object.fromEntries(times),
      ...(fields.has('teacherIds') && {
        teacherIds: this.#free(this.#staff(fields.list('teacherIds'), identity), identity, id),
      }),
      ...(fields.has('userVisible') && {
        viewers: this.#staff(fields.list('userVisible'), identity).map(one => one.id),
      }),
    }
  }

  #staff(ids: string[], { schoolId }: Identity): StaffMember[] {
    return ids.map(id => {
      const member = this.office.directory.staffMember(Number(id))
      return member?.schoolId === schoolId ? member : refuse('所选教师不在本校')
    })
  }

  /** Everybody clocks in with one group. */
  #free(members: StaffMember[], identity: Identity, id: number | undefined): number[] {
    const others = this.#groups(identity).filter(group => group.id !== id)
    for (const member of members) {
      const taken = others.find(({ teacherIds }) => teacherIds.includes(member.id))
      if (taken) refuse(`${member.userName}已在“${taken.title}”中`)
    }
    return members.map(member => member.id)
  }
}

function placesIn(sent: unknown): ClockPlace[] {
  if (!Array.isArray(sent)) return []
  return (sent as Partial<Record<keyof ClockPlace, unknown>>[]).map(({ location, latitude, longitude }) =>
    typeof location === 'string' && Number.isFinite(latitude) && Number.isFinite(longitude)
      ? { location, latitude: Number(latitude), longitude: Number(longitude) }
      : refuse('打卡地址有误'),
  )
}

function countOf(occasions: Occasion[], countPeople: number) {
  const count = (...wanted: Occasion['state'][]) =>
    occasions.filter(({ state }) => wanted.includes(state)).length
  const actualArrivePeople = count('present', 'late')
  return {
    countPeople,
    shouldArrivePeople: occasions.length,
    actualArrivePeople,
    leavePeople: count('leave'),
    beLatePeople: count('late'),
    didNotPeople: count('absent'),
    attendance: occasions.length ? Number(((100 * actualArrivePeople) / occasions.length).toFixed(1)) : 0,
  }
}
