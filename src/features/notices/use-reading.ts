import { computed, ref, shallowRef } from 'vue'
import { attempt, dataOf, Missing, noData, sent } from '@/common/utils/answers'
import { fileTools } from '@/common/utils/file_tool'
import { tip } from '@/common/utils/tip'
import { useToDoWalk } from '@/components/backlog-view/use-to-do-walk'
import { uploadOne } from '@/components/uploads/upload-one'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { useUnsent } from '@/components/use-unsent'
import { ask, choose } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import type { NoticeLink, OpenNotice, Reading, Term } from './reading'

const signature = 3

const isAlike = (one: Term, other: Term) =>
  one.userId === other.userId && one.given === other.given && one.signature?.id === other.signature?.id

/** One notice, read and answered. `NoticeDetail` draws it. */
export function useReading(family: Reading) {
  const page = usePage<NoticeLink>()
  const { id } = page.parameters
  const link = family.link(page.parameters)
  const walk = useToDoWalk({ delay: 500 })
  const tabindex = ref(0)
  const record = useRecord(readNotice, loadFailed)
  const notice = computed(() => record.data)
  /** The signature page is open for this person. */
  let signer: Term | undefined
  /** What it has just brought. */
  let signText: string | undefined
  /** Signatures that have not arrived, one a person: they can be sent again. */
  const unsent = shallowRef<{ term: Term; picture: string }[]>([])
  const besides = ({ userId }: Term) => unsent.value.filter(({ term }) => term.userId !== userId)
  useUnsent(() => unsent.value.map(({ picture }) => picture))
  /** Takes it back that the page is about to leave. */
  let stay = () => {}
  page.onHide(() => stay())

  const own = computed(() => (notice.value?.myTerm.length === 1 ? notice.value.myTerm[0] : undefined))

  /** What the reader can do, below the notice. */
  const bar = computed(() => {
    const { text, answerers } = notice.value ?? {}
    if (!text || Number(text.type) === 1) return undefined
    const answers = tabindex.value === 0 || family.answersOnBothTabs
    const term = answers ? own.value : undefined
    const due = term ? !term.given : answers && !own.value && family.skipsChildren
    return {
      // What is signed can be signed again.
      own: term && (due || Number(text.type) === signature) ? term : undefined,
      walk: due ? walk.bar : undefined,
      remind: Number(text.issuer) === 1 && (tabindex.value === 1 || !answerers),
    }
  })

  async function load(): Promise<boolean> {
    const came = await record.load()
    if (came) tabindex.value = 0
    return came
  }

  async function readNotice(): Promise<OpenNotice> {
    stay()
    const call = family.calls.load<object | null>({
      data: { id, ...family.asks(link) },
      message: '加载中',
      storage: { path: `/${family.route}`, data: link },
    })
    const opened = family.read((await dataOf(call)) as never)
    if (!opened) throw new Missing(noData, 'failed')
    // Whoever was signed for meanwhile needs no signature that did not arrive.
    unsent.value = unsent.value.filter(({ term }) => opened.myTerm.some(now => isAlike(now, term)))
    return opened
  }

  function loadFailed(text: string): void {
    // Where the page stays without its notice, it says why in its place.
    if (record.data || family.leavesWithoutNotice) family.loadFailed(text)
    if (!record.data && family.leavesWithoutNotice) stay = page.later(2000, () => void page.back())
  }

  const submit = useOnce(async (term: Term, picture?: string) => {
    if (picture) {
      unsent.value = [...besides(term), { term, picture }]
      await readNotice()
      // The other parent was quicker, whose signature this one would replace.
      if (!unsent.value.some(one => one.picture === picture)) throw new Missing('刚刚已有人签名')
    }
    const file =
      picture && (await attempt(uploadOne(picture, { message: '签名处理中' }), family.submitFailed))
    if (picture && !file) return
    if (page.closed) return tip.error('签名没有提交')
    const data = { id, user_id: term.userId, attachmentsId: file && file.id, ...family.submits?.(link) }
    await sent(family.calls.submit({ data, message: '加载中' }), family.submitFailed)
    unsent.value = besides(term)
    if (family.thanks || page.closed) void tip.success('提交成功')
    if (family.goesOnAtOnce) void walk.finished()
    const isNew = await load()
    const due = unsent.value.length || notice.value?.myTerm.some(({ given }) => !given)
    if (isNew && !due && !family.goesOnAtOnce) void walk.finished()
  })

  async function resend(): Promise<void> {
    for (const { term, picture } of unsent.value) if (!page.closed) await submit.run(term, picture)
  }

  const remind = useOnce(async () => {
    await sent(family.calls.remind({ data: { id }, message: '操作中' }))
    tip.showNoneMessage('发送催交提醒成功')
  })

  function answerFor(term: Term): unknown {
    if (Number(notice.value?.text.type) !== signature) return submit.run(term)
    signer = term
    return page.open('/pages_notice/classinform/teacher/sign')
  }

  function showSignature({ signature }: Pick<Term, 'signature'>): void {
    if (signature) void fileTools.openFile(signature.fileUrl)
    else tip.showNoneMessage('没有签名文件可查看')
  }

  /** One of several children was tapped. */
  async function chooseTerm(term: Term): Promise<void> {
    const signs = Number(notice.value?.text.type) === signature
    if (term.given && signs) {
      const chosen = [showSignature, answerFor][await choose(['查看签名', '重新签名'])]
      return void chosen?.(term)
    }
    if (term.given && !family.confirmsAgain) return
    const sure = await ask({
      title: '提示',
      content: `这条通知需要${signs ? '签名' : '确认'}`,
      cancel: '取消',
      confirm: signs ? '前往签名' : '提交确认',
    })
    if (sure) await answerFor(term)
  }

  page.onShow(() => {
    const picture = signText
    signText = undefined
    return picture && signer ? submit.run(signer, picture) : load()
  })

  return {
    family,
    record,
    notice,
    tabindex,
    bar,
    submit,
    unsent,
    resend,
    remind,
    answerFor,
    showSignature,
    chooseTerm,
    next: walk.next,
    /** For the signature page, which then goes back here. */
    prevDateFun: (signed: { signText: string }) => void (signText = signed.signText),
  }
}
