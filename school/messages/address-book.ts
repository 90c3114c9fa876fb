/*
 * Works out whom an identity can contact, and builds the address books that parents and staff see.
 * Parents get the teachers and families of a child's class; staff get their colleagues and the
 * families of the classes they see. `reaches` applies the same circle when a new talk is to begin.
 * All people come from the office's directory on each call, so nothing is cached here.
 */
import type { Office } from '../office/office'
import type { Operations } from '../office/operation'
import type { Identity, Place } from '../records/types'
import { personOf, type Person } from './person'

/** A child whom nobody has bound yet can be found, but not written to. */
type Listed = Person | Pick<Person, 'userName'>

/** Whom somebody can call and write to. */
export class AddressBook {
  constructor(private readonly office: Office) {}

  /** Whether one may begin a talk with the other. */
  reaches(me: Identity, other: Identity): boolean {
    // The telephone is compared first, so two identities of one person cannot begin a talk with
    // each other.
    return me.telephone !== other.telephone && this.#contacts(me).some(({ token }) => token === other.token)
  }

  #contacts(me: Identity): Identity[] {
    const { directory } = this.office
    // Identity 2 is a parent, who reaches the class of this one child. Siblings' classes belong to
    // the other identities of the account.
    if (me.identity === 2) return [...this.#teachers(me), ...directory.parentsOf({ classId: me.classId })]
    const families = directory.classesSeenBy(me).flatMap(({ classId }) => directory.parentsOf({ classId }))
    return [...directory.staffIn({ schoolId: me.schoolId }), ...families]
  }

  #teachers({ schoolId, classId }: Identity): Identity[] {
    return this.office.directory.staffIn({ schoolId, classId })
  }

  /**
   * A child without bound parents gives one entry with a name alone, and a child with two parents
   * gives two. A child whose one parent is `me` gives none, since `others` drops that parent.
   */
  #families(place: Place, me: Identity): Listed[] {
    const { directory } = this.office
    return directory.studentsIn(place).flatMap(({ studentId, userName }): Listed[] => {
      const parents = directory.parentsOf({ studentId })
      return parents.length ? others(parents, me) : [{ userName }]
    })
  }

  readonly operations: Operations = {
    'api-msg/getStuAddrBook': ({ account, identity }) => {
      if (identity.identity === 1) return []
      // Covers all children of the account, not just the one whose identity is in use.
      const children = account.identities().filter(one => one.identity === 2)
      return children.map(child => ({
        ...ownSide(child),
        gradeName: child.gradeName,
        className: child.className,
        teacherList: others(this.#teachers(child), child),
        studentList: this.#families({ classId: child.classId }, child),
      }))
    },
    'api-msg/getTchAddrBook': ({ identity }) => {
      if (identity.identity === 2) return { tchInfo: [], stuInfo: [], allStuInfo: [] }
      const { directory } = this.office
      const { schoolId } = identity
      const own = ownSide(identity)
      // Families of the whole school are listed for this scope alone; others get an empty list.
      const isHead = directory.mayAddress(identity) === 0
      return {
        tchInfo: [{ ...own, teacherList: others(directory.staffIn({ schoolId }), identity) }],
        stuInfo: directory.classesSeenBy(identity).map(({ classId, gradeName, className }) => ({
          ...own,
          gradeName,
          className,
          studentList: this.#families({ classId }, identity),
        })),
        allStuInfo: isHead ? this.#families({ schoolId }, identity) : [],
      }
    },
  }
}

/** Nobody stands in their own book. */
function others(people: Identity[], me: Identity): Person[] {
  return people.filter(({ telephone }) => telephone !== me.telephone).map(personOf)
}

function ownSide({ id, userName, cid }: Identity) {
  return { userId: id, userName, cid }
}
