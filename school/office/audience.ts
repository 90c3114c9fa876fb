import type { Directory } from '../records/directory'
import type { Identity, Place, PostKind, Student } from '../records/types'
import { refuse, type Call } from './operation'

/** Whom something is for: one of the staff, or a child, for whom any of its parents answers. */
export interface Addressee {
  /** As the identities have it: the staff member's or the child's. */
  id: number
  userName: string
  /** 1 staff, 2 child. */
  identity: 1 | 2
  /** Of a child: the class in which it was addressed. */
  classId?: number
}

export function toAddressee({ studentId, userName, classId }: Student): Addressee {
  return { id: studentId, userName, identity: 2, classId }
}

export function isFor(addressee: Addressee, { id, identity }: Identity): boolean {
  return addressee.id === id && addressee.identity === identity
}

export function isAmong(people: Identity[], identity: Identity): boolean {
  return people.some(({ token }) => token === identity.token)
}

/** Entries of the home menu that the app's pages ask their rights for. */
export const menuIds = { classNotice: 2008, bulletin: 2027, circle: 2068 }

/** Whom an identity may publish to, and whom it has chosen. */
export class Audience {
  constructor(private readonly directory: Directory) {}

  /** How wide an identity may publish under an entry of the menu, and whether it may at all. */
  rights(identity: Identity, menuId: number | undefined): { level: number; add: boolean } {
    // Parents post among the members of their class.
    if (identity.identity === 2) return { level: 3, add: menuId === menuIds.circle }
    const level = this.directory.mayAddress(identity)
    return { level: level ?? 3, add: level !== undefined }
  }

  staff(place: Place, kind?: PostKind): Addressee[] {
    const staff = kind ? this.directory.holders(kind, place) : this.directory.staffIn(place)
    return staff.map(({ id, userName }) => ({ id, userName, identity: 1 }))
  }

  children(place: Place): Addressee[] {
    return this.directory.studentsIn(place).map(toAddressee)
  }

  /** Children leave the school, and owe nothing there any more. */
  isHere({ id, identity }: Addressee): boolean {
    return identity === 1 || this.directory.student(id) !== undefined
  }

  /** The identities that read what an addressee gets: a child's are its parents. */
  readers({ id, identity }: Addressee): Identity[] {
    if (identity === 2) return this.directory.parentsOf({ studentId: id })
    const member = this.directory.staffMember(id)
    return member ? [this.directory.teacher(member)] : []
  }

  /**
   * Those in the persons, classes or grades that a publishing page has sent, nobody twice; `inPlace` says
   * who counts there. Refuses whoever lies beyond what the publisher may address.
   */
  chosen(
    { fields, identity }: Pick<Call, 'fields' | 'identity'>,
    inPlace: (place: Place) => Addressee[],
  ): Addressee[] {
    const persons = fields.list('person_ids').map(Number)
    if (!persons.length) {
      const places = this.places(identity, fields.list('grade_ids'), fields.list('class_ids'))
      return [...new Map(places.flatMap(inPlace).map(person => [person.id, person])).values()]
    }
    const within = new Map(inPlace(this.#scope(identity)).map(person => [person.id, person]))
    return persons.map(id => within.get(id) ?? refuse('所选人员不在您的发布范围内'))
  }

  /** The named grades and classes, or without any name all that the identity may address. */
  places(identity: Identity, gradeNums: string[], classIds: string[]): Place[] {
    const { schoolId } = identity
    const scope = this.#scope(identity)
    const named: Place[] = [
      ...gradeNums.map(gradeNum => ({ schoolId, gradeNum: Number(gradeNum) })),
      ...classIds.map(classId => ({ schoolId, classId: Number(classId) })),
    ]
    if (!named.length) return [scope]
    const allowed = new Set(this.directory.classesIn(scope))
    const beyond = named.some(place => this.directory.classesIn(place).some(one => !allowed.has(one)))
    return beyond ? refuse('所选范围超出了您的发布权限') : named
  }

  /** The part of the school that an identity may address. */
  #scope(identity: Identity): Place {
    const { schoolId, gradeNum, classId } = identity
    const level = this.directory.mayAddress(identity) ?? refuse('您没有发布权限')
    return [{ schoolId }, { schoolId, gradeNum }, { schoolId, classId }][level]
  }
}
