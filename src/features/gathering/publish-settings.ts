import { reactive } from 'vue'
import type { Id } from '@/common/types'
import { present } from '@/common/utils/date-tools'
import { today } from '@/common/utils/dates'
import { toast } from '@/platform/overlay'
import { useRepetition } from './publish-repetition'
import {
  clockOf,
  daily,
  endAfter,
  problemOfDeadline,
  problemOfStart,
  problemOfWindowEnd,
  problemOfWindowStart,
  windowDays,
} from './publish-times'
import type { Term } from './records'

export type PublishSettings = ReturnType<typeof usePublishSettings>

const endOfToday = () => `${today()} 23:59`
const refuse = (text: string | false) => text && toast(text, { milliseconds: 2000 })
/** The service writes seconds, the editor does without. */
const withoutSeconds = (moment: string | null | undefined) => moment?.slice(0, -3) || null

/** When a form comes out, how often, and how long it can be filled. */
export function usePublishSettings() {
  const repetition = useRepetition()
  repetition.choose(daily)
  let proposedEnd = endOfToday()

  const settings = reactive({
    repetition,
    /** At once without it. */
    starttime: null as string | null,
    endtime: proposedEnd,
    repeats: false,
    /** The window in which each day's form is filled: from a time of day to a moment. */
    limitedStartTime: null as string | null,
    limitedEndtime: null as string | null,
    /** Length of the window in days, where a chip sets it. */
    endLimit: null as Id | null,

    setStart(picked: string): void {
      const problem = problemOfStart(picked, settings.endtime)
      if (problem) return void refuse(problem)
      settings.starttime = picked.slice(0, 16)
      settings.limitedStartTime = clockOf(picked)
    },

    setEnd(picked: string): void {
      const problem = problemOfDeadline(picked)
      if (problem) return void refuse(problem)
      settings.endtime = picked.slice(0, 16)
    },

    switchRepeats(): void {
      settings.repeats = !settings.repeats
      settings.limitedStartTime = clockOf(settings.starttime ?? present())
      settings.limitedEndtime = endOfToday()
    },

    setWindowStart(clock: string): void {
      const problem = problemOfWindowStart(clock, settings.limitedEndtime)
      if (problem === undefined) settings.limitedStartTime = clock
      else refuse(problem)
    },

    setWindowEnd(moment: string): void {
      const problem = problemOfWindowEnd(moment, settings.limitedStartTime)
      if (problem === undefined) settings.limitedEndtime = moment
      else refuse(problem)
    },

    limit(chip: number): void {
      const days = windowDays[chip]!
      const isOn = Number(settings.endLimit) === days
      settings.endLimit = isOn ? null : days
      if (!isOn) settings.limitedEndtime = endAfter(days, settings.starttime)
    },

    /** What a new form begins with. A deadline that was set stays, also once the form is kept as a template. */
    propose(): void {
      if (settings.endtime === proposedEnd) settings.endtime = proposedEnd = endOfToday()
    },

    /** What is new comes out at once when its time has passed. */
    dropPastStart(): void {
      if (settings.starttime && settings.starttime < present()) settings.starttime = null
    },

    /** Of a form that is changed or copied. */
    takeTimes({ startDateTime, endDateTime, endLimit }: Term): void {
      settings.starttime = withoutSeconds(startDateTime)
      settings.endtime = withoutSeconds(endDateTime) ?? settings.endtime
      settings.endLimit = endLimit ?? null
    },

    takeRepetition({ loop, loopDay, startTime, endTime }: Term): void {
      settings.repeats = Number(loop) === 1
      settings.limitedStartTime = withoutSeconds(startTime)
      settings.limitedEndtime = withoutSeconds(endTime)
      repetition.take(loopDay)
    },

    times() {
      return { startDateTime: withSeconds(settings.starttime), endDateTime: withSeconds(settings.endtime) }
    },

    /** The window travels also with a form that comes out once. */
    repetitionFields() {
      return {
        loop: settings.repeats ? 1 : 0,
        loopDay: repetition.loopDay,
        timeLimit: 1,
        endLimit: settings.endLimit ?? undefined,
        startTime: withSeconds(settings.limitedStartTime),
        endTime: withSeconds(settings.limitedEndtime),
      }
    },
  })
  return settings
}

function withSeconds(moment: string | null): string | undefined {
  return moment ? `${moment}:00` : undefined
}
