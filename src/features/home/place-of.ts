import type { UserRole } from '@/common/types'
import { classNameOf } from '@/common/utils/class-name'

/** Where somebody belongs: the class that they teach or have a child in, else the school. */
export function classOf(role: UserRole): string {
  return role.className ? classNameOf(role) : role.organizeName
}

/** Names alone don't tell apart whoever teaches at one school and has a child there. */
export function placeOf(role: UserRole): string {
  return [...new Set([classOf(role), role.organizeName])].join(' · ')
}
