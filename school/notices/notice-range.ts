import type { Addressee, NoticeFamily } from './notices'
import { refuse, type Call } from '../office/operation'
import type { Directory } from '../records/directory'
import type { Identity, Place, PostKind } from '../records/types'

/** Kinds of staff as school notices number them, everybody first. */
export const staffKinds: (PostKind | undefined)[] = [
  undefined,
  'gradeLeader',
  'classTeacher',
  'subjectTeacher',
]

export function staffOf(directory: Directory, place: Place, kind?: PostKind): Addressee[] {
  const staff = kind ? directory.holders(kind, place) : directory.staffIn(place)
  return staff.map(({ id, userName }) => ({ id, userName, identity: 1 }))
}

export function childrenOf(directory: Directory, place: Place): Addressee[] {
  return directory
    .studentsIn(place)
    .map(({ studentId, userName }) => ({ id: studentId, userName, identity: 2 }))
}

/** Whom a publisher has chosen. Refuses whoever lies beyond what the publisher may address. */
export function chosenAddressees(
  directory: Directory,
  family: NoticeFamily,
  { fields, identity }: Pick<Call, 'fields' | 'identity'>,
): Addressee[] {
  const audience = fields.number('obj') ?? 1
  const inPlace = (place: Place) => {
    if (family === 'school') return staffOf(directory, place, staffKinds[audience - 1])
    return [
      ...(audience === 3 ? [] : staffOf(directory, place)),
      ...(audience === 2 ? [] : childrenOf(directory, place)),
    ]
  }
  const persons = fields.list('person_ids').map(Number)
  if (!persons.length) {
    const chosen = chosenPlaces(directory, identity, fields.list('grade_ids'), fields.list('class_ids'))
    return distinct(chosen.flatMap(inPlace))
  }
  const within = new Map(inPlace(scopeOf(directory, identity)).map(person => [person.id, person]))
  return persons.map(id => within.get(id) ?? refuse('所选人员不在您的发布范围内'))
}

/** The named grades and classes, or without any name all that the identity may address. */
export function chosenPlaces(
  directory: Directory,
  identity: Identity,
  gradeNums: string[],
  classIds: string[],
): Place[] {
  const { schoolId } = identity
  const scope = scopeOf(directory, identity)
  const named: Place[] = [
    ...gradeNums.map(gradeNum => ({ schoolId, gradeNum: Number(gradeNum) })),
    ...classIds.map(classId => ({ schoolId, classId: Number(classId) })),
  ]
  if (!named.length) return [scope]
  const allowed = new Set(directory.classesIn(scope))
  const beyond = named.some(place => directory.classesIn(place).some(one => !allowed.has(one)))
  return beyond ? refuse('所选范围超出了您的发布权限') : named
}

/** The part of the school that an identity may address. */
function scopeOf(directory: Directory, identity: Identity): Place {
  const { schoolId, gradeNum, classId } = identity
  const level = directory.mayAddress(identity) ?? refuse('您没有发布权限')
  return [{ schoolId }, { schoolId, gradeNum }, { schoolId, classId }][level]
}

/** Who teaches in two of the classes gets the notice once. */
function distinct(addressees: Addressee[]): Addressee[] {
  return [...new Map(addressees.map(one => [one.id, one])).values()]
}
