/*
 * Keeps drafts and templates in one in-memory list and offers the same set of operations on it for
 * every notice family. The constructor seeds the list with templates; saving, deleting and
 * publishing then replace the array instead of changing its entries. Who may see or change a text
 * is decided by the small functions at the end, on the owner and the public mark. Files are held
 * as ids and looked up when a page opens a text.
 */
import { isDeepStrictEqual } from 'node:util'
import type { Office } from '../office/office'
import { paged, refuse, type Call, type Operations } from '../office/operation'
import type { Identity } from '../records/types'
import { templateTexts } from './first-texts'
import { noticeFamilies, type NoticeFamily } from './notice'

/**
 * Drafts and templates share this shape. `public` is true only for seeded templates, as #store
 * starts every new text with false.
 */
interface StoredText {
  id: number
  family: NoticeFamily
  kind: 'draft' | 'template'
  owner: Identity
  /** Everybody may write from it; only its owner changes it. */
  public: boolean
  title: string
  content: string
  /**
   * Ids, not items, so a file renamed later shows its new name here.
   */
  attachments: number[]
  time: string
}

/** What is written but not sent: drafts, which publishing uses up, and templates. */
export class NoticeTexts {
  /** Newest first. */
  #texts: StoredText[] = []

  constructor(private readonly office: Office) {
    // The callback reads #texts anew at each call and so follows the replaced arrays. An upload
    // stays stored as long as some text names it.
    office.attachments.keepWhile(id => this.#texts.some(({ attachments }) => attachments.includes(id)))
    for (const { family, own, ...text } of templateTexts) {
      // A seed marked `own` belongs privately to the class teacher; the others belong to the head
      // and are open to the school.
      const owner = own ? office.people.classTeacher : office.people.head
      this.#texts.push({
        ...text,
        id: office.nextId(),
        family,
        kind: 'template',
        owner: owner.identities()[0],
        public: !own,
        attachments: [],
        time: office.time().slice(0, 16),
      })
    }
  }

  /** The files that go along with what a page sends: one's own, and those of the texts that one may write from. */
  filesOf(call: Call): number[] {
    const { fields, identity } = call
    const isOpen = (id: number) =>
      this.#texts.some(text => text.attachments.includes(id) && mayRead(text, identity))
    // Refuses the whole request if one file is neither the account's upload nor part of a readable
    // text. File 7 of a public template passes for a colleague at the same school; file 8 of
    // somebody's draft does not.
    return this.office.attachments.handedIn(call, fields.list('attachments'), isOpen).map(({ id }) => id)
  }

  #store(kind: StoredText['kind'], family: NoticeFamily, call: Call): void {
    const { fields, identity } = call
    const id = fields.number('id')
    // filesOf may refuse, and does so before the list is touched.
    const written = {
      title: fields.text('title'),
      content: fields.text('content'),
      attachments: this.filesOf(call),
    }
    // The order of attachments counts: [7, 8] and [8, 7] are different texts.
    const isSame = ({ title, content, attachments }: StoredText) =>
      isDeepStrictEqual({ title, content, attachments }, written)
    // What is stored once more, since its answer was lost, is one text all the same.
    const earlier = this.#texts.find(
      text =>
        (id === undefined ? text.family === family && isSame(text) : text.id === id) &&
        text.kind === kind &&
        isOwn(text, identity),
    )
    // An id is reused only for one's own text of the same kind. Saving a template with the id of
    // draft 31 makes a new template with a new id, and the draft stays.
    const text: StoredText = {
      ...written,
      id: earlier?.id ?? this.office.nextId(),
      family,
      kind,
      owner: identity,
      public: earlier?.public ?? false,
      time: this.office.time().slice(0, 16),
    }
    // Putting the text in front keeps the list newest first, also when an old one was edited.
    this.#texts = [text, ...this.#texts.filter(one => one !== earlier)]
  }

  /** A draft is published once, from whichever phone it is. */
  useUp(id: number | undefined, identity: Identity): void {
    // Without an id the notice was not written from a draft, and there is nothing to use up.
    if (id === undefined) return
    const draft = this.#texts.find(text => text.id === id && text.kind === 'draft' && isOwn(text, identity))
    if (!draft) refuse('这份草稿已经发布或删除')
    // From here on the draft no longer protects its files from deletion; what was published must
    // do so itself.
    this.#texts = this.#texts.filter(text => text !== draft)
  }

  #list(call: Call, family: NoticeFamily, wanted: (text: StoredText) => boolean) {
    // Filtering comes before paging, so pages are cut from matching texts only.
    const page = paged(
      this.#texts.filter(text => text.family === family && wanted(text)),
      call,
      20,
    )
    const toRow = ({ id, title, content, time, owner }: StoredText) => {
      return { id, title, content, time, releaseName: owner.userName }
    }
    return { ...page, records: page.records.map(toRow) }
  }

  #operationsOf(family: NoticeFamily): Operations {
    const root = `api-notice/${family}`
    return {
      [`${root}/draftList`]: call =>
        this.#list(call, family, text => text.kind === 'draft' && isOwn(text, call.identity)),
      [`${root}/modelList`]: call => {
        const { fields, identity } = call
        // Flag 2 asks for the school's public templates; other values, or none, give one's own. A
        // public template's owner finds it under both.
        const isOffered = (text: StoredText) =>
          fields.number('flag') === 2 ? isOpenTo(text, identity) : isOwn(text, identity)
        return this.#list(call, family, text => text.kind === 'template' && isOffered(text))
      },
      [`${root}/edit`]: ({ fields, identity }) => {
        const text = this.#texts.find(({ id }) => id === fields.number('id'))
        // A text that is missing and one that is not open to the reader get the same answer.
        if (!text || !mayRead(text, identity)) refuse('内容不存在或已被删除')
        const { id, title, content, attachments } = text
        return { id, title, content, attachments: this.office.attachments.items(attachments) }
      },
      [`${root}/saveDraft`]: call => this.#store('draft', family, call),
      [`${root}/saveModel`]: call => this.#store('template', family, call),
      // Serves drafts as well as templates, since the kind is not checked.
      [`${root}/delModel`]: ({ fields, identity }) => {
        const text = this.#texts.find(({ id }) => id === fields.number('id'))
        if (!text || !isOwn(text, identity)) refuse('只能删除自己的草稿和模板')
        this.#texts = this.#texts.filter(one => one !== text)
      },
    }
  }

  /**
   * The family is part of each key, so merging overwrites nothing.
   */
  readonly operations: Operations = Object.assign(
    {},
    ...(Object.keys(noticeFamilies) as NoticeFamily[]).map(family => this.#operationsOf(family)),
  )
}

/**
 * Both ids must match: the same user under an identity with another id does not own the text.
 */
function isOwn({ owner }: StoredText, { userId, id }: Identity): boolean {
  return owner.userId === userId && owner.id === id
}

function mayRead(text: StoredText, identity: Identity): boolean {
  return isOwn(text, identity) || isOpenTo(text, identity)
}

/**
 * The school is the owner's, so a public text stays within it.
 */
function isOpenTo(text: StoredText, { schoolId }: Identity): boolean {
  return text.public && text.owner.schoolId === schoolId
}
