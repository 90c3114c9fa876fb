/*
 * Keeps the school it is given; its table of operations is empty.
 */
import type { Operations } from './operation'
import type { School } from './school'

/** Leave of staff. */
export class StaffLeave {
  constructor(readonly school: School) {}

  readonly operations: Operations = {}
}
