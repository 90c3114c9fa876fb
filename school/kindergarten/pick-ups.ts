import dayjs from 'dayjs'
import type { Office } from '../office/office'
import { refuse, type Call, type Operations } from '../office/operation'
import { dice, type GateRecords, type Passage } from '../records/gate'
import type { Face, Faces } from '../records/faces'
import type { Account, Guardian, Identity, Student } from '../records/types'

/** Somebody who brings and fetches a child. */
export interface PickUpPerson extends Face {
  id: number
  relationship: string
  telephone: string
  /** Since when the cameras know this face; nobody remembers it of the first ones. */
  since?: string
  /** When somebody took this person off the list. */
  until?: string
  /** Of those who have the app themselves. */
  account?: Account
}

const phoneNumber = /^\d{7,11}$/
const pictureAddress = /(\/schoolApp\/files\/([^/]+)\/[^/?#]+)$/

/**
 * Who may take which child home. The account that was bound to the child first is the main one: it alone
 * lets others in.
 */
export class PickUps {
  readonly #guardians = new Map<Guardian, PickUpPerson>()
  readonly #added = new Map<Student, PickUpPerson[]>()
  /** By child and time. */
  readonly #came = new Map<string, PickUpPerson | undefined>()

  constructor(
    private readonly office: Office,
    private readonly gate: GateRecords,
    private readonly faces: Faces,
  ) {
    const [{ id }] = office.people.kindergartenParent.identities()
    const child = office.directory.student(id)!
    this.#add(child, { relationship: '妈妈', telephone: '13700000001', image: portraitOf('妈妈') })
    this.#add(child, { relationship: '外婆', telephone: '05710000002', image: '' })
    office.attachments.keepWhile(attachment =>
      [...this.#added.values()].flat().some(({ image }) => image.includes(`/files/${attachment}-`)),
    )
  }

  /** The main account first. */
  of(student: Student): PickUpPerson[] {
    return this.#ever(student).filter(({ until }) => !until)
  }

  /** Those who have been taken off the list, too. */
  #ever(student: Student): PickUpPerson[] {
    const guardians = this.office.directory.guardians.filter(guardian => guardian.student === student)
    return [...guardians.map(guardian => this.#guardian(guardian)), ...(this.#added.get(student) ?? [])]
  }

  /** Who was with the child at the gate: somebody whose face the camera knew by then. */
  with(student: Student, { time }: Passage): PickUpPerson | undefined {
    const key = `${student.personCode} ${time}`
    if (!this.#came.has(key)) {
      const known = this.#ever(student).filter(
        ({ image, since = '', until = '9' }) => image && since <= time && time < until,
      )
      this.#came.set(key, known[dice(`${key} with`)(known.length)])
    }
    return this.#came.get(key)
  }

  /** Somebody comes for the child now, or brings it. */
  come(student: Student, person: PickUpPerson): void {
    const time = this.office.time()
    const isThere = this.gate.passages(student, this.office.today()).at(-1)?.way === 'in'
    const way = isThere || time.slice(11) > '12' ? 'out' : 'in'
    this.#came.set(`${student.personCode} ${time}`, person)
    this.gate.note(student, { way, time, temperature: '36.5℃', faceSeen: true })
  }

  #guardian(guardian: Guardian): PickUpPerson {
    const known = this.#guardians.get(guardian)
    if (known) return known
    const { account, student } = guardian
    const person: PickUpPerson = {
      ...this.#newFace(portraitOf(guardian.relation)),
      account,
      telephone: account.telephone,
      get relationship() {
        return guardian.relation
      },
      set relationship(relation) {
        guardian.relation = relation
      },
    }
    this.#guardians.set(guardian, person)
    this.#show(student, person)
    return person
  }

  #newFace(image: string) {
    const id = this.office.nextId()
    return { id, personCode: `P${id}`, image }
  }

  #add(
    student: Student,
    about: Pick<PickUpPerson, 'relationship' | 'telephone' | 'image' | 'since'>,
  ): PickUpPerson {
    const person = { ...about, ...this.#newFace(about.image) }
    this.#added.set(student, [...(this.#added.get(student) ?? []), person])
    this.#show(student, person)
    return person
  }

  /** To the cameras; its photo is changed by itself and by the main account. */
  #show(student: Student, person: PickUpPerson): void {
    let { image } = person
    // A first photo is of no use for what has passed.
    Object.defineProperty(person, 'image', {
      enumerable: true,
      get: () => image,
      set: (photo: string) => {
        if (!image) person.since = this.office.time()
        image = photo
      },
    })
    this.faces.add(person, identity => {
      const isOwn = (one?: PickUpPerson) =>
        one?.account?.identities().some(({ token }) => token === identity.token)
      return identity.id === student.studentId && Boolean(isOwn(person) || isOwn(this.of(student)[0]))
    })
  }

  #child({ id, identity }: Identity): Student {
    const child = identity === 2 ? this.office.directory.student(id) : undefined
    return child ?? refuse('请先切换到家长身份')
  }

  #self({ account, identity }: Call): PickUpPerson {
    const child = this.#child(identity)
    const own = this.office.directory.guardians.find(one => one.account === account && one.student === child)
    return this.#guardian(own!)
  }

  /** Refuses everybody but the main account; its own record can't be asked for. */
  #other(call: Call): PickUpPerson {
    const [main, ...others] = this.#asMain(call)
    const id = call.fields.number('id')
    if (id === main.id) refuse('不能修改主账号')
    return others.find(person => person.id === id) ?? refuse('没有找到该接送人')
  }

  #asMain(call: Call): PickUpPerson[] {
    const people = this.of(this.#child(call.identity))
    return people[0] === this.#self(call) ? people : refuse('仅限主账号管理接送人')
  }

  /** Only a picture that was sent to the school before, whatever address the phone names. */
  #picture({ fields }: Call): string {
    const [, path = '', key = ''] = pictureAddress.exec(fields.text('image')) ?? []
    const isPicture = this.office.attachments.fileAt(key)?.type.startsWith('image/')
    return isPicture ? path : refuse('照片不存在，请重新上传')
  }

  #relationship({ fields }: Call): string {
    return fields.text('relationship').trim() || refuse('请选择关系')
  }

  readonly operations: Operations = {
    'api-baby/getRelationshipList': ({ identity }) =>
      this.of(this.#child(identity)).map(({ personCode, image, relationship, telephone }) => ({
        personCode,
        image,
        relationship,
        telephone,
      })),
    'api-baby/selUserRelationshipList': call => {
      const child = this.#child(call.identity)
      const self = this.#self(call)
      const people = this.of(child)
      const toItem = (person: PickUpPerson) => {
        const { id, relationship, telephone, image } = person
        return { id, type: person === people[0] ? 1 : 0, relationship, telephone, image }
      }
      return {
        hostUser: {
          ...toItem(self),
          studentName: child.userName,
          className: this.office.directory.classNameOf(child.classId),
          gender: genderOf(child),
        },
        assistantList: people.filter(person => person !== self).map(toItem),
      }
    },
    'api-baby/editHostUserImage': call => {
      const self = this.#self(call)
      const relationship = this.#relationship(call)
      if (call.fields.text('image')) self.image = this.#picture(call)
      self.relationship = relationship
      return '修改成功'
    },
    'api-baby/addBabyRelationship': call => {
      if (call.fields.has('id')) {
        const person = this.#other(call)
        person.image = this.#picture(call)
        return '修改成功'
      }
      this.#asMain(call)
      const telephone = call.fields.text('telephone')
      if (!phoneNumber.test(telephone)) refuse('请输入正确的手机号码')
      const child = this.#child(call.identity)
      const relationship = this.#relationship(call)
      const image = this.#picture(call)
      // Sent again, because no answer came, or with a better photo.
      const known = this.of(child).find(
        one => one.telephone === telephone && one.relationship === relationship,
      )
      if (known && !known.account) {
        known.image = image
        return '新增成功'
      }
      const about = { relationship, telephone, image }
      const person = this.#add(child, { ...about, since: this.office.time() })
      // Whoever is entered in the morning often stands at the gate in the afternoon; here nobody waits so long.
      const soon = dayjs(this.office.now()).add(1, 'minute').format('YYYY-MM-DD HH:mm:ss')
      this.office.at(soon, () => this.of(child).includes(person) && this.come(child, person))
      return '新增成功'
    },
    'api-baby/delBabyRelationship': call => {
      const person = this.#other(call)
      person.until = this.office.time()
      this.faces.remove(person)
      return '删除成功'
    },
  }
}

/** As the kindergarten's pages read it. */
export const genderOf = ({ sex }: Student) => (sex === 1 ? 0 : 1)

export const isWoman = (relationship: string) => /妈|奶|婆/.test(relationship)

function portraitOf(relationship: string): string {
  return `/schoolApp/images/people/${isWoman(relationship) ? 'woman' : 'man'}.svg`
}
