import type { Office } from '../office/office'
import type { Identity } from '../records/types'

interface FirstRedemption {
  buyer: Identity
  name: string
  minutesAgo: number
  /** 1 by courier, 2 fetched. */
  redeemType: 1 | 2
}

const day = 24 * 60

/** Oldest first. Those whom visitors sign in as have one of each kind; the last has not left yet. */
export function firstRedemptions({ people, directory }: Office): FirstRedemption[] {
  const { classTeacher, parentOfTwo, parentOfOne } = people
  const [teacher] = classTeacher.identities()
  const [child] = parentOfTwo.identities()
  const visitors = new Set(Object.values(people).map(({ userId }) => userId))
  const others = directory.classes.flatMap(place =>
    [directory.holders('subjectTeacher', place), directory.parentsOf(place)].flatMap(all =>
      all.filter(({ userId }) => !visitors.has(userId)).slice(0, 2),
    ),
  )
  const things = ['保温水杯', '薄荷种植盒', '遮阳空顶帽', '错题本']
  return [
    ...others.map((buyer, index) => ({
      buyer,
      name: things[index % things.length],
      minutesAgo: (30 - index) * day,
      redeemType: 1 as const,
    })),
    { buyer: parentOfOne.identities()[0], name: '洞洞铅笔六支装', minutesAgo: 9 * day, redeemType: 1 },
    { buyer: teacher, name: '薄荷种植盒', minutesAgo: 8 * day, redeemType: 1 },
    { buyer: child, name: '错题本', minutesAgo: 7 * day, redeemType: 1 },
    { buyer: teacher, name: '洞洞铅笔六支装', minutesAgo: 3 * day, redeemType: 2 },
    { buyer: child, name: '洞洞铅笔六支装', minutesAgo: 2 * day, redeemType: 2 },
    { buyer: teacher, name: '错题本', minutesAgo: 20, redeemType: 1 },
  ]
}
