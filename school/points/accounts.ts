import { ranked } from '../office/grouped'
import type { Office } from '../office/office'
import { type Call, type Operations, paged, refuse } from '../office/operation'
import type { Identity } from '../records/types'
import { forBoth, spoken, told } from './both'
import { seedMovements } from './first-movements'
import { dailySignIn, everyDays, signInsOf, streakBonus } from './sign-in'

const rules = ['/schoolApp/images/wxmp/jf-teacher.jpg']
const mostRanked = 50

/** What people have in points, how it came and went, and the daily sign-in of the staff. */
export class PointsAccounts {
  constructor(private readonly office: Office) {
    seedMovements(office)
  }

  readonly operations: Operations = {
    'api-home/SelUser': ({ identity }) => this.#account(identity),
    'api-Integral/SignIn/Sign': spoken(call => this.#sign(call)),
    'api-Integral/SelIntegralRanking': call => this.#ranking(call),
    ...forBoth({
      SelUser: ({ identity }) => this.#account(identity),
      'SignIn/CheckSignToday': ({ identity }) => (this.#signIns(identity).signed ? 1 : 0),
      'Details/SelIntegralDetails': call => this.#details(call),
    }),
  }

  #signIns(identity: Identity) {
    return signInsOf(this.office.points.entries(identity), this.office.today())
  }

  #account(identity: Identity) {
    const staff = identity.identity === 1
    const { userName, image } = identity
    return {
      data: { userName, avatar: image, number: this.office.points.of(identity) },
      SignIn: this.#signIns(identity).streak,
      sevenDays: 7,
      everyDays,
      reward: streakBonus.points,
      isEnabled: staff ? 1 : 0,
      isRank: staff ? 1 : 0,
      ruleImgList: staff ? rules : [],
    }
  }

  /** The school's own clock and book say which day it is and how many there were. */
  #sign({ identity }: Call) {
    if (identity.identity !== 1) refuse('签到仅限教师')
    if (this.#signIns(identity).signed) return refuse('今天已经签到过了')
    this.office.points.add(identity, everyDays, dailySignIn)
    if (this.#signIns(identity).streak % 7) return told(`签到成功，积分+${everyDays}`)
    this.office.points.add(identity, streakBonus.points, streakBonus.reason)
    return told(`签到成功，积分+${everyDays + streakBonus.points}`)
  }

  /** Colleagues by their names, strangers by what is left of their numbers. */
  #ranking({ identity, fields }: Call) {
    if (identity.identity !== 1) refuse('排名仅限教师查看')
    const own = fields.number('type') !== 2
    const staff = this.office.directory
      .staffIn(own ? { schoolId: identity.schoolId } : {})
      .map(one => ({ one, number: this.office.points.of(one) }))
    return {
      text: own ? '按本校教师当前的积分，从高到低' : '按所有学校教师当前的积分，从高到低',
      data: ranked(staff, 'number')
        .slice(0, mostRanked)
        .map(({ one, number, rank }) => ({
          sort: rank,
          userName: own ? one.userName : '',
          telephone: one.telephone.replace(/^(\d{3})\d+(\d{4})$/, '$1****$2'),
          number,
        })),
    }
  }

  #details(call: Call) {
    const { identity, fields } = call
    const entries = this.office.points.entries(identity)
    const month = entries.filter(({ time }) => time.startsWith(fields.text('time')))
    const total = (wanted: (points: number) => boolean) =>
      Math.abs(month.reduce((sum, { points }) => (wanted(points) ? sum + points : sum), 0))
    const today = entries.filter(
      ({ time, reason }) =>
        time.startsWith(this.office.today()) && [dailySignIn, streakBonus.reason].includes(reason),
    )
    return {
      number: this.office.points.of(identity),
      SignInNumber: today.reduce((sum, { points }) => sum + points, 0),
      IsSignIn: today.length ? 1 : 0,
      TotalDetails: total(points => points > 0),
      DeductionDetails: total(points => points < 0),
      data: paged(month.toReversed(), call).records.map(({ reason, time, points }) => ({
        detailsText: reason,
        createTime: time,
        objectType: points > 0 ? 1 : 2,
        newNumber: Math.abs(points),
      })),
    }
  }
}
