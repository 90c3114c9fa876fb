import { isFor, menuIds, type Addressee } from '../office/audience'
import type { Office } from '../office/office'
import { paged, refuse, refuseReader, type Call, type Operations } from '../office/operation'
import {
  newPost,
  type CirclePost,
  type CircleRecords,
  type NewPost,
  type SharedWork,
} from '../records/circle'
import type { Identity, Place } from '../records/types'
import { firstPosts } from './first-posts'
import { CircleNews, newsTypes } from './news'

/** How the service tells whether the reader likes a post. */
const liked = 2

const detailPage = (id: number) => `/pages_message/circle/circle_detail?id=${id}`

/** The class circle: short posts of staff and families, for those whom their authors choose. */
export class Circle {
  readonly news = new CircleNews()

  constructor(
    private readonly office: Office,
    private readonly records: CircleRecords,
  ) {
    office.attachments.keepWhile(id => records.posts.some(({ files }) => files.some(file => file.id === id)))
    records.tellNamed = (post, named) => this.#remind(post, named)
    for (const post of firstPosts(office)) this.publish(post)
    for (const { author } of records.posts) this.news.markRead(author)
  }

  publish(given: NewPost): CirclePost {
    const post = newPost({ id: this.office.nextId(), time: this.office.time(), ...given })
    this.records.posts.unshift(post)
    for (const from of post.likes) this.#tellOfLike(post, from, post.time)
    this.#remind(post, post.reminded)
    return post
  }

  #remind(post: CirclePost, named: Addressee[]): void {
    const { id, author, text, time } = post
    const readers = named.flatMap(one => this.office.audience.readers(one))
    for (const to of readers) this.news.tell(to, { from: author, type: newsTypes.reminded, post, time })
    this.office.messages.send({
      to: readers.filter(({ token }) => token !== author.token),
      title: '班级圈',
      body: `${author.currentName}提醒您查看：${text || '图片/视频圈子'}`,
      openPage: detailPage(id),
      menuKey: 'Circle',
    })
  }

  #seenBy(identity: Identity): CirclePost[] {
    return this.records.posts.filter(post => this.records.maySee(post, identity))
  }

  #find(call: Call): CirclePost {
    const id = call.fields.number('id')
    const post = this.records.posts.find(one => one.id === id) ?? refuse('圈子不存在或已被删除')
    const sees = (identity: Identity) => this.records.maySee(post, identity)
    return sees(call.identity) ? post : refuseReader(call, sees, '您不在这条圈子的可见范围内')
  }

  #add(call: Call): void {
    const { fields, identity } = call
    const text = fields.text('releaseText')
    const own = this.office.attachments.handedIn(call, fields.list('attachmentList'))
    const shared = fields.json<SharedWork[]>('ShareList')
    if (!text.trim() && !own.length) refuse('请添加内容')
    const onlyOwn = fields.number('openType') === 2
    // A phone that has heard no answer sends the same once more, with the same files.
    const isAgain = (post: CirclePost) =>
      post.text === text &&
      !post.audience.length === onlyOwn &&
      post.files.some(({ id }) => own.some(file => file.id === id))
    if (this.records.posts.some(isAgain)) return
    const audience = onlyOwn ? [] : this.#audienceOf(call)
    if (!onlyOwn && !audience.length) refuse('所选范围内没有接收人')
    this.publish({
      author: identity,
      text,
      files: own,
      audience,
      reminded: fields.list('remindUserList').map(id => {
        return audience.find(one => one.id === Number(id)) ?? refuse('只能提醒可见范围内的人')
      }),
      shared: Array.isArray(shared) ? shared : [],
      shareType: fields.number('ShareType'),
      shareKeyId: fields.number('shareKeyId'),
    })
  }

  #audienceOf(call: Call): Addressee[] {
    const { fields, identity } = call
    const { level } = this.office.audience.rights(identity, menuIds.circle)
    if (level === 3) return this.#classmates(call)
    if (fields.has('schoolIdList')) refuse('所选范围超出了您的发布权限')
    const kind = fields.number('obj') ?? 1
    return this.office.audience.chosen(call, place => [
      ...(kind === 3 ? [] : this.office.audience.staff(place)),
      ...(kind === 2 ? [] : this.office.audience.children(place)),
    ])
  }

  /** Families post among themselves, and the class's teachers always read along. */
  #classmates({ fields, identity }: Call): Addressee[] {
    const { classId } = identity
    if (classId === undefined) refuse('您没有发布权限')
    const place: Place = { classId }
    if (fields.list('class_ids').some(id => Number(id) !== classId)) refuse('所选范围超出了您的发布权限')
    const children = this.office.audience.children(place)
    const persons = fields.list('person_ids').map(Number)
    const chosen = persons.map(id => children.find(child => child.id === id) ?? refuse('只能选择本班同学'))
    return [...this.office.audience.staff(place), ...(persons.length ? chosen : children)]
  }

  like(post: CirclePost, by: Identity): void {
    this.unlike(post, by)
    post.likes.push(by)
    this.#tellOfLike(post, by, this.office.time())
  }

  #tellOfLike(post: CirclePost, from: Identity, time: string): void {
    this.news.tell(post.author, { from, type: newsTypes.liked, post, time })
  }

  unlike(post: CirclePost, by: Identity): void {
    post.likes = post.likes.filter(({ token }) => token !== by.token)
    this.news.takeBack(post, by)
  }

  #delete(call: Call): string {
    const post = this.#find(call)
    // A child's parents post as one.
    if (!isFor(post.author, call.identity)) refuse('只能删除自己发布的圈子')
    this.records.posts = this.records.posts.filter(one => one !== post)
    this.news.forget(post)
    this.office.messages.settle(detailPage(post.id))
    return '删除成功'
  }

  #toRecord(post: CirclePost, reader: Identity) {
    const { id, author, time, text, files, audience, reminded, shared, shareType, likes, reads } = post
    const subjectId = this.office.directory
      .staffMember(author.identity === 1 ? author.id : undefined)
      ?.posts.find(({ kind }) => kind === 'subjectTeacher')?.subjectId
    return {
      id,
      userId: author.id,
      userName: author.currentName,
      subjectName: this.office.directory.subject(subjectId)?.subjectName,
      releaseTime: time,
      releaseText: text || undefined,
      openType: audience.length ? 1 : 2,
      attachmentList: files,
      remindUserList: reminded.map(({ userName }) => ({ coverName: userName })),
      shareType,
      objectList: shared,
      readCunt: reads,
      interactionNum: likes.some(({ token }) => token === reader.token) ? liked : 1,
      interactionList: likes.map(({ currentName }) => ({ interactionName: currentName })),
    }
  }

  #page(posts: CirclePost[], call: Call) {
    const page = paged(posts, call)
    return { ...page, records: page.records.map(post => this.#toRecord(post, call.identity)) }
  }

  readonly operations: Operations = {
    'api-Circle/selCircleList': call => this.#page(this.#seenBy(call.identity), call),
    'api-Circle/selUserCircle': call => {
      const author = call.fields.number('userId') ?? call.identity.id
      return this.#page(
        this.#seenBy(call.identity).filter(post => post.author.id === author),
        call,
      )
    },
    'api-Circle/selCircleById': call => {
      const post = this.#find(call)
      this.office.messages.markRead(call.identity, { openPage: detailPage(post.id) })
      return this.#toRecord(post, call.identity)
    },
    'api-Circle/AddCircle': call => this.#add(call),
    'api-Circle/DelCircle': call => this.#delete(call),
    'api-Circle/Interation/AddInteration': call => {
      const post = this.#find(call)
      const takesBack = call.fields.number('state') === liked
      if (takesBack) this.unlike(post, call.identity)
      else this.like(post, call.identity)
      return takesBack ? '已取消点赞' : '点赞成功'
    },
    'api-Circle/ReadCunt': call => void this.#find(call).reads++,
    'api-Circle/News/selRemindUserUnreadNumber': ({ anyIdentity }) =>
      anyIdentity ? this.news.unread(anyIdentity) : 0,
    'api-Circle/News/selAllCircleNews': call => {
      const page = paged(this.news.of(call.identity), call)
      this.news.markRead(call.identity)
      this.office.messages.markRead(call.identity, { menuKey: 'Circle' })
      return {
        ...page,
        records: page.records.map(({ from, type, post, time }) => ({
          messageName: from.currentName,
          messageType: type,
          creationTime: time,
          circleId: post.id,
          userName: post.author.currentName,
          releaseText: post.text || undefined,
        })),
      }
    },
  }
}
