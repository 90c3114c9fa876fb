/*
 * Keeps a points balance for each person in memory, keyed by personCode: the constructor fills it
 * from the school's directory, and the operation reads it for whoever calls.
 */
import type { Operations } from '../office/operation'
import type { Identity } from '../records/types'
import type { School } from '../school'

/** What people have gathered by taking part, one balance a person. */
export class Points {
  readonly #balances = new Map<string, number>()

  constructor(school: School) {
    const { students, staff } = school.directory
    for (const [index, { personCode }] of [...students, ...staff].entries()) {
      // Starting balances go up by 15 and repeat after nine people: index 0 gets 60, index 8 gets
      // 180, index 9 gets 60 again.
      this.#balances.set(personCode, 60 + (index % 9) * 15)
    }
  }

  of({ personCode }: Identity): number {
    return this.#balances.get(personCode) ?? 0
  }

  add(identity: Identity, points: number): void {
    this.#balances.set(identity.personCode, this.of(identity) + points)
  }

  readonly operations: Operations = {
    'api-home/SelUser': ({ identity }) => ({
      data: { userName: identity.userName, avatar: identity.image, number: this.of(identity) },
      SignIn: 0,
      sevenDays: 7,
      everyDays: 1,
      reward: 5,
      isRank: 0,
      isEnabled: 0,
      ruleImgList: [],
    }),
  }
}
