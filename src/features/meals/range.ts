import { type Period, periodWords } from '@/components/periods/periods'

export const rangeWords = { ...periodWords, day: '天' }

/** As the service's figures are asked for. */
export function rangeFields({ start, end }: Period) {
  return { startDateTime: start, endDateTime: end }
}
