import { computed, reactive, type Ref, shallowRef, toRef } from 'vue'
import type { AttachmentItem } from '@/common/types'
import { readTime } from '@/common/utils/dates'
import { tip } from '@/common/utils/tip'
import { useUnsent } from '@/components/use-unsent'
import { useUploads } from '@/components/uploads/use-uploads'
import { usePage } from '@/platform/screen'
import {
  answersOf,
  defaultEnd,
  endsBeforeItStarts,
  groupArr,
  type LeaveContent,
  type LeaveResult,
  optionsOf,
  type SubFormRecord,
} from './leave-form'

interface LeaveFormOptions {
  /** Folder of the pages that show forms within the form. */
  folder: 'leave' | 'teacherLeave'
  /** First and last year of the date fields, counted from this one. */
  years?: [number, number]
  /** A start that is chosen from a list goes out as its text. */
  startInWords?: boolean
  /** The end is set to 18:00, and moves along with the start until somebody sets it. */
  presetEnd?: boolean
  /** The form stands within another one: what was filled in within it can be read, but not filled in again. */
  within?: boolean
  /** The form is only looked at. */
  preview?: boolean
  /** Forms that the user turns away from are kept as they were left. */
  several?: boolean
}

/** One form, and what is written into it. */
interface Sheet {
  contents: LeaveContent[]
  uploads: Map<LeaveContent, ReturnType<typeof useUploads>>
  /** Its end, as long as nobody has set another one. */
  proposedEnd?: string
  /** As it stood when nobody had anything to lose. */
  settled?: string
}

/**
 * A form that the school describes: what is typed into it, and how it goes out. `<LeaveForm>` draws it.
 *
 *     const form = useLeaveForm({ folder: 'leave' })
 *     form.fill(model.leaveContentBeanList)
 *     const leaveResultList = form.answers()       // nothing while a starred field is empty
 *     form.clear()                                 // for the next request, which ends at the same time
 *     defineExpose({ otherModelSubmitCallBack: form.otherModelSubmitCallBack })
 */
export function useLeaveForm(options: LeaveFormOptions) {
  const { folder, years = [0, 1], startInWords, presetEnd, preview, several } = options
  const page = usePage()
  const thisYear = new Date().getFullYear()
  const sheets = new Map<LeaveContent[], Sheet>()
  const sheet = shallowRef(newSheet([]))
  const contents = computed(() => sheet.value.contents)
  const { mayClose } = useUnsent(
    () => !preview && [...sheets.values()].filter(one => written(one) !== one.settled).map(written),
    propose,
  )
  /** The field whose form is open on the page above. */
  let selModelItem: LeaveContent | undefined

  function newSheet(fields: LeaveContent[]): Sheet {
    const contents = reactive(fields)
    const uploadsOf = (content: LeaveContent) =>
      useUploads(toRef(content, 'value') as Ref<AttachmentItem[] | undefined>, 0, page)
    const files = contents.filter(({ type }) => type === 4)
    return { contents, uploads: new Map(files.map(content => [content, uploadsOf(content)])) }
  }

  function proposeEnd(start?: Date): void {
    const end = defaultEnd(start)
    for (const content of contents.value) {
      if (isEnd(content) && (!content.value || content.value === sheet.value.proposedEnd)) content.value = end
    }
    sheet.value.proposedEnd = end
  }

  /** For a form into which nobody has written anything. */
  function propose(): void {
    if (presetEnd) proposeEnd()
    settle()
  }

  /** What stands there now is nobody's loss. */
  function settle(): void {
    sheet.value.settled = written(sheet.value)
  }

  /** What `answers` sends, as records. */
  function results(): LeaveResult[] | undefined {
    const given = answersOf(contents.value, startInWords)
    if (!given) return void tip.showNoneMessage('请填写好带星的选项')
    if (endsBeforeItStarts(contents.value)) return void tip.showNoneMessage('结束时间不能早于开始时间')
    return given
  }

  return reactive({
    contents,
    within: options.within,
    yearRange: years.map(year => thisYear + year) as [number, number],
    cards: computed(() => groupArr(contents.value, 'groupId')),

    /** Draws another form, or one that was left half-written. */
    fill(fields: LeaveContent[] = []): void {
      if (!several) sheets.clear()
      const known = sheets.get(fields)
      sheet.value = known ?? newSheet(fields)
      if (known && written(known) !== known.settled) return
      sheets.set(fields, sheet.value)
      propose()
    },

    /** Empty again for whoever comes next; the end stays. */
    clear(): void {
      for (const content of contents.value) {
        if (!isEnd(content)) content.value = undefined
        for (const option of optionsOf(content)) option.selected = false
      }
      settle()
    },

    /** It has gone out: nobody would lose it any more. */
    sent: settle,

    mayClose,

    /** The very record of the form is what goes out. */
    answer(content: LeaveContent, value: LeaveContent['value']): void {
      content.value = value
      if (presetEnd && Number(content.fixedFormwork) === 2) proposeEnd(readTime(String(value)))
    },

    uploadsOf: (content: LeaveContent) => sheet.value.uploads.get(content)!,

    /** As the service reads them; says so when a starred field is empty. */
    answers(): string | undefined {
      const given = results()
      return given && JSON.stringify(given)
    },

    results,

    gotoOtherOptions(content: LeaveContent): Promise<boolean> {
      selModelItem = content
      return page.open(`/pages_manage/${folder}/leaveOtherModelDetail`, {
        title: content.title,
        nesting: 2,
        id: content.modelKeyId,
        isPreView: preview ? 1 : undefined,
      })
    },

    gotoOtherOptionsDetail({ value }: LeaveContent): Promise<boolean> {
      const { leaveId, nesting } = value as SubFormRecord
      return page.open(`/pages_manage/${folder}/leaveDetail`, {
        id: leaveId,
        nesting,
        isPreView: preview ? 1 : undefined,
      })
    },

    /** The page above hands back the form that was filled in there. */
    otherModelSubmitCallBack(record: SubFormRecord): void {
      if (selModelItem) selModelItem.value = record
    },
  })
}

/** What was typed or attached and taken out again leaves the form as it was. */
const written = ({ contents }: Sheet) =>
  JSON.stringify(
    contents.map(content => [
      String(content.value ?? '') && content.value,
      optionsOf(content).map(({ selected }) => Boolean(selected)),
    ]),
  )
const isEnd = ({ fixedFormwork }: LeaveContent) => Number(fixedFormwork) === 3

export type LeaveFormState = ReturnType<typeof useLeaveForm>
