import { Directory } from '../records/directory'
import { seedPeople } from '../records/first-people'
import { Points } from '../records/points'
import { Attachments } from './attachments'
import { Audience } from './audience'
import { Cards } from './cards'
import { Ground } from './ground'
import { Lookups } from './lookups'
import { Messages } from './messages'
import { Payments } from './payments'
import { Push } from './push'
import { Sessions } from './sessions'
import { TaskRecipients } from './task-recipients'
import { Todos } from './todos'

/**
 * What every room is handed: the clock, the numbers and the semesters (see `Ground`), who is who, and
 * the services that all features share. `refuse`, `refuseReader` and `paged` stand in `operation.ts`.
 */
export class Office extends Ground {
  readonly directory = new Directory(this)
  readonly #first = seedPeople(this.directory)
  /** Accounts to sign in as: those whom visitors and tests know. */
  readonly people = this.#first.people
  readonly classes = this.#first.classes

  readonly sessions = new Sessions()
  readonly push = new Push(this.sessions)
  readonly todos = new Todos(this)
  readonly messages = new Messages(this, this.push, this.todos)
  readonly attachments = new Attachments(this)
  readonly audience = new Audience(this.directory)
  readonly taskRecipients = new TaskRecipients(this.directory)
  readonly lookups = new Lookups(this, this.directory, this.audience)
  readonly cards = new Cards()
  readonly points = new Points(this)
  readonly payments = new Payments(this)
}
