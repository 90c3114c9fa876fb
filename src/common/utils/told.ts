import { type ApiResponse, succeeded } from '@/common/api/base-request'
import { toast } from '@/platform/overlay'

/**
 * A call's answer if it is a success. Otherwise the user reads why not, and there is no answer.
 *
 *     const answer = await told(api.getSchoolList<SchoolItem[]>({ noToken: true }))
 *     if (!answer) return
 *
 * `tellRejected` is for pages that tell it differently when the service has said nothing at all.
 */
export async function told<T>(
  call: Promise<ApiResponse<T> | undefined>,
  tell: (text?: string) => unknown = text => toast(text),
  tellRejected = tell,
): Promise<ApiResponse<T> | undefined> {
  try {
    const answer = await call
    if (!answer || succeeded(answer)) return answer
    tell(answer.msg)
  } catch (problem) {
    if (problem instanceof Error) throw problem
    tellRejected(problem as string | undefined)
  }
}
