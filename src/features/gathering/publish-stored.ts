import { computed, reactive, ref, shallowRef } from 'vue'
import { store } from '@/App/store'
import { attempt } from '@/common/utils/answers'
import { present } from '@/common/utils/date-tools'
import { chosenRecipients, type RecipientTree } from '@/components/recipient-tree/recipient-tree'
import { askRecipientTree } from '@/components/recipient-tree/use-task-recipients'
import { useOnce } from '@/components/use-once'
import { toast } from '@/platform/overlay'
import { pages, usePage } from '@/platform/screen'
import { storage } from '@/platform/storage'
import { leaveToAnswers, usePublishing } from './publish-request'
import { useRepetition } from './publish-repetition'
import { type FillItem, gathering } from './records'

interface StoredForm {
  addtitle: string
  description: string | null
  fillList: FillItem[]
}

const publishedTab = 2

/** Publishes the form that stands in the phone's storage: times here are kept with their seconds. */
export function usePublishStored() {
  const page = usePage()
  const personList = shallowRef<RecipientTree | null>(null)
  const chosen = computed(() => (personList.value && chosenRecipients(personList.value)) ?? undefined)
  const repetition = useRepetition()
  const publishing = usePublishing()
  const isTiming = ref(false)
  const isCircularClock = ref(false)
  const timeLimit = ref(false)
  const from = reactive({
    starttime: null as string | null,
    endtime: null as string | null,
    limitedStartTime: null as string | null,
    limitedEndtime: null as string | null,
  })

  async function loadTree(): Promise<void> {
    personList.value ??= (await attempt(askRecipientTree())) ?? null
  }

  async function pick(): Promise<void> {
    await loadTree()
    if (!personList.value) return
    await page.open(`${gathering}/collection/select_manage`, {
      arraylist: personList.value,
      isclasslist: true,
    })
  }

  function switchTiming(): void {
    isTiming.value = !isTiming.value
    from.starttime = null
  }

  function starttimechange(picked: string): void {
    const time = picked.slice(0, 19)
    if (time < present()) return toast('发布时间不能小于当前时间')
    if (from.endtime && time >= from.endtime) return toast('发布时间不能大于截止时间')
    from.starttime = time
  }

  function endtimechange(picked: string): void {
    const time = picked.slice(0, 19)
    if (time < present()) return toast('截止时间不能小于当前时间')
    if (isTiming.value && from.starttime && time < from.starttime)
      return toast('截止时间不能少于定时发布时间')
    from.endtime = time
  }

  function setWindowStart(clock: string): void {
    if (from.limitedEndtime && clock > from.limitedEndtime) return toast('开始时间不能大于结束时间')
    from.limitedStartTime = clock
  }

  function setWindowEnd(clock: string): void {
    if (from.limitedStartTime && clock < from.limitedStartTime) return toast('结束时间不能少于开始时间')
    from.limitedEndtime = clock
  }

  const publish = useOnce(async () => {
    const to = chosen.value
    if (!to) return toast('请选择接收对象')
    const form = storage.get<StoredForm>('fillList')
    if (!form) return toast('没有找到要发布的表单')
    if (!from.endtime) return toast('请设置截止日期')
    const body = {
      createBy: store.userInfo?.id,
      name: form.addtitle,
      schoolId: store.userInfo?.schoolId,
      description: form.description,
      type: 1,
      scheduled: Number(isTiming.value),
      startDateTime: from.starttime,
      endDateTime: from.endtime,
      loop: Number(isCircularClock.value),
      loopDay: repetition.loopDay,
      timeLimit: Number(timeLimit.value),
      startTime: from.limitedStartTime,
      endTime: from.limitedEndtime,
      contents: form.fillList.map(
        ({ number, title, options, required, typetext, type, isAdd, description }) => ({
          number,
          title,
          options,
          required,
          typetext,
          type,
          isAdd,
          description,
        }),
      ),
      toStudentIds: to.toStudentIds,
      toGradeNums: to.toGradeNums,
      toClassIds: to.toClassIds,
    }
    const id = await publishing.publishForm(body)
    for (const key of ['fillList', 'affirm', 'school']) storage.remove(key)
    toast('发布成功')
    const list = pages<{ tabindex: number }>().at(-4)?.page
    if (list) list.tabindex = publishedTab
    await leaveToAnswers(page, isTiming.value ? undefined : id)
    return true
  })

  void loadTree()

  return {
    personList,
    from,
    repetition,
    isTiming,
    isCircularClock,
    timeLimit,
    /** Who has been chosen, in words. */
    recipients: computed(() => {
      const { toGradeNums, toClassIds, toStudentIds } = chosen.value ?? {}
      const counted = [
        [toGradeNums, '个年级'],
        [toClassIds, '个班级'],
        [toStudentIds, '人'],
      ] as const
      return counted.flatMap(([list, unit]) => (list ? [`已选择${list.length}${unit}`] : []))
    }),
    pick,
    switchTiming,
    starttimechange,
    endtimechange,
    setWindowStart,
    setWindowEnd,
    publish,
  }
}
