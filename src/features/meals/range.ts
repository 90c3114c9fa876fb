import { Missing } from '@/common/utils/answers'
import type { ShownList } from '@/components/paged-list/use-paged-list'
import { type Period, periodWords } from '@/components/periods/periods'
import type { ChosenPeriod } from '@/components/periods/use-period'

export const rangeWords = { ...periodWords, day: '天' }

/** As the service's figures are asked for; there are none of a semester that nobody knows. */
export function rangeFields(period: Period | undefined) {
  if (!period) throw new Missing('暂无学期')
  return { startDateTime: period.start, endDateTime: period.end }
}

/** Rows of a semester, where the semesters did not come: the list says so, and asks for them again. */
export function rowsOf<T>(period: ChosenPeriod, list: ShownList<T>, again = period.reload): ShownList<T> {
  return period.lost ? { ...list, rows: [], state: 'failed', reload: again } : list
}
