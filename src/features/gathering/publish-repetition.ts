import { reactive } from 'vue'
import type { Id } from '@/common/types'
import { chipsOf, chosenDays, daily, loopDayOf } from './publish-times'

export type Repetition = ReturnType<typeof useRepetition>

/** On which days a task comes out again. */
export function useRepetition() {
  const repetition = reactive({
    /** Position in `frequencies`, −1 before the first choice. */
    frequency: -1,
    /** Positions in `weekFromMonday`. */
    ticked: [] as readonly number[],
    /** As it travels. The choice of single days says nothing until one is tapped. */
    loopDay: null as Id | null,

    choose(frequency: number): void {
      repetition.frequency = frequency
      if (frequency === daily) repetition.loopDay = 0
    },

    tick(chip: number): void {
      const { ticked } = repetition
      repetition.ticked = ticked.includes(chip) ? ticked.filter(one => one !== chip) : [...ticked, chip]
      repetition.loopDay = loopDayOf(repetition.ticked)
    },

    take(loopDay: Id | null | undefined): void {
      const chips = chipsOf(loopDay)
      if (!chips) return repetition.choose(daily)
      repetition.frequency = chosenDays
      repetition.ticked = chips
      repetition.loopDay = loopDayOf(chips)
    },
  })
  return repetition
}
