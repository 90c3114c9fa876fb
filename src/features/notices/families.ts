import { store } from '@/App/store'
import { api, type Call } from '@/common/api/api'
import type { Id } from '@/common/types'
import type { Tell } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import type { PagedListOptions } from '@/components/paged-list/use-paged-list'
import type { Route } from '@/platform/screen'
import { givenFields } from './given-fields'

/** A notice as the lists show it. */
export interface NoticeRow {
  id: Id
  /** 1 sent; anything else waits for its time. */
  status: number
  /** What its readers owe: 1 to read it, 2 to confirm, 3 to sign. */
  type: number
  title: string
  content: string
  sendTime: string
  releaseName: string
  isRead?: number | null
  notRead?: number | null
}

/** What stands below a notice: what it asks for, and how many have done it. */
export interface NoticeFoot {
  kind?: string
  counts: string
  /** Says by name who has and who has not. */
  page?: Route
}

type Tells = Pick<PagedListOptions<unknown>, 'empty' | 'missing' | 'refused' | 'failed'>

/**
 * School notices, bulletins and class notices are written, listed and stored in the same way; this is
 * where they differ.
 */
export interface NoticeFamily {
  routes: Record<'list' | 'drafts' | 'templates' | 'editor' | 'detail', Route>
  calls: Record<
    | 'list'
    | 'remove'
    | 'drafts'
    | 'templates'
    | 'removeText'
    | 'load'
    | 'saveDraft'
    | 'saveTemplate'
    | 'publish',
    Call
  >
  /** What its pages hand on to each other beside `menuId`. */
  isCampus?: 1 | 2
  /** The menu whose rights show the add button; without one everybody has it. */
  menu?: { id: number; askedAtEachReload: boolean; tell: Tell }
  /** Scrolling the list back to its top asks for what is new. */
  reloadsAtTop?: boolean
  /** What the list asks for beside its page. */
  filter(tab: number): Record<string, unknown>
  /** Fields that public templates are asked with. */
  templateFilter?(): Record<string, unknown>
  foot(row: NoticeRow, tab: number): NoticeFoot | undefined
  /** Word at the right of a notice. */
  more: string
  /** Its cards point to the detail beside their text. */
  arrowAtText?: boolean
  /** Stands below the rows of its lists, whether or not others follow. */
  end?: string
  listTells: Tells
  templateTells: Tells
  draftFailed: Tell
}

/** Tabs of their lists: what one has sent, and what still waits for its time. */
export const sentTab = 1
export const timedTab = 2

export const receiptKinds = ['阅读', '确认', '签名'] as const

const verbs: Record<number, string> = { 1: '阅', 2: '确认' }
const plain = { empty: tip.showNoneMessage, refused: tip.showNoneMessage, failed: tip.showNoneMessage }

/** Drafts of all families are told in the same way. */
export const draftTells: Tells = plain

function verbFoot({ status, type, isRead, notRead }: NoticeRow, firstKind: number) {
  if (status !== 1) return undefined
  const verb = verbs[type] ?? '签名'
  const kind = type >= firstKind ? receiptKinds[type - 1] : undefined
  return {
    kind: kind && `通知类型：需${kind}`,
    counts: `已${verb}：${isRead ?? 0}，未${verb}：${notRead ?? 0}`,
  }
}

/** From school staff to other staff. */
export const schoolNotices: NoticeFamily = {
  routes: {
    list: 'pages_notice/campusAdministration/list',
    drafts: 'pages_notice/campusAdministration/draftList',
    templates: 'pages_notice/campusAdministration/templateList',
    editor: 'pages_notice/campusAdministration/publish',
    detail: 'pages_notice/campusAdministration/detail',
  },
  calls: {
    list: api.getSchoolNoticeList,
    remove: api.schoolDelStore,
    drafts: api.schoolDraftList,
    templates: api.schoolModelList,
    removeText: api.schoolDelModel,
    load: api.schoolEdit,
    saveDraft: api.schoolSaveDraft,
    saveTemplate: api.schoolSaveModel,
    publish: api.schoolRelease,
  },
  filter: status => ({ status }),
  foot: row => verbFoot(row, 1),
  more: '查看全文',
  end: '已经到底……',
  listTells: { empty: tip.success },
  templateTells: { refused: tip.showNoneMessage },
  draftFailed: tip.error,
}

/** From the school to staff and families. */
export const bulletins: NoticeFamily = {
  routes: {
    list: 'pages_notice/Campusbulletin/Campusbulletin',
    drafts: 'pages_notice/Campusbulletin/teacher/camdraft',
    templates: 'pages_notice/Campusbulletin/teacher/camdemobase',
    editor: 'pages_notice/Campusbulletin/uploadcampusbulletin',
    detail: 'pages_notice/Campusbulletin/particulars',
  },
  calls: {
    list: api.getCampusBulletinList,
    remove: api.campusDelStore,
    drafts: api.campusDraftList,
    templates: api.campusModelList,
    removeText: api.campusDelModel,
    load: api.campusEdit,
    saveDraft: api.campusSaveDraft,
    saveTemplate: api.campusSaveModel,
    publish: api.campusRelease,
  },
  isCampus: 1,
  menu: { id: 2027, askedAtEachReload: false, tell: tip.showNoneMessage },
  filter: status => ({ status }),
  foot: row => verbFoot(row, 2),
  more: '查看全文',
  listTells: { ...plain, empty: tip.success, missing: tip.success },
  templateTells: { refused: tip.showNoneMessage },
  draftFailed: tip.error,
}

/** From teachers to the families of a class. */
export const classNotices: NoticeFamily = {
  routes: {
    list: 'pages_notice/classinform/teacher/teacherform',
    drafts: 'pages_notice/classinform/teacher/informdraft',
    templates: 'pages_notice/classinform/teacher/infordemobase',
    editor: 'pages_notice/Campusbulletin/uploadcampusbulletin',
    detail: 'pages_notice/classinform/teacher/lookinform',
  },
  calls: {
    list: api.classNoticeList,
    remove: api.classnoticeDelStore,
    drafts: api.classNoticeDraftList,
    templates: api.classNoticeModelList,
    removeText: api.classnoticeDelModel,
    load: api.classNoticeEdit,
    saveDraft: api.classNoticeSaveDraft,
    saveTemplate: api.classNoticeSaveModel,
    publish: api.classNoticeRelease,
  },
  isCampus: 2,
  menu: { id: 2008, askedAtEachReload: true, tell: tip.error },
  reloadsAtTop: true,
  filter(status) {
    const { schoolId, gradeNum, classId } = store.userInfo ?? {}
    return givenFields({ school_id: schoolId, grade_id: gradeNum, class_id: classId, status })
  },
  templateFilter: () => ({ glade_id: store.userInfo?.gradeNumId || undefined }),
  foot({ type, isRead, notRead }, tab) {
    if (tab === 2) return undefined
    const kind = `通知类型：需${receiptKinds[type - 1] ?? '签名'}`
    const page = tab === 1 ? 'pages_notice/classinform/teacher/lookcondition' : undefined
    return { kind, counts: `已完成：${isRead ?? 0}，未完成：${notRead ?? 0}`, page }
  },
  more: '详情',
  arrowAtText: true,
  listTells: { empty: tip.success },
  templateTells: { empty: tip.success },
  draftFailed: tip.showNoneMessage,
}
