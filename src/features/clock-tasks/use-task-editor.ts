import { computed, reactive, watch } from 'vue'
import { api } from '@/common/api/api'
import { answerTo, dataOf, sent, silently } from '@/common/utils/answers'
import { surelyAdded } from '@/common/utils/surely-added'
import { tip } from '@/common/utils/tip'
import type { Recipients } from '@/components/recipient-tree/recipient-tree'
import { useTaskRecipients } from '@/components/recipient-tree/use-task-recipients'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { useUnsent } from '@/components/use-unsent'
import { toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { again, type ClockTaskItem, kindName, kinds, routes } from './clock-tasks'
import { useTaskPeriod } from './use-task-period'

interface Template {
  title: string
  content: string
  type: number | string
  see: number | string
}

/** What a teacher can ask for, in the order of the sheet. */
const typeList = [kinds.tap, kinds.pictures, kinds.video, kinds.text, kinds.number]
export const typeNames = typeList.map(kindName)
const shared = 2
const notShared = 1

/** Writes one clock-in task and publishes it. */
export function useTaskEditor() {
  const page = usePage<Record<'modelClassId' | 'modeId', string>>()
  const { modelClassId, modeId } = page.parameters
  const from = reactive({ title: '', content: '', remindTime: '20:00' })
  const clockInModelTime = reactive({ startTime: '00:00', endTime: '23:59' })
  const options = reactive({ typeIndex: 0, isMutualVisibility: false, resubmitType: again.always as number })
  const period = useTaskPeriod()
  const recipients = useTaskRecipients(`/${routes.recipients}`)
  const unsent = useUnsent(() => [from, clockInModelTime, options, period.form, recipients.chosen])
  const template = useRecord(
    () => dataOf(api.getModelById<Template>({ data: { id: modeId }, message: '查询中' })),
    silently,
  )

  /** Nothing can be put in before all has come: the calls cover the page. */
  async function load(): Promise<void> {
    await Promise.all([recipients.loadTree(), recipients.loadDefault(), modeId && template.load()])
    unsent.settle()
  }

  watch(() => template.data!, fill, { once: true, flush: 'sync' })

  function fill({ title, content, type, see }: Template): void {
    Object.assign(from, { title, content })
    options.typeIndex = indexOfKind(Number(type))
    options.isMutualVisibility = Number(see) === shared
  }

  /** No family is asked twice because an answer was lost. */
  const add = surelyAdded(
    async () => {
      const data = { type: 1, page: 1, pageNum: 10 }
      const call = api.getModelStoreList<{ data: ClockTaskItem[] | null } | null>({ data })
      // Whoever publishes a first task has none yet.
      return (await answerTo(call)).data?.data ?? []
    },
    ({ id }) => id,
    (task, { title, content }: Pick<ClockTaskItem, 'title' | 'content'>) =>
      task.title === title && task.content === content,
  )

  function setWindow(part: Partial<typeof clockInModelTime>, refusal: string): void {
    const next = { ...clockInModelTime, ...part }
    if (next.startTime < next.endTime) Object.assign(clockInModelTime, next)
    else toast(refusal)
  }

  function problem(): string | undefined {
    if (!from.title) return '请输入任务标题'
    if (!from.content) return '请输入任务描述'
    if (!recipients.fields()) return '请选择接收对象'
    if (!period.weeks.value) return '请选择打卡周期'
    return clockInModelTime.startTime < clockInModelTime.endTime ? undefined : '打卡时间段设置有误'
  }

  function fields() {
    return {
      ...from,
      modelClassId,
      type: typeList[options.typeIndex],
      see: options.isMutualVisibility ? shared : notShared,
      weeks: period.weeks.value,
      status: 0,
      startTime: period.startTime.value,
      endTime: period.endTime.value,
      clockInModelTimeList: JSON.stringify([clockInModelTime]),
      ...asSent(recipients.fields()),
      resubmitType: options.resubmitType || undefined,
    }
  }

  const publish = useOnce(async () => {
    const missing = problem()
    if (missing) return toast(missing)
    const data = fields()
    const call = add(() => api.addModelStor<string>({ data, message: '新增中' }), data)
    const answer = await sent(call, toast, tip.error)
    if (!answer.data) return toast(answer.msg)
    toast(typeof answer.data === 'string' ? answer.data : '发布成功')
    unsent.settle()
    // Past the templates, to the list.
    page.later(1500, () => void page.back(2))
    return true
  })

  void load()

  return {
    from,
    clockInModelTime,
    setStart: (startTime: string) => setWindow({ startTime }, '开始时间段不能大于结束时间段'),
    setEnd: (endTime: string) => setWindow({ endTime }, '结束时间段不能小于开始时间段'),
    options,
    /** A kind that is only looked at in the sheet counts already. */
    lookAtKind: () => void (options.resubmitType = again.always),
    toggleAgain: (when: number) =>
      void (options.resubmitType = options.resubmitType === when ? again.never : when),
    mayResubmit: computed(() => typeList[options.typeIndex] !== kinds.tap),
    recipients,
    period,
    publish,
  }
}

/** Recordings can't be asked for: their templates open as videos. */
function indexOfKind(kind: number): number {
  return kind < kinds.recording ? kind - 1 : kind - 2
}

/** Classes and grades go as texts, people as a list; what is empty does not go at all. */
function asSent({ toStudentIds, toClassIds, toGradeNums }: Partial<Recipients> = {}) {
  return { identityList: toStudentIds, classId: toClassIds?.join(), gradeNum: toGradeNums?.join() }
}
