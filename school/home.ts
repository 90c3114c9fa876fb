import type { Operations } from './operation'
import type { School } from './school'

/** The home screen: menu, face photos, pictures from the school gate, files shared with a class. */
export class Home {
  constructor(readonly school: School) {}

  readonly operations: Operations = {}
}
