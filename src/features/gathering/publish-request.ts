import { type ApiResponse, succeeded } from '@/common/api/api'
import type { Id } from '@/common/types'
import { openOverTab } from '@/components/return-to'
import { showLoading } from '@/platform/overlay'
import type { Given, Page } from '@/platform/screen'
import { gathering } from './records'

const readLater = 500

/** Direct requests don't cover the page themselves. */
export async function covered<T>(text: string, call: Promise<ApiResponse<T>>): Promise<ApiResponse<T>> {
  const uncover = showLoading(text)
  try {
    return await call
  } finally {
    uncover()
  }
}

/** The page's own word for a refusal, and why. */
export async function refusedAs<T>(word: string, call: Promise<ApiResponse<T>>): Promise<ApiResponse<T>> {
  const answer = await call
  const msg = [word, answer.msg].filter(Boolean).join('：')
  return succeeded(answer) ? answer : { ...answer, msg }
}

/** Leaves once the success has been read. */
export async function leaveLater(page: Page, count: number): Promise<void> {
  await page.pause(readLater)
  await page.back(count)
}

/** From the editor to the page on which the answers of what is new come in. */
export async function leaveToAnswers(page: Page, id: Id | null | undefined, more?: Given): Promise<void> {
  if (!id) return leaveLater(page, 3)
  const data = { ...more, termId: id, isPublished: false }
  await openOverTab(page, { path: `${gathering}/collection/submitCase`, data }, { wait: readLater })
}
