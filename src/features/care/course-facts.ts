import IconPeople from '~icons/ph/users-three'
import IconPlace from '~icons/ph/map-pin'
import IconLessons from '~icons/ph/books'
import IconGrades from '~icons/ph/student'
import IconTime from '~icons/ph/clock'

interface Facts {
  allNum?: number | string | null
  grades: readonly string[]
  addr?: string | null
  limitNum?: number | string | null
  time: string
}

/** As families and teachers read them. */
export function courseFacts({ allNum, grades, addr, limitNum, time }: Facts) {
  return [
    { icon: IconLessons, text: `总课时数：${allNum || ''}` },
    { icon: IconGrades, text: '适龄年级：', tags: grades },
    { icon: IconPlace, text: `授课地址：${addr ?? ''}` },
    { icon: IconPeople, text: `开班人数：${limitNum ?? 0}人` },
    { icon: IconTime, text: `上课时间：${time}` },
  ]
}
