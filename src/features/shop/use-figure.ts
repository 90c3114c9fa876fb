import { store } from '@/App/store'
import { silently } from '@/common/utils/answers'
import { useRecord } from '@/components/use-record'

/** The balance, or how much lies in the cart. Nobody is told when it can't be had: the former one holds. */
export function useFigure(question: () => Promise<number>) {
  return useRecord(question, { of: () => store.userInfo?.token, refused: silently })
}
