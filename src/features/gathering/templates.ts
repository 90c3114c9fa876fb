import { store } from '@/App/store'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { gathering } from './records'

export interface FormTemplate {
  id: Id
  name: string
}

export const templatePages = {
  editor: `${gathering}/creation/Createfeedback`,
  chooser: `${gathering}/creation/addhomework`,
} as const

/** The templates of a category, `name` finds some of them. */
export function askTemplates(type: Id | undefined, name?: string) {
  const data = { type, createBy: store.userInfo?.id, name: name || undefined }
  return api.typelist<FormTemplate[] | null>({ method: 'get', data, message: '获取数据中' })
}
