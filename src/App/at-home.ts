import { quiet } from '@/platform/overlay'
import { pages } from '@/platform/screen'

/**
 * For questions that nobody has called for: settles when nothing lies over the pages any more. False
 * when the user is elsewhere by then; home asks again whenever they return.
 */
export async function isAtHome(): Promise<boolean> {
  await quiet()
  const open = pages()
  return open.length === 1 && open[0]!.route === 'pages/tab/index/index'
}
