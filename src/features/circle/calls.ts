import { api, type ApiResponse, succeeded } from '@/common/api/api'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import { type CirclePost, liked } from './posts'

/** Likes a post, or takes the like back; `false` when nothing has changed. */
export async function toggleLike({ id, interactionNum: state }: CirclePost): Promise<boolean> {
  const message = state === liked ? '取消点赞中' : '点赞中'
  return done(api.AddInteration<string>({ data: { id, state }, method: 'post', message }))
}

/** `false` when the post is still there. */
export function deletePost({ id }: CirclePost): Promise<boolean> {
  return done(api.DelCircle<string>({ data: { id }, method: 'post', message: '删除中' }))
}

/** Only a count: nobody waits for it. */
export function countRead({ id }: CirclePost): void {
  api.ReadCunt({ data: { id }, method: 'post' }).catch(() => undefined)
}

async function done(call: Promise<ApiResponse<string>>): Promise<boolean> {
  const answer = await told(call, tip.error)
  if (answer) void tip.success(answer.data)
  return Boolean(answer)
}

/** An answer that brings posts up to date where they stand: what goes wrong has no text, so nobody is told. */
export async function unsaid<T>(call: Promise<ApiResponse<T>>): Promise<ApiResponse<T>> {
  const answer = await call.catch(() => {
    throw undefined
  })
  return succeeded(answer) ? answer : { ...answer, msg: '' }
}
