import type { Id } from '@/common/types'

/** Somebody who brings and fetches a child. */
export interface PickUpPerson {
  id: Id
  /** 1 for the child's main account. */
  type?: number | string
  relationship?: string
  telephone?: string
  image?: string
}

export const unknownPerson = '/static/img/aratar-normal.png'

/** The picture beside a child's name: 0 is a boy. */
export const childPicture = (gender: number | string | undefined) =>
  `/pages_kindergarten/static/img/${Number(gender) === 0 ? 'boy' : 'girl'}.png`
