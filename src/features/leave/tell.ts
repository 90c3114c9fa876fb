import { tip } from '@/common/utils/tip'
import { toast } from '@/platform/overlay'
import { noData, silently } from '@/common/utils/answers'

/** What the lists of requests say when a page brings no rows. */
export const requestsTell = {
  empty: tip.success,
  missing: (text: string) => tip.success(text || noData),
  failed: silently,
}

/** Copies are only for information: nothing is said about them but their end. */
export const copiesTell = {
  empty: () => toast('已到底部啦', { milliseconds: 1500, mask: true }),
  missing: silently,
  refused: silently,
  failed: silently,
}
