import { store } from '@/App/store'
import { attempt } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { everybody, levelOf, parents, rangeRules, teachers } from '@/components/recipients/range-rules'
import { schools } from '@/components/recipients/recipient-lists'
import { ranges, type RecipientRules } from '@/components/recipients/use-recipients'

const circleMenu = 2068

/** The classmates' families; the class's teachers always read along. */
export const classMember = 3
const allSchools = 100

/** Whom one's posts may go to. Nothing for those who may only write for themselves. */
export async function circleAudience(
  tellLevel: (level: number) => void,
): Promise<RecipientRules | undefined> {
  const level = await levelOf(circleMenu)
  if (level === undefined) return undefined
  tellLevel(level)
  const { classId, schoolId } = store.userInfo ?? {}
  if (level === classMember) return classId ? classmates() : undefined
  if (level === allSchools) return everySchool
  const rules = rangeRules(level)
  if (level > 0 || schoolId) return rules
  return rules && { ...rules, ranges: [ranges.school], audiences: () => [everybody] }
}

function classmates(): RecipientRules | undefined {
  const ofClass = rangeRules(2)
  return (
    ofClass && { ...ofClass, fields: (chosen, persons) => ({ ...ofClass.fields(chosen, persons), obj: 1 }) }
  )
}

const everySchool: RecipientRules = {
  ranges: [ranges.allSchools, ranges.schools],
  audiences: () => [everybody, teachers, parents],
  askPlaces: ({ range }) => (range === ranges.schools ? attempt(schools(), tip.showNoneMessage) : undefined),
  askPersons: () => undefined,
  offersPersons: () => false,
  fields: ({ audience = everybody, places }) => ({
    schoolIdList: places.length ? places.map(({ schoolId }) => schoolId) : undefined,
    obj: audience.id + 1,
  }),
}
