import { api, type ApiResponse } from '@/common/api/api'
import { quietly, sent } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { type CirclePost, liked } from './posts'

/** Likes a post, or takes the like back. For `useOnce`, as what deletes one. */
export function toggleLike({ id, interactionNum: state }: CirclePost): Promise<void> {
  const message = state === liked ? '取消点赞中' : '点赞中'
  return said(api.AddInteration<string>({ data: { id, state }, method: 'post', message }))
}

export function deletePost({ id }: CirclePost): Promise<void> {
  return said(api.DelCircle<string>({ data: { id }, method: 'post', message: '删除中' }))
}

/** Only a count: nobody waits for it but whoever shows it next. */
export async function countRead({ id }: CirclePost): Promise<void> {
  await quietly(api.ReadCunt({ data: { id }, method: 'post' }))
}

async function said(call: Promise<ApiResponse<string>>): Promise<void> {
  void tip.success((await sent(call)).data)
}
