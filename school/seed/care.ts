import type { School } from '../school'

/** An order to pay before midnight, and a lesson that a colleague can't give. */
export function leaveCare(school: School): void {
  const { care, lessonExchange, directory, people } = school
  const [, younger] = directory.guardians.filter(({ account }) => account === people.parentOfTwo)
  const drama = care.courses.find(({ name }) => name === '英语戏剧社')!
  care.register(drama, younger!.student)

  const colleague = directory.staff.find(({ account }) => account === people.classTeacher)!
  const next = drama.lessons.find(({ day }) => day > school.today())
  if (next) lessonExchange.ask(next, colleague)
}
