import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import { useLatest } from '@/components/use-latest'
import { toast } from '@/platform/overlay'
import { askMenus } from './ordering'
import type { OrderMenu } from './records'

/** Gives what the canteen offers on a day, or says why there is nothing to choose from. */
export function useDayMenus(): (day: string) => Promise<OrderMenu[] | undefined> {
  const latest = useLatest()

  return async day => {
    const answer = await told(latest(askMenus({ start: day, end: day })), tip.error)
    if (!answer) return undefined
    const menus = answer.data?.[0]?.menuList
    if (menus?.length) return menus
    toast('此日暂无报餐菜单')
  }
}
