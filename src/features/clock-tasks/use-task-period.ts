import { computed, reactive } from 'vue'
import { addDays, today, weekFromMonday } from '@/common/utils/dates'

const lengths = [3, 7, 14, 30]
const ownLength = lengths.length

export const lengthTexts = lengths.map(days => `${days}天`)

/** On which days a task asks. */
export function useTaskPeriod() {
  const form = reactive({
    /** Without one it begins on the day on which it is published. */
    startTime: '',
    dayIndex: 0,
    daynum: lengths[0]!,
    /** As typed. */
    ownDays: '',
    /** Positions in `weekFromMonday`, in their order. */
    weeklist: [] as number[],
  })

  const startTime = computed(() => form.startTime || today())

  return {
    form,
    startTime,
    endTime: computed(() => addDays(startTime.value, form.daynum - 1)),
    chooseLength(index: number): void {
      Object.assign(form, { dayIndex: index, daynum: lengths[index], ownDays: '' })
    },
    isOwnLength: computed(() => form.dayIndex === ownLength),
    chooseOwnLength: () => void (form.dayIndex = ownLength),
    setOwnDays(text: string): void {
      // Chinese keyboards also have digits as wide as a letter.
      form.ownDays = text.normalize('NFKC')
      form.dayIndex = ownLength
      const days = Number.parseInt(form.ownDays)
      if (days >= 0) form.daynum = days
    },
    toggleWeekday(index: number): void {
      const others = form.weeklist.filter(one => one !== index)
      form.weeklist = others.length < form.weeklist.length ? others : [...others, index].sort((a, b) => a - b)
    },
    titleweeks: computed(() => form.weeklist.map(index => weekFromMonday[index]).join()),
    weeks: computed(() => form.weeklist.map(index => index + 1).join()),
  }
}
