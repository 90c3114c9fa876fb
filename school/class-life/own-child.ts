import { type Call, refuse } from '../office/operation'
import type { Directory } from '../records/directory'
import type { Student } from '../records/types'

/** The child that a parent asks about: the one that the page names, else that of the chosen identity. */
export function ownChild({ account, identity, fields }: Call, directory: Directory): Student {
  const id = fields.number('studentId') ?? identity.id
  const children = directory.childrenOf(account)
  return children.find(({ studentId }) => studentId === id) ?? refuse('只能查看自己孩子的内容')
}
