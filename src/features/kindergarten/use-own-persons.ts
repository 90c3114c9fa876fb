import { computed, reactive, ref } from 'vue'
import { api, type ApiResponse } from '@/common/api/api'
import type { RequestOptions } from '@/common/api/base-request'
import type { AttachmentItem } from '@/common/types'
import { dataOf, sent } from '@/common/utils/answers'
import { surely } from '@/common/utils/surely'
import { useUploads } from '@/components/uploads/use-uploads'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { useRelations } from '@/components/use-relations'
import { useUnsent } from '@/components/use-unsent'
import { ask, toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import type { PickUpPerson } from './persons'

interface HostUser extends Omit<PickUpPerson, 'id'> {
  studentName: string
  className: string
  gender?: number | string
}

interface Family {
  hostUser: HostUser
  assistantList?: PickUpPerson[] | null
}

interface Entry {
  relationship: string
  telephone: string
  image: string
}

/** Somebody who is being entered. */
interface NewPerson extends Entry {
  readonly key: number
  /** Nobody is entered twice because an answer was lost. */
  readonly enter: ReturnType<typeof surely<string, Entry>>
}

const unchosen = '请选择'
const afterWriting = 1500

/** Why somebody can't be entered yet. */
function missingOf({ relationship, telephone, image }: Entry): string | undefined {
  if (relationship === unchosen) return '请选择关系'
  if (!/^\d{7,11}$/.test(telephone)) return '请输入正确的手机号码'
  return image ? undefined : '请上传照片'
}

/** The signed-in parent, and who else brings and fetches the child. Only the main account changes the others. */
export function useOwnPersons() {
  const page = usePage()
  const cards = ref<NewPerson[]>([])
  let cardsMade = 0
  const { relations, loadRelations } = useRelations()
  useUnsent(() =>
    cards.value.filter(
      ({ relationship, telephone, image }) => relationship !== unchosen || telephone || image,
    ),
  )

  const askFamily = async () =>
    reactive(await dataOf(api.selUserRelationshipList<Family | null>({ method: 'get', message: '查询中' })))
  const family = useRecord(askFamily, toast)

  const pictures = ref<AttachmentItem[]>([])
  const uploads = useUploads(pictures, 2)

  /** Gives the address of the picture that was chosen and sent. */
  async function choosePicture(): Promise<string | undefined> {
    pictures.value = []
    await uploads.add(1)
    return pictures.value[0]?.fileUrl
  }

  type Write = () => Promise<ApiResponse<string | null>>
  const write = useOnce(async (call: Write, needsText: boolean, entered?: NewPerson) => {
    const answer = await sent(call(), toast)
    if (needsText && !answer.data) return toast(answer.msg)
    toast(answer.data ?? '', { milliseconds: afterWriting, mask: true })
    page.later(afterWriting, async () => {
      await family.load()
      // Whoever else is being entered stays.
      cards.value = cards.value.filter(card => card !== entered)
    })
  })

  const get = (message: string, data: RequestOptions['data']) => ({ method: 'get', message, data })
  const own = computed(() => family.data?.hostUser)

  const sendOwn = (image?: string) =>
    write.run(
      () => api.editHostUserImage<string>(get('修改中', { relationship: own.value?.relationship, image })),
      true,
    )

  /** A photo is sent once, and so tells whether its person has arrived. */
  async function findEntered(entry: Entry): Promise<string | undefined> {
    const { assistantList } = await askFamily()
    return assistantList?.some(({ image }) => image === entry.image) ? '新增成功' : undefined
  }

  return reactive({
    family,
    cards,
    relationships: computed(() => relations.value.map(({ className }) => className)),
    write,
    isMain: computed(() => Number(own.value?.type) === 1),
    load(): void {
      void family.load()
      void loadRelations()
    },
    loadRelations,
    chooseRelationship(relationship: string): Promise<void> {
      own.value!.relationship = relationship
      return sendOwn()
    },
    async changeOwnPhoto(): Promise<void> {
      if (!own.value?.relationship) return toast('请选择家长身份')
      const image = await choosePicture()
      if (image) await sendOwn(image)
    },
    async changePhoto({ id }: PickUpPerson): Promise<void> {
      const image = await choosePicture()
      if (!image) return
      await write.run(() => api.addBabyRelationship<string>(get('修改中', { id, image })), false)
    },
    async remove({ id }: PickUpPerson): Promise<void> {
      const question = { title: '提示', content: '确认删除该接送人吗', cancel: '取消', confirm: '确认' }
      if (!(await ask({ ...question, grave: true }))) return
      await write.run(() => api.delBabyRelationship<string>(get('删除中', { id })), true)
    },
    addCard() {
      const entry = { relationship: unchosen, telephone: '', image: '' }
      cards.value.push({ ...entry, key: ++cardsMade, enter: surely(findEntered) })
    },
    dropCard: (index: number) => cards.value.splice(index, 1),
    async addPicture(card: NewPerson): Promise<void> {
      card.image = (await choosePicture()) ?? card.image
    },
    save(card: NewPerson): unknown {
      const missing = missingOf(card)
      if (missing) return toast(missing)
      const { relationship, telephone, image } = card
      const data = { relationship, telephone, image }
      const call = () => api.addBabyRelationship<string>(get('新增中', data))
      return write.run(() => card.enter(call, data), false, card)
    },
  })
}
