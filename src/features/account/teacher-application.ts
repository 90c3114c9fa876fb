import { store } from '@/App/store'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { tip } from '@/common/utils/tip'
import { sent } from '@/common/utils/answers'
import { ask, toast } from '@/platform/overlay'

export interface TeacherApplyItem {
  id: Id
  userId: Id
  userName: string
  telephone?: string
  schoolName: string
  scheduleName: string
  gradeName: string
  className: string
  subjectName: string
  /** 1 class teacher, 2 subject teacher. */
  applyType: number
  applyText?: string
  applyDate: string
  /** 1 when the applicant has cancelled it. */
  isType: number
  /** 0 waits, 1 approved, anything else rejected. */
  approvalType: number
  approvalText?: string
  approvalName?: string
}

/** An account without any identity can only see what it applied for itself. */
export function isOwn({ userId }: TeacherApplyItem): boolean {
  const mine = store.userInfo?.userId
  return !mine || String(mine) === String(userId)
}

/** Takes an application back, if the user means it; within `useOnce`. */
export async function cancelApplication({ id }: TeacherApplyItem, message: string): Promise<boolean> {
  if (!(await ask({ title: '提示', content: '是否要取消此条申请？', grave: true }))) return false
  await sent(api.EditIsType({ data: { id }, method: 'post', message }), toast)
  void tip.success('操作成功')
  return true
}
