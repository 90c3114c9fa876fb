import { reactive, ref, shallowRef } from 'vue'
import { location_tool } from '@/common/utils/location_tool'
import { tip } from '@/common/utils/tip'
import { followPosition } from '@/platform/place'
import { usePage } from '@/platform/screen'
import { addressAt } from './address'
import type { Point } from './range'

const failed = '定位失败'

/**
 * Where the phone is, as long as somebody wants to know and looks. What it knew before the page was
 * covered is forgotten: the user may have walked on since.
 */
export function useWhereabouts(isInside: (point: Point | undefined) => boolean) {
  const page = usePage()
  const position = shallowRef<Point>()
  const address = ref<string>()
  const locationMsg = ref('检测定位中')
  let stop = () => {}
  let journey = 0
  /** Addresses may come in another order than they were asked for. */
  let asked = 0
  let known = 0

  function end(): void {
    journey++
    stop()
    stop = () => {}
  }

  async function follow(): Promise<void> {
    if (page.closed) return
    end()
    const mine = journey
    locationMsg.value = '检测定位中'
    const refusal = await location_tool.checkLocationIsOpen().catch(reasonOf)
    if (mine !== journey) return
    if (refusal !== undefined) return void (locationMsg.value = refusal)
    stop = followPosition(
      point => void arrive(point, mine),
      () => fail(mine),
    )
    locationMsg.value = isInside(position.value) ? '异常' : '打卡'
  }

  async function arrive(point: Point, mine = journey): Promise<void> {
    position.value = point
    if (locationMsg.value === failed) locationMsg.value = '打卡'
    const question = ++asked
    const found = await addressAt(point)
    if (!found || mine !== journey || question < known) return
    known = question
    address.value = found
  }

  /** A phone that loses its place for a moment finds it again by itself. */
  function fail(mine: number): void {
    if (mine !== journey || position.value || locationMsg.value === failed) return
    locationMsg.value = failed
    tip.error(failed)
  }

  page.onHide(() => {
    end()
    position.value = address.value = undefined
  })
  page.onClose(end)

  return reactive({ position, address, locationMsg, follow, arrive, end })
}

function reasonOf(reason: unknown): string {
  return (typeof reason === 'string' && reason) || '定位错误'
}
