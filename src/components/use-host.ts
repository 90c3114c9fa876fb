import { toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'

/**
 * For a page that was opened to bring something back. Gives what hands it to the page below:
 *
 *     const hand = useHost<PersonPickerHost>('selctedCallBack')
 *     if (await page.back()) hand(host => host.selctedCallBack(true, sections))
 *
 * After a reload of the browser the page below has forgotten its question. The user hears so at once,
 * and again should they choose all the same.
 */
export function useHost<T>(method: keyof T): (call: (host: T) => unknown) => void {
  const host = usePage().below<T>()
  const knows = Boolean(host && method in host)
  const say = () => toast('页面已刷新，这里的内容带不回上一页，请返回后重新进入', { milliseconds: 3000 })
  if (!knows) say()
  return call => (knows ? call(host as T) : say())
}
