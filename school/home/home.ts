import type { Office } from '../office/office'
import { refuse, type Call, type Operations } from '../office/operation'
import type { SharedFiles } from '../records/shared-files'
import type { Account, Identity } from '../records/types'
import { menuOf, toItem } from './menu'

/** The home screen: menu, large screen in the classroom, files shared with a class. */
export class Home {
  /** Who left the classroom's large screen signed in. */
  readonly #onLargeScreen = new Set<Account>()

  constructor(
    private readonly office: Office,
    readonly shares: SharedFiles[],
  ) {
    this.signInOnLargeScreen(office.people.gradeLeader)
    office.attachments.keepWhile(id => this.shares.some(({ attachments }) => attachments.includes(id)))
  }

  signInOnLargeScreen(account: Account): void {
    this.#onLargeScreen.add(account)
  }

  menu(identity: Identity) {
    const groups = menuOf({
      identity,
      kindergarten: identity.organizeName.endsWith('幼儿园'),
      holds: post => this.office.directory.holdsPost(identity, post),
      today: this.office.today(),
    })
    return groups.map(({ name, links, entries }) => ({
      groupName: name,
      type: links ? 3 : 1,
      menuList: entries.map(one => toItem(one, this.office.cards.of(one.key ?? '', identity))),
    }))
  }

  #share({ account, identity }: Call, { studentId, attachmentList }: Share, classId: number): void {
    const attachments = this.office.attachments.handedIn({ account }, attachmentList ?? [])
    if (!attachments.length) refuse('请选择要分享的文件')
    const time = this.office.time()
    const child = Number(studentId) || undefined
    this.shares.unshift({ classId, studentId: child, attachments, by: identity, time })
    this.office.messages.send({
      to: this.office.directory.parentsOf({ classId, studentId: child }),
      title: '课堂分享',
      body: `${identity.userName}老师分享了${attachments.length}个课堂文件`,
      openPage: '/pages_class/studentClass/index',
      menuKey: 'ClassPerformance',
    })
  }

  readonly operations: Operations = {
    'api-home/SelUser': ({ identity }) => ({
      data: {
        userName: identity.userName,
        avatar: identity.image,
        number: this.office.points.of(identity),
      },
      SignIn: 0,
      sevenDays: 7,
      everyDays: 1,
      reward: 5,
      isRank: 0,
      isEnabled: 0,
      ruleImgList: [],
    }),
    'api-home/selHome': ({ identity }) => {
      const picture = identity.organizeName.endsWith('幼儿园') ? 'kindergarten' : 'school'
      return {
        headData: { classCode: `/schoolApp/images/home/${picture}.svg` },
        data: this.menu(identity),
      }
    },
    'api-home/getMenuByPhotograph': ({ identity }) =>
      identity.identity === 1 && identity.classId !== undefined ? 1 : 0,
    'api-home/isLogin': ({ account }) => (this.#onLargeScreen.has(account) ? 1 : 0),
    'api-home/doOUt': ({ account }) => void this.#onLargeScreen.delete(account),
    'api-shareFiles/addShareFiles': call => {
      const { fields, identity } = call
      const classId = fields.number('classId') ?? identity.classId
      const mayShare = this.office.directory.classesTaughtBy(identity).some(one => one.classId === classId)
      if (classId === undefined || !mayShare) refuse('只能分享给自己任教的班级')
      const shares = fields.json<Share[]>('shareFilesList')
      if (!Array.isArray(shares)) refuse('请选择要分享的文件')
      for (const share of shares) this.#share(call, share, classId)
      return '分享成功'
    },
  }
}

interface Share {
  studentId?: number | string
  attachmentList?: (number | string)[]
}
