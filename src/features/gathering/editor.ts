import { computed, reactive, ref } from 'vue'
import { store } from '@/App/store'
import { api } from '@/common/api/api'
import { directRequest } from '@/common/api/direct-request'
import type { Id } from '@/common/types'
import { dataOf, Missing, sent, silently } from '@/common/utils/answers'
import { present } from '@/common/utils/date-tools'
import { useTaskRecipients } from '@/components/recipient-tree/use-task-recipients'
import { useOnce } from '@/components/use-once'
import { checkUnchanged, followRecord, useRecord } from '@/components/use-record'
import { useUnsent } from '@/components/use-unsent'
import { choose, covered, toast } from '@/platform/overlay'
import { type Given, usePage } from '@/platform/screen'
import {
  asSent,
  type EditorItem,
  editorItems,
  newItem,
  noQuestions,
  numberApart,
  problemOfChoices,
  problemOfQuestions,
} from './editor-questions'
import { useEditorTemplate } from './editor-template'
import { leaveLater, leaveToAnswers, usePublishing } from './publish-request'
import { usePublishSettings } from './publish-settings'
import { readChains, readTerm } from './reading'
import { type FillItem, gathering, isSolitaire, type OptionTypeItem, solitaire, type Term } from './records'

/** Writes a form or a list that everybody joins, or changes one that has been published. */
export function useFormEditor() {
  const page = usePage<Record<'type' | 'templateId' | 'termId' | 'edit' | 'copy' | 'isCirculation', string>>()
  const { type, templateId, termId, edit, copy, isCirculation } = page.parameters
  const isList = isSolitaire(type)
  const isMaster = Boolean(edit && isCirculation)
  const isPublished = Boolean(edit && !isCirculation)

  const text = reactive({ addtitle: '', description: '' })
  const fillList = ref<EditorItem[]>([])
  const types = useRecord(
    () => dataOf(api.optionTypeList<OptionTypeItem[] | null>({ method: 'get' })),
    silently,
  )
  const typelist = computed(() => types.data?.slice(0, 6) ?? [])
  const settings = usePublishSettings()
  const recipients = useTaskRecipients(`${gathering}/collection/select_manage_new`)
  const unsent = useUnsent(
    () => [text, fillList.value, settings, recipients.chosen],
    () => termId || settings.propose(),
  )
  const templates = useEditorTemplate({ templateId, text, fillList, kept: unsent.settle })
  const publishing = usePublishing()
  const former = useRecord(loadFormer)
  followRecord(former, (now, before) => (before ? follow(now, before) : take(now)))

  /** What is changed, copied or written from a template. */
  async function loadFormer(): Promise<Former> {
    if (!isList && !types.data) void types.load()
    if (templateId) return loadTemplate()
    if (!termId) return { title: '', questions: [] }
    if (copy && isList) return loadList()
    // Its recipients are ticked in the tree.
    if (!isPublished && !(await recipients.loadTree())) throw new Missing('接收对象加载失败', 'failed')
    const data = { termId }
    const questionsOf = isMaster ? api.moduleContents : api.contents
    const [task, questions] = await Promise.all([
      readTerm(termId, store.userInfo?.id),
      dataOf(questionsOf<FillItem[] | null>({ method: 'get', data, message: '获取数据中' })),
    ])
    return { title: task.name, description: task.description, questions, task }
  }

  async function loadTemplate(): Promise<Former> {
    const call = api.templateinfo<{ template: TemplateHead; contents: FillItem[] } | null>({
      method: 'get',
      data: { templateId },
      message: '加载中...',
    })
    const { template, contents } = await dataOf(call)
    templates.type = template.type
    return { title: template.name, description: template.description, questions: contents }
  }

  async function loadList(): Promise<Former> {
    const { term } = await readChains({ id: termId, type: 1 })
    return { title: term.name, description: term.description, questions: [] }
  }

  function take({ title, description, questions, task }: Former): void {
    Object.assign(text, { addtitle: title, description: description ?? '' })
    fillList.value = editorItems(questions)
    if (task) settings.takeTimes(task)
    if (task && !isPublished) {
      settings.takeRepetition(task)
      if (copy) settings.dropPastStart()
      recipients.take(task)
    }
    unsent.settle()
  }

  /** It was changed on another phone since: what nobody has touched here goes along. */
  function follow(now: Former, before: Former): void {
    const isUntouched = !unsent.changed()
    const questions = (items: EditorItem[]) => JSON.stringify(asSent(items))
    if (text.addtitle === before.title) text.addtitle = now.title
    if (text.description === (before.description ?? '')) text.description = now.description ?? ''
    if (questions(fillList.value) === questions(editorItems(before.questions)))
      fillList.value = editorItems(now.questions)
    if (isUntouched) unsent.settle()
  }

  /** Gives the new question's place. */
  async function addQuestion(): Promise<number | undefined> {
    if (!typelist.value.length) await types.load()
    if (!typelist.value.length) return void toast('填表项类型加载失败，请重试')
    const names = typelist.value.map(({ name }) => name)
    const type = typelist.value[await choose(names, '选择类型')]
    if (!type) return undefined
    fillList.value.push(newItem(type, fillList.value.length + 1))
    return fillList.value.length - 1
  }

  function preview(): void {
    const { starttime, endtime } = settings
    const alllist = {
      ...text,
      starttime: starttime ?? present(),
      endtime: endtime ? `${endtime}:00` : '',
      fillList: asSent(fillList.value, typelist.value).map(one => ({
        ...one,
        isdescription: Boolean(one.description),
      })),
    }
    void page.open(`${gathering}/collection/statisticalResult`, { alllist })
  }

  const publish = useOnce(() => (isList ? publishList() : publishForm()))

  async function publishForm(): Promise<boolean | void> {
    if (!text.addtitle.trim()) return toast('请填写标题')
    if (!fillList.value.length) return toast('请添加填表项（至少一个）')
    const to = recipients.fields()
    if (!to) return toast('请选择接收对象')
    const problem = problemOfQuestions(fillList.value)
    if (problem) return toast(problem)
    settings.dropPastStart()
    const body = {
      createBy: store.userInfo?.id,
      schoolId: store.userInfo?.schoolId,
      name: text.addtitle,
      description: text.description,
      type: 1,
      scheduled: 0,
      ...settings.times(),
      ...settings.repetitionFields(),
      ...to,
      contents: asSent(fillList.value, typelist.value),
    }
    return leavePublished(await publishing.publishForm(body))
  }

  async function publishList(): Promise<boolean | void> {
    if (!text.addtitle.trim()) return toast('请填写标题')
    const to = recipients.fields()
    if (!to) return toast('请选择接收对象')
    const data = {
      title: text.addtitle,
      type: 1,
      endTime: settings.times().endDateTime,
      content: text.description || undefined,
      ...to,
    }
    return leavePublished(await publishing.publishList(data), { isteacher: 1, listType: solitaire })
  }

  const save = useOnce(async () => {
    const to = isMaster ? recipients.fields() : undefined
    if (isMaster && !to) return toast('请选择接收对象')
    const problem = isMaster ? problemOfOrder() : problemOfChange()
    if (problem) return toast(problem)
    await checkUnchanged(
      former,
      ({ title, description, questions }) => [title, description, questions],
      '这份表刚刚在别处改过，请核对后再修改',
    )
    const body = {
      id: termId,
      name: text.addtitle,
      description: text.description,
      ...settings.times(),
      contents: isMaster
        ? asSent(fillList.value, typelist.value)
        : asSent(numberApart(fillList.value, former.data?.questions.length ?? 0)),
    }
    const call = isMaster
      ? directRequest('post', 'api-infoGather/term/modify', {
          ...body,
          ...settings.repetitionFields(),
          ...to,
          createBy: store.userInfo?.id,
        })
      : directRequest('put', 'api-infoGather/term/update', body)
    await sent(covered('修改中，请稍后', call), why => toast(isMaster ? why : `修改失败：${why}`))
    toast('修改成功')
    await leaveLater(page, 1)
    return true
  })

  function problemOfChange(): string | undefined {
    return problemOfChoices(fillList.value) ?? (fillList.value.length ? undefined : noQuestions)
  }

  function problemOfOrder(): string | undefined {
    const { startDateTime, endDateTime } = settings.times()
    return startDateTime && endDateTime && startDateTime > endDateTime
      ? '发布时间不能大于截止时间'
      : undefined
  }

  /** A copy leads back to the list, what is new to its answers. */
  async function leavePublished(id: Id | null | undefined, more?: Given): Promise<true> {
    toast('发布成功')
    await (copy ? leaveLater(page, 1) : leaveToAnswers(page, id, more))
    return true
  }

  // The call covers the page: nobody has put anything in yet.
  if (!isPublished) void recipients.loadDefault().then(unsent.settle)
  void former.load()
  if (!termId || isList) void recipients.loadTree()

  return {
    isList,
    isPublished,
    changes: Boolean(edit),
    former,
    text,
    fillList,
    typelist,
    settings,
    recipients,
    /** Templates belong to those who have a class. */
    templates: store.userInfo?.classId && !isList && !edit ? templates : undefined,
    addQuestion,
    preview,
    publish,
    save,
  }
}

/** What a form begins with. */
interface Former {
  title: string
  description?: string | null
  questions: FillItem[]
  task?: Term
}

interface TemplateHead {
  name: string
  description?: string | null
  type: Id
}
