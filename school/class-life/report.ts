/*
 * Turns the scores of one class in one subject into a report: the leaders for the home page, the
 * list of comments and five rankings. Each operation starts with #asked, which settles lesson,
 * span and grouping and then counts the span and, where spanBefore finds one, the span before it
 * in the same way. Ranks from both spans give the children who have climbed. The class keeps no
 * results of its own, so a comment given or revoked shows in the next call.
 */
import dayjs from 'dayjs'
import { grouped, ranked } from '../office/grouped'
import type { Office } from '../office/office'
import { type Call, type Operations, paged } from '../office/operation'
import { type ClassLifeRecords, type Score, sumsOf } from '../records/class-life'
import { lessonOf } from './lessons'
import { type Span, spanOf } from '../office/spans'
import { standingsOf } from './standings'

/** How a class did in one subject, counted anew each time from what the teacher gave. */
export class ClassReport {
  constructor(
    private readonly office: Office,
    private readonly records: ClassLifeRecords,
  ) {}

  /** The lesson and the span that the page asks about, and the grouping whose groups count. */
  #asked(call: Call) {
    const { fields } = call
    const { place, subject } = lessonOf(
      call,
      this.office,
      fields.number('classId'),
      fields.number('subjectId'),
    )
    const { classId } = place
    const { subjectId } = subject
    // Only groupings of this very class and subject are candidates, so a groupId that belongs to
    // another lesson is not found below and the first grouping here is taken instead.
    const groupings = this.records.groupings.filter(
      one => one.classId === classId && one.subjectId === subjectId,
    )
    // With no grouping at all, groups is an empty list, and the filter in during then drops each
    // score that was given to a group.
    const { groups = [] } = groupings.find(({ id }) => id === fields.number('groupId')) ?? groupings[0] ?? {}
    const students = this.office.directory.studentsIn(place)
    const span = spanOf(fields, this.office)
    const earlier = spanBefore(span)

    // Counts one span completely. It runs once for the span asked for and once more for the
    // earlier one, so both sides of a comparison follow the same rules.
    const during = (days: Span = span) => {
      const scores = this.records
        .scores({ classId, subjectId, ...days })
        .filter(({ group }) => !group || groups.includes(group))
      // A score given to a group has no student and adds nobody here, so a child whose group alone
      // was praised still counts as not commented on.
      const commented = new Set(scores.flatMap(({ student }) => student ?? []))
      // Some of them may have left the class since.
      const everybody = [...new Set([...students, ...commented])]
      const standings = standingsOf(this.records, everybody, { classId, subjectId, ...days })
      // The children are filtered after ranking, so they keep their places in the whole class: if
      // the child in second place has no comment, the list goes from 1 to 3.
      return {
        scores,
        standings,
        commented,
        children: standings.filter(({ student }) => commented.has(student)),
        groups: placed(
          groups
            .map(group => ({ group, given: scores.filter(score => score.group === group) }))
            .filter(({ given }) => given.length)
            .map(({ group, given }) => ({ group, value: sumsOf(given).total })),
        ),
        types: placed(
          [...grouped(scores, ({ type }) => type.id).values()].map(given => ({
            type: given[0]!.type,
            given,
            value: given.length,
          })),
        ),
      }
    }

    const now = during()
    const before = earlier && { word: earlier.word, ...during(earlier.span) }
    // Without an earlier span the map is empty, and nobody can have advanced.
    const ranksBefore = new Map(before?.standings.map(({ student, rank }) => [student, rank]))
    // A climb is the old rank minus the new one: from 5 to 2 gives 3. A child without an old rank
    // is compared with its present one, which gives 0, and is left out like those who fell.
    const advanced = placed(
      now.children
        .map(({ student, rank }) => ({ student, value: (ranksBefore.get(student) ?? rank) - rank }))
        .filter(({ value }) => value > 0),
    )
    return { ...now, students, before, advanced }
  }

  readonly operations: Operations = {
    'api-classroom/selJournalingHome': call => {
      const { scores, children, groups, types, advanced, before } = this.#asked(call)
      // The page gets improve as it is, while verdict gets it with its sign turned, because it
      // compares two amounts: 12 and -4 become 12 against 4.
      const { praise, improve } = sumsOf(scores)
      // The children come best first, so the first with points above zero leads. If there is none,
      // best is undefined and the page gets no fineStudent.
      const [best] = children.filter(({ total }) => total > 0)
      const [group] = groups.filter(({ value }) => value > 0)
      // Types are ranked by how often they were given, which is at least once, so no test for a
      // positive value is needed here.
      const [type] = types
      const [advance] = advanced
      const earlier = (name: string | undefined) => (before && name ? `${before.word}：${name}` : '')
      return {
        bonusScore: praise,
        minusScore: improve,
        fineStudent: best && {
          studentName: best.student.userName,
          studentImg: this.records.faceOf(best.student),
          lastWeekFineStudent: earlier(before?.children.find(({ total }) => total > 0)?.student.userName),
        },
        fineGroup: group && {
          // The page writes "第" before it and "组" behind it.
          groupName: group.group.groupDetailName.replace(/^第|组$/g, ''),
          lastWeekFineGroup: earlier(before?.groups.find(({ value }) => value > 0)?.group.groupDetailName),
        },
        fineSingle: type && {
          assessmentName: type.type.assessmentName,
          assessmentImg: type.type.assessmentImg,
          lastWeekFineAssessmentName: earlier(before?.types[0]?.type.assessmentName),
        },
        fineAdvance: advance && {
          studentName: advance.student.userName,
          studentImg: this.records.faceOf(advance.student),
          title: `上升${advance.value}名`,
        },
        fineStringComment: scores.length ? verdict(praise, -improve) : undefined,
      }
    },
    'api-classroom/selJournalingComment': call =>
      paged(this.#asked(call).scores, call).records.map(({ id, type, time, teacher, student, group }) => ({
        id,
        assessmentImg: type.assessmentImg,
        assessmentType: type.assessmentType,
        score: type.assessmentScore,
        assessmentName: type.assessmentName,
        createTime: time,
        teacherName: teacher.userName,
        userName: student?.userName ?? group?.groupDetailName,
      })),
    'api-classroom/reportDetail': call => {
      const { students, children, commented, groups, types, advanced } = this.#asked(call)
      // Each ranking is a function, so only the one that the page asks for is worked out.
      const rankings: Record<string, () => unknown[]> = {
        1: () =>
          children.map(({ student, total, rank }) => ({
            isIndex: rank,
            avatar: this.records.faceOf(student),
            userName: student.userName,
            score: total,
          })),
        2: () =>
          groups.map(({ group, value, rank }) => ({
            isIndex: rank,
            groupName: group.groupDetailName,
            score: value,
          })),
        3: () =>
          types.map(({ type, given, value, rank }) => ({
            isIndex: rank,
            // Here the page puts the picture host before the path.
            assessmentImg: type.assessmentImg.replace('/schoolApp/images/', '/image/'),
            assessmentName: type.assessmentName,
            num: value,
            personalScoreList: timesEach(given),
          })),
        4: () =>
          advanced.map(({ student, value, rank }) => ({
            isIndex: rank,
            avatar: this.records.faceOf(student),
            userName: student.userName,
            advanceNum: value,
          })),
        // Starts from the children who are in the class now, so one who has left is not listed as
        // lacking comments.
        5: () =>
          students
            .filter(student => !commented.has(student))
            .map(student => ({
              avatar: this.records.faceOf(student),
              userName: student.userName,
              identityId: student.studentId,
            })),
      }
      return rankings[call.fields.text('type')]?.() ?? []
    },
  }
}

const placed = <T extends { value: number }>(rows: T[]) => ranked(rows, 'value')

function timesEach(given: Score[]): { userName: string; num: number }[] {
  // A score belongs either to a child or to a group; the group's name is read only where there is
  // no student.
  const times = grouped(given, ({ student, group }) => student?.userName ?? group!.groupDetailName)
  return [...times].map(([userName, { length }]) => ({ userName, num: length })).sort((a, b) => b.num - a.num)
}

/** The day, week or month before, and what it is called; semesters have nothing to compare with. */
function spanBefore({ start, end }: Span): { span: Span; word: string } | undefined {
  // Both ends are needed to measure a length, so a span that is open on either side has no
  // predecessor.
  if (!start || !end) return undefined
  const [first, last] = [dayjs(start), dayjs(end)]
  // The difference leaves out one of the two end days, hence the 1: from the 1st to the 7th is 6 +
  // 1 = 7 days.
  const days = last.diff(first, 'day') + 1
  // Moves the span back by its own length, so that it ends on the day before it began: the 8th to
  // the 14th becomes the 1st to the 7th.
  const shifted = (word: string) => ({
    word,
    span: {
      start: first.subtract(days, 'day').format('YYYY-MM-DD'),
      end: first.subtract(1, 'day').format('YYYY-MM-DD'),
    },
  })
  if (days === 1) return shifted('前一天')
  if (days === 7) return shifted('上周')
  if (days > 31) return undefined
  // Months differ in length, so the end is found from the earlier month itself: 1 to 31 March is
  // compared with the whole of February, not with the 31 days before.
  const month = first.subtract(1, 'month')
  const span = {
    start: month.format('YYYY-MM-DD'),
    end: month.endOf('month').format('YYYY-MM-DD'),
  }
  return { span, word: '上月' }
}

/** `type` 1 has an unhappy face. */
function verdict(praise: number, reminders: number): { type: 0 | 1; title: string } {
  if (reminders > praise) return { type: 1, title: '提醒多于表扬，多给孩子们一些鼓励吧' }
  if (reminders === praise) return { type: 0, title: '表扬与提醒一样多，再多给孩子们一些鼓励吧' }
  // Praise must be at least four times the reminders for the best verdict: 12 against 3 gets it,
  // since 12 is not above 12, while 12 against 4 stays here.
  if (reminders * 4 > praise) return { type: 0, title: '表扬多于提醒，全班正在进步' }
  return { type: 0, title: '全班表现很棒，请继续保持' }
}
