import type { Id } from '@/common/types'
import { settings } from '@/settings'
import { badgeName } from './badges'

/** Badges and signs lie on the host of the app's makers, whichever server a school has chosen. */
export function hostPicture(path: string): string {
  return settings.service + path
}

/** One of six, by the number of the grade. */
export function gradePicture(gradeNum: Id): string {
  return hostPicture(`/image/grade/grade${Number(gradeNum) % 6}.png`)
}

export function badgePicture(total: Id | undefined): string | undefined {
  const name = badgeName(Number(total ?? 0))
  return name && hostPicture(`/image/decoration/${name}.png`)
}
