import type { UserRole } from '@/common/types'

/** Where somebody belongs: the class that they teach or have a child in, else the school. */
export function classOf({ gradeName = '', className, organizeName }: UserRole): string {
  return className ? gradeName + className : organizeName
}

/** Names alone don't tell apart whoever teaches at one school and has a child there. */
export function placeOf(role: UserRole): string {
  return [...new Set([classOf(role), role.organizeName])].join(' · ')
}
