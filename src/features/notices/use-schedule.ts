import { reactive } from 'vue'
import { present } from '@/common/utils/date-tools'
import { today } from '@/common/utils/dates'
import { tip } from '@/common/utils/tip'

export const repetitions = ['每天', '每周', '每月'] as const

/** When a notice goes out. `ScheduleRows` draws it. */
export function useSchedule() {
  const form = reactive({
    isTiming: false,
    /** "2026-09-01 08:05:00" */
    send_date: '',
    isRepetition: false,
    /** Position in `repetitions`. */
    repetition: 0,
    /** First and last day of repeated sending. */
    start_time: '',
    end_time: '',
  })

  function switchTiming(): void {
    form.isTiming = !form.isTiming
    form.send_date = ''
  }

  function setTime(text: string): void {
    const time = text.slice(0, 19)
    if (isOver(time)) return tip.showNoneMessage(tooLate)
    form.send_date = time
  }

  function setStart(text: string): void {
    const day = text.slice(0, 10)
    if (day < today()) return tip.showNoneMessage('开始时间不能小于当前时间')
    if (form.end_time && day > form.end_time) return tip.showNoneMessage('开始时间不能大于结束时间')
    form.start_time = day
  }

  function setEnd(text: string): void {
    const day = text.slice(0, 10)
    if (day < today()) return tip.showNoneMessage('结束时间不能小于当前时间')
    if (day < form.start_time) return tip.showNoneMessage('结束时间不能小于开始时间')
    form.end_time = day
  }

  function missing(): string | undefined {
    const { isTiming, send_date, isRepetition, start_time, end_time } = form
    if (isTiming && !send_date) return '请完善定时发布时间'
    // It was still to come when it was set.
    if (isTiming && isOver(send_date)) return tooLate
    if (isRepetition && !start_time) return '请选择重复发布的开始生效时间'
    if (isRepetition && !end_time) return '请选择重复发布的结束生效时间'
    if (isRepetition && end_time < today()) return '结束时间不能小于当前时间'
    return undefined
  }

  /** As the service reads it. Nothing, and a word to the user, while a time is missing. */
  function fields(): Record<string, unknown> | undefined {
    const problem = missing()
    if (problem) return void tip.showNoneMessage(problem)
    const { isTiming, send_date, isRepetition, repetition, start_time, end_time } = form
    return {
      auto_send: isTiming ? 1 : 0,
      is_repeat: isRepetition ? 1 : 0,
      ...(isTiming && { send_time: send_date }),
      ...(isRepetition && { start_time, end_time, repeat_type: repetition + 1 }),
    }
  }

  return {
    form,
    /** The notice goes out later than now. */
    waits: () => form.isTiming || (form.isRepetition && form.start_time > today()),
    switchTiming,
    setTime,
    setStart,
    setEnd,
    fields,
  }
}

const tooLate = '定时发布时间不能小于当前时间'
const isOver = (time: string) => time < present()

export type Schedule = ReturnType<typeof useSchedule>
