import { showLoading } from '@/platform/overlay'

/** Direct requests don't cover the page themselves. Taps go through a cover without a `mask`. */
export async function covered<T>(text: string, task: Promise<T>, mask = true): Promise<T> {
  const uncover = showLoading(text, mask)
  try {
    return await task
  } finally {
    uncover()
  }
}
