import { quiet } from '@/platform/overlay'
import { pages } from '@/platform/screen'

/** Whether home is the page in front, with none below it. */
export function homeStandsAlone(): boolean {
  const open = pages()
  return open.length === 1 && open[0]!.route === 'pages/tab/index/index'
}

/**
 * For questions that nobody has called for: settles when nothing lies over the pages any more. False
 * when the user is elsewhere by then; home asks again whenever they return.
 */
export async function isAtHome(): Promise<boolean> {
  await quiet()
  return homeStandsAlone()
}
