import { computed, ref } from 'vue'
import { addDays, today } from '@/common/utils/dates'

const lengths = [3, 7, 14, 30]
const ownLength = lengths.length

export const lengthTexts = lengths.map(days => `${days}天`)
export const weekdayTexts = ['周一', '周二', '周三', '周四', '周五', '周六', '周日']

/** On which days a task asks. */
export function useTaskPeriod() {
  const startTime = ref(today())
  const dayIndex = ref(0)
  const daynum = ref(lengths[0]!)
  /** As typed. */
  const ownDays = ref('')
  /** Positions in `weekdayTexts`, in their order. */
  const weeklist = ref<number[]>([])

  return {
    startTime,
    endTime: computed(() => addDays(startTime.value, daynum.value - 1)),
    dayIndex,
    chooseLength(index: number): void {
      dayIndex.value = index
      daynum.value = lengths[index]!
      ownDays.value = ''
    },
    ownDays,
    isOwnLength: computed(() => dayIndex.value === ownLength),
    chooseOwnLength: () => void (dayIndex.value = ownLength),
    setOwnDays(text: string): void {
      ownDays.value = text
      dayIndex.value = ownLength
      const days = Number.parseInt(text)
      if (days >= 0) daynum.value = days
    },
    weeklist,
    toggleWeekday(index: number): void {
      const others = weeklist.value.filter(one => one !== index)
      weeklist.value =
        others.length < weeklist.value.length ? others : [...others, index].sort((a, b) => a - b)
    },
    titleweeks: computed(() => weeklist.value.map(index => weekdayTexts[index]).join()),
    weeks: computed(() => weeklist.value.map(index => index + 1).join()),
  }
}
