import { computed, ref, shallowRef } from 'vue'
import { selHome } from '@/App/first-menu'
import { store } from '@/App/store'
import { getBottomMenus } from '@/App/unread'
import { session } from '@/common/api/session'
import { silently, told } from '@/common/utils/answers'
import { toast } from '@/platform/overlay'
import { preload } from '@/platform/screen'
import { entriesFor, type HomeMenu, listIn, type MenuGroup, switchTo } from './menu'

export const noMenu = '暂时没有可用的菜单'
export const menuLost = '加载失败'

/** The menu of whoever is current, and the tabs that go with it. */
export function useHomeMenu() {
  const picture = ref('')
  const groups = shallowRef<MenuGroup[]>()
  const tabs = computed(getBottomMenus)
  /** Why there is no menu. */
  const problem = ref('')

  async function load(): Promise<boolean> {
    const asked = session.tokens()
    const answer = await told(selHome<HomeMenu | null>(), silently, toast)
    // Somebody else is current by now, whose own menu is on its way.
    if (!session.isCurrent(asked)) return false
    const all = listIn(answer?.data?.data).map(group => ({ ...group, menuList: listIn(group.menuList) }))
    problem.value = all.length ? '' : answer ? noMenu : menuLost
    if (problem.value) return false

    switchTo(all)
    picture.value = answer?.data?.headData?.classCode ?? ''
    groups.value = all.map(group => ({ ...group, menuList: entriesFor(store.userInfo, group.menuList) }))
    preload(routes(groups.value))
    return true
  }

  /** Nothing of one identity stays for the next. */
  function clear(): void {
    switchTo([])
    groups.value = undefined
    problem.value = ''
  }

  return { picture, groups, tabs, problem, load, clear }
}

function routes(groups: MenuGroup[]): string[] {
  return groups.flatMap(({ menuList }) => menuList.map(({ path }) => (path ?? '').split('?')[0]!.slice(1)))
}
