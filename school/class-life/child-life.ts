import dayjs from 'dayjs'
import { grouped } from '../office/grouped'
import type { Office } from '../office/office'
import { type Call, type Operations, paged } from '../office/operation'
import { type ClassLifeRecords, type Score, sumsOf, type WantedScores } from '../records/class-life'
import type { Student, Subject } from '../records/types'
import type { Feedback } from './feedback'
import { ownChild } from './own-child'
import { spanOf, weekOf } from '../office/spans'
import { groupsOf, standingsOf } from './standings'

const tiers = ['第一梯队', '第二梯队', '第三梯队', '第四梯队', '第五梯队']

const rounded = (figure: number) => Math.round(figure * 10) / 10
const average = (figures: number[]) =>
  figures.length ? rounded(figures.reduce((sum, figure) => sum + figure, 0) / figures.length) : 0

/** What parents read about their child's points, counted anew each time from what teachers gave. */
export class ChildLife {
  constructor(
    private readonly office: Office,
    private readonly records: ClassLifeRecords,
    private readonly feedback: Feedback,
  ) {}

  /**
   * The child, its class, and what the page asks about: one subject or all of them, by default this week. Children
   * bring their points along when they change their class.
   */
  #asked(call: Call) {
    const student = ownChild(call, this.office.directory)
    const span = spanOf(call.fields, this.office)
    const wanted: WantedScores = {
      subjectId: call.fields.number('classCode'),
      ...(span.start || span.end ? span : weekOf(this.office)),
    }
    const classmates = this.office.directory.studentsIn({ classId: student.classId })
    const standings = (during = {}) => standingsOf(this.records, classmates, { ...wanted, ...during })
    const given = this.records
      .scores(wanted)
      .filter(score => score.student && classmates.includes(score.student))
    const scores = given.filter(score => score.student === student)
    return { student, wanted, standings, given, scores }
  }

  /** The subjects that somebody teaches in the child's class. */
  #subjects({ classId }: Student): Subject[] {
    const posts = this.office.directory.staff.flatMap(member => member.posts)
    const taught = new Set(posts.filter(post => post.classId === classId).map(({ subjectId }) => subjectId))
    return this.office.directory.subjects.filter(({ subjectId }) => taught.has(subjectId))
  }

  /** Praise that the class has got lately, as it drifts over the page. */
  #feed(scores: Score[]) {
    const praise = scores.filter(({ type, student }) => student && type.assessmentType === 1)
    return praise.slice(0, 12).map(({ type, student }) => ({
      identityImg: this.records.faceOf(student!),
      assessmentName: type.assessmentName,
      score: type.assessmentScore,
      assessmentImg: type.assessmentImg,
    }))
  }

  #person(student: Student) {
    return {
      identityId: student.studentId,
      identityImg: this.records.faceOf(student),
      identityName: student.userName,
    }
  }

  readonly operations: Operations = {
    'api-personal/score/selObjectList': call =>
      this.#subjects(ownChild(call, this.office.directory)).map(({ subjectId, subjectName }) => ({
        classCode: subjectId,
        className: subjectName,
      })),
    'api-personal/score/selOverview': call => {
      const { student, wanted, standings, scores } = this.#asked(call)
      const all = standings()
      const praised = scores.filter(({ type }) => type.assessmentType === 1).length
      return {
        studentName: student.userName,
        studentImg: this.records.faceOf(student),
        className: this.office.directory.classNameOf(student.classId),
        percentage: scores.length ? Math.round((praised / scores.length) * 100) : 0,
        score: sumsOf(scores).total,
        ranking: all.find(one => one.student === student)!.rank,
        numberPeople: all.length,
        PersonalScoreList: groupsOf(scores),
        objList:
          wanted.subjectId === undefined
            ? this.#subjects(student).map(subject => ({
                classCode: subject.subjectId,
                createdBy: sumsOf(scores.filter(score => score.subject === subject)).total,
                remarks: subject.subjectName,
              }))
            : undefined,
      }
    },
    'api-personal/score/selPersonalScoreList': call => {
      const given = this.#asked(call).scores.filter(({ type }) => type.id === call.fields.number('id'))
      return paged(given, call, 2).records.map(({ type, teacher }) => ({
        assessmentType: type.assessmentType,
        score: type.assessmentScore,
        assessmentName: type.assessmentName,
        userName: teacher.userName,
      }))
    },
    'api-personal/score/SelExpression': call => {
      const { student, scores } = this.#asked(call)
      const { praise, improve } = sumsOf(scores)
      return {
        // Whoever has told today how the child does at home is not asked again.
        type: this.feedback.ofToday(student, 1) ? 1 : 0,
        number: praise,
        numberUp: improve,
        PersonalScoreList: paged(groupsOf(scores), call).records,
      }
    },
    'api-personal/score/sleInformation': call => {
      const { student, standings } = this.#asked(call)
      const all = standings()
      const own = all.find(one => one.student === student)!
      return {
        studentImg: this.records.faceOf(student),
        studentName: student.userName,
        score: own.total,
        ranking: own.rank,
        average: average(all.map(({ total }) => total)),
      }
    },
    'api-personal/score/selPercentage': call => {
      const { scores } = this.#asked(call)
      const { praise, improve } = sumsOf(scores)
      const groups = groupsOf(scores).sort((a, b) => b.num - a.num)
      return {
        score: praise,
        subtract: Math.abs(improve),
        title: `本周共收到${scores.length}次点评`,
        List: groups.map(({ assessmentName, assessmentType }) => ({ assessmentName, assessmentType })),
      }
    },
    'api-personal/score/selScoreboard': call => {
      const { given, standings } = this.#asked(call)
      const best = standings().filter(({ total }) => total > 0)
      const onStage = best.filter(({ total }) => total >= (best[2] ?? best.at(-1)!).total)
      const tied = [...grouped(onStage, ({ rank }) => rank).values()].filter(({ length }) => length > 1)
      return {
        rankingList: best
          .slice(0, 3)
          .map(({ student, total }) => ({ ...this.#person(student), score: total })),
        PersonalScoreList: this.#feed(given),
        SameColumnNum: tied.flat().length,
        SameColumn: tied.map(list => ({
          title: `第${list[0]!.rank}名（${list[0]!.total}分）`,
          list: list.map(({ student }) => this.#person(student)),
        })),
        title: `本周有${best.length}名同学得分`,
      }
    },
    'api-personal/score/selAdvance': call => {
      const { given, standings } = this.#asked(call)
      const before = new Map(standings(weekOf(this.office, -1)).map(({ student, rank }) => [student, rank]))
      // Whoever got nothing this week has not advanced: only the reminders of the last one are over.
      const commented = new Set(given.map(({ student }) => student))
      const advanced = standings()
        .filter(({ student }) => commented.has(student))
        .map(({ student, rank }) => ({ student, advanceNum: before.get(student)! - rank }))
        .filter(({ advanceNum }) => advanceNum > 0)
        .sort((a, b) => b.advanceNum - a.advanceNum)
      const ahead = new Set(advanced.map(({ student }) => student))
      const scores = given.filter(({ student }) => student && ahead.has(student))
      return {
        AdvanceList: advanced
          .slice(0, 3)
          .map(({ student, advanceNum }) => ({ ...this.#person(student), advanceNum })),
        PersonalScoreList: this.#feed(scores),
        title: `比上周名次靠前的同学有${advanced.length}名`,
      }
    },
    'api-personal/score/selEchelon': call => {
      const { student, standings } = this.#asked(call)
      const all = standings()
      const size = Math.ceil(all.length / tiers.length)
      // Children with as many points share a tier, as they share a place: some tiers are then nobody's.
      const byTier = grouped(all, ({ rank }) => tiers[Math.floor((rank - 1) / size)]!)
      const titles = [...byTier.keys()]
      const own = titles.findIndex(title => byTier.get(title)!.some(one => one.student === student))
      return {
        titleList: titles,
        ValueList: titles.map(title => average(byTier.get(title)!.map(({ total }) => total))),
        text: `孩子本周在${titles[own]}，柱子是各梯队的平均分`,
        scoreValue: own,
      }
    },
    'api-personal/score/selDailyPerformance': call => {
      const { student, wanted, standings } = this.#asked(call)
      const days = Array.from({ length: 7 }, (_, at) => {
        const day = dayjs(wanted.start).add(at, 'day').format('YYYY-MM-DD')
        return standings({ start: day, end: day })
      })
      return {
        title: '孩子每天的得分与班级平均分',
        scoreList: days.map(all => all.find(one => one.student === student)!.total),
        averageList: days.map(all => average(all.map(({ total }) => total))),
      }
    },
  }
}
