import { computed, reactive, type Ref, shallowRef } from 'vue'
import { store } from '@/App/store'
import { api } from '@/common/api/api'
import { directRequest } from '@/common/api/direct-request'
import type { Id } from '@/common/types'
import { listOf, sent, told } from '@/common/utils/answers'
import { surelyAdded } from '@/common/utils/surely-added'
import { useOnce } from '@/components/use-once'
import { toast } from '@/platform/overlay'
import { asSent, type EditorItem, noQuestions, problemOfChoices } from './editor-questions'
import type { CategoryItem } from './records'
import { askTemplates } from './templates'

interface Written {
  /** The template that the form was written from. */
  templateId: string | undefined
  text: { addtitle: string; description: string }
  fillList: Ref<EditorItem[]>
  /** Called when nothing would be lost any more. */
  kept(): unknown
}

/** Keeps what is being written as a template, or changes the one that it was written from. */
export function useEditorTemplate({ templateId, text, fillList, kept }: Written) {
  const categories = shallowRef<CategoryItem[]>([])
  const choice = reactive({ open: false, index: 0 })

  const body = () => ({
    name: text.addtitle,
    description: text.description,
    contents: asSent(fillList.value),
  })

  const change = useOnce(async () => {
    const problem = problemOfChoices(fillList.value) ?? (fillList.value.length ? undefined : noQuestions)
    if (problem) return toast(problem)
    const data = { id: templateId, ...body(), type: templates.type, updateBy: store.userInfo?.id }
    await sent(directRequest('put', 'api-infoGather/template', data), text => toast(text))
    toast('修改成功')
    kept()
  })

  const write = surelyAdded(
    ({ type }: { name: string; type?: Id }) => listOf(askTemplates(type)),
    ({ id }) => id,
    (template, { name }) => template.name === name.trim(),
  )

  const add = useOnce(async () => {
    const problem = problemOfChoices(fillList.value)
    if (problem) return toast(problem)
    const data = { createBy: store.userInfo?.id, ...body(), type: categories.value[choice.index]?.id }
    const call = write(() => directRequest('post', 'api-infoGather/template/addTemplate', data), data)
    const refused = (text: string) => {
      choice.open = false
      toast(text)
    }
    // Without an answer the panel stays for another try.
    await sent(call, refused, toast)
    choice.open = false
    toast('创建成功')
    kept()
  })

  /** Asks for the category first. */
  async function keep(): Promise<void> {
    if (templateId) return change.run()
    if (!text.addtitle.trim()) return toast('请填写标题')
    if (!fillList.value.length) return toast(noQuestions)
    if (!categories.value.length) await loadCategories()
    choice.open = categories.value.length > 0
  }

  async function loadCategories(): Promise<void> {
    const data = { createBy: store.userInfo?.id }
    const answer = await told(
      api.typeByClass<CategoryItem[] | null>({ method: 'get', data, message: '加载中' }),
    )
    categories.value = answer?.data ?? []
  }

  const templates = reactive({
    /** Category of the template that the form was written from. */
    type: undefined as Id | undefined,
    action: templateId ? '修改模板' : '存模板',
    names: computed(() => categories.value.map(({ name }) => name)),
    choice,
    keep,
    change,
    add,
  })
  return templates
}
