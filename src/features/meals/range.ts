import { Missing } from '@/common/utils/answers'
import { type Period, periodWords } from '@/components/periods/periods'

export const rangeWords = { ...periodWords, day: '天' }

/** As the service's figures are asked for; there are none of a semester that nobody knows. */
export function rangeFields(period: Period | undefined) {
  if (!period) throw new Missing('暂无学期')
  return { startDateTime: period.start, endDateTime: period.end }
}
