import type { Operations } from './operation'
import type { School } from './school'

/** Leave of students, and the forms that the school defines for it. */
export class Leave {
  constructor(readonly school: School) {}

  readonly operations: Operations = {}
}
