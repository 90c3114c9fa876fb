import { answerTo, dataOf, silently } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { useRecord } from '@/components/use-record'
import type { PointsSet } from './points-set'
import type { CompanyItem, PointsAccount } from './records'

const asked = { method: 'get', message: '查询中' }

/** Whose points these are, and how many. */
export const useAccount = ({ calls }: PointsSet) =>
  useRecord(() => dataOf(calls.SelUser<PointsAccount>(asked)), tip.error)

/** Who hands out what is not sent. */
export const useCompany = ({ calls }: PointsSet) =>
  useRecord(async () => (await answerTo(calls.CompanyRedeem<CompanyItem | null>(asked))).data ?? {}, {
    refused: silently,
    failed: tip.error,
  })
