import type { Operations } from './operation'
import type { School } from './school'

/** School notices, campus bulletins and class notices. */
export class Notices {
  constructor(readonly school: School) {}

  readonly operations: Operations = {}
}
