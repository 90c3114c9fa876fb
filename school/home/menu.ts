/*
 * Chooses the menu for one visitor and turns its entries into what the app reads. The teachers'
 * and the parents' menu write each condition next to its entry, so that an entry not granted
 * becomes false and is sifted out afterwards. Seldom needed entries are packed into the path of a
 * single one, which opens them as a page. The conversion to items comes last and also serves those
 * packed lists, whose icons it supplies.
 */
import { blank, drawingOf, inksOf, type Shape } from '../office/drawings'
import type { Identity, PostKind } from '../records/types'
import * as menu from './menu-entries'
import { entry, type Entry } from './menu-entries'

const samples = '功能示例'

interface Group {
  name: string
  /** Links to the web instead of cards and icons. */
  links?: boolean
  /**
   * False stands for an entry this visitor does not get; menuOf takes these out.
   */
  entries: (Entry | false)[]
}

interface Visitor {
  identity: Identity
  kindergarten: boolean
  holds(post: PostKind): boolean
  today: string
}

/**
 * The first group is the row of icons at the top, the second is never drawn and only switches things
 * on; from the third on the place of a group decides how it looks.
 */
export function menuOf(visitor: Visitor): { name: string; links?: boolean; entries: Entry[] }[] {
  const groups = visitor.identity.identity === 1 ? teacherMenu(visitor) : parentMenu(visitor)
  // The first two groups stay even when empty, or the others would slip into their special places.
  // Later ones vanish and those behind move up: for a parent at a kindergarten 学习 is empty, so
  // 家校互动 comes fifth instead of sixth.
  return groups
    .map(group => ({ ...group, entries: group.entries.filter(one => one !== false) }))
    .filter(({ entries }, index) => index < 2 || entries.length)
}

function teacherMenu({ identity, kindergarten, holds, today }: Visitor): Group[] {
  const head = holds('head')
  const ownClass = identity.classId !== undefined
  // Having a class of one's own is enough, even without the post of a subject teacher.
  const teaches = ownClass || holds('subjectTeacher')
  const leads = head || identity.isGradeLeader === 1
  // A head is not included as such, and therefore gets the approval of children's leave further
  // down.
  const decidesForChildren = ownClass || identity.isGradeLeader === 1
  const watchesPunches = head || holds('attendance')
  const primary = !kindergarten
  // Where an entry is named in two groups, the conditions exclude each other, so nobody sees it
  // twice. Who teaches finds the class review in the top row, but under 教学 if they also lead.
  return [
    {
      // Only here is counted what waits: who decides about colleagues finds that first.
      name: '常用',
      entries: [
        menu.classNotices,
        menu.schoolNotices,
        decidesForChildren && menu.leaveApproval,
        leads && menu.staffLeaveApproval,
        head && menu.applications,
        teaches && !leads && menu.classReview,
        menu.messages,
      ],
    },
    { name: '商城', entries: [menu.shop] },
    {
      name: '今日班级',
      entries: [
        (ownClass || leads || holds('attendance')) && menu.attendance,
        kindergarten && menu.signIns,
        ownClass && menu.roll,
        ownClass && menu.check,
        (ownClass || leads) && menu.checks,
        primary && (ownClass || leads || holds('dormitory')) && menu.boarding,
        watchesPunches && menu.staffDevices,
        head && !decidesForChildren && menu.leaveApproval,
        ...(identity.isGradeLeader ? gradeFigures(identity, today) : []),
      ],
    },
    { name: '公告', entries: [menu.bulletins] },
    {
      name: '教学',
      entries: [
        primary && teaches && menu.homework,
        primary && teaches && menu.homeworkTemplates,
        primary && teaches && menu.homeworkReview,
        primary && teaches && menu.dailyReading,
        primary && (teaches || head) && menu.results,
        primary && ownClass && menu.interactive,
        leads && teaches && menu.classReview,
        teaches && menu.inspection,
      ],
    },
    {
      name: '教师办公',
      entries: [
        menu.punch,
        menu.staffLeave,
        menu.meals,
        !leads && holds('attendance') && menu.staffLeaveApproval,
        watchesPunches && menu.punchFigures,
        holds('canteen') && menu.canteen,
        head && menu.mealFigures,
        menu.points,
        menu.pointsStore,
        menu.arrivals,
        list(2168, '更多功能', [
          ...(leads ? [menu.staffSlips] : []),
          ...menu.staffOthers,
          list(2169, samples, [...menu.staffSamples, ...(watchesPunches ? menu.punchSamples : [])]),
        ]),
      ],
    },
    {
      name: '家校协作',
      entries: [
        menu.forms,
        menu.solitaire,
        menu.circle,
        teaches && menu.tasks,
        (ownClass || head) && menu.roster,
        primary && teaches && menu.care,
      ],
    },
    { name: '学习园地', links: true, entries: menu.links },
  ]
}

function parentMenu({ kindergarten }: Visitor): Group[] {
  const primary = !kindergarten
  // The announcements come fourth and the links last, as they do for teachers. Keep places in mind
  // when adding a group, because the look depends on them.
  return [
    { name: '常用', entries: [menu.classNotices, menu.leave, menu.gate, menu.circle, menu.messages] },
    { name: '商城', entries: [menu.shop] },
    {
      name: '孩子今天',
      entries: [
        menu.attendance,
        kindergarten && menu.pickUps,
        kindergarten && menu.pickUpPersons,
        menu.performance,
        menu.childTasks,
      ],
    },
    { name: '公告', entries: [menu.bulletins] },
    {
      name: '学习',
      entries: [
        primary && menu.childHomework,
        primary && menu.childHomeworkReview,
        primary && menu.childResults,
        primary && menu.childInteractive,
      ],
    },
    { name: '家校互动', entries: [menu.forms, menu.solitaire] },
    {
      name: '校园生活',
      entries: [
        primary && menu.childCare,
        menu.childPointsStore,
        menu.childPoints,
        menu.arrivals,
        list(2268, '更多功能', [
          ...menu.childOthers,
          ...(primary ? [list(2269, samples, menu.childSamples)] : []),
        ]),
      ],
    },
    { name: '学习园地', links: true, entries: menu.links },
  ]
}

/** The grade's own statistics, each opened on one span of time. */
function gradeFigures({ gradeNum }: Identity, today: string): Entry[] {
  // The rest begins with the value of leftIndex and goes on with the span of time. For grade 3 on
  // 2026-09-01 the daily page ends in "gradecheck?gradeNum=3&leftIndex=0&time=2026-09-01".
  const page = (name: string, rest: string) =>
    `/pages_manage/checkingIn/${name}?gradeNum=${gradeNum}&leftIndex=${rest}`
  // The first seven characters are year and month: "2026-09-01" gives "2026-09".
  const month = today.slice(0, 7)
  return [
    entry(2116, '年级日考勤', ['green', 'calendar-check'], page('gradecheck', `0&time=${today}`)),
    entry(2117, '年级月考勤', ['green', 'calendar-dots'], page('checkStatisticsDetail', `2&month=${month}`)),
  ]
}

/** What is seldom needed stands on a page of its own. */
function list(id: number, name: string, entries: Entry[]): Entry {
  // Only four fields are packed, because all of this travels inside a path.
  const items = entries
    .map(one => toItem(one))
    .map(({ menuId, menuName, path, icon }) => ({ menuId, menuName, path, icon }))
  // One of them may be a list itself, with parameters of its own.
  const text = JSON.stringify(items).replaceAll('&', '\\u0026')
  // Within the list each "&" is written as its JSON escape, so it cannot end the parameter, and
  // parsing brings it back. The "&name=" in the path of an inner list survives in this way, while
  // the "&" written here really separates parameters.
  const parameters = `list=${text}&name=${name}&moreImg=/schoolApp/images/home/school.svg`
  return entry(id, name, ['cyan', 'squares-four'], `/pages/tab/index/menuList?${parameters}`)
}

/** An entry as the app reads it, with what its card shows. */
export function toItem({ id, name, key = '', path, colour, glyph, remark = '' }: Entry, data?: unknown) {
  const tile = drawingOf('tile', colour, glyph)
  // Once the attendance card has data, its larger pictures are drawn without a glyph; the tile
  // keeps its own.
  const picture = (shape: Shape) =>
    drawingOf(shape, colour, data && key === 'AttendanceStatistics' ? blank : glyph)
  // icon and menuIcon are the same tile, the first without the leading "/schoolApp".
  return {
    menuId: id,
    menuName: name,
    menuKey: key,
    path,
    remark,
    icon: tile.slice('/schoolApp'.length),
    menuIcon: tile,
    menuImg: picture('half'),
    menuLong: picture('wide'),
    menuTall: picture('tall'),
    ...inksOf(colour),
    data,
  }
}
