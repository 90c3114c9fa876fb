import { School } from './school'
import { leaveTalks } from './seed/talks'
import { leaveWork } from './seed/waiting'
import { startServer, type SchoolServer, type ServerOptions } from './server'

const guests: [telephone: string, who: string][] = [
  ['10000000001', '三年级1班班主任，教数学'],
  ['10000000002', '三年级年级组长，三年级2班班主任'],
  ['10000000003', '校长'],
  ['10000000004', '任课教师，没有自己的班级'],
  ['10000000011', '两个孩子的家长'],
  ['10000000012', '一个孩子的家长'],
  ['10000000021', '既是教师也是家长'],
  ['10000000031', '幼儿园教师'],
  ['10000000032', '幼儿园家长'],
  ['10000000099', '还没有身份的账号'],
]

/** A school in the middle of its day: people have written to each other, and work waits for somebody. */
export function openToVisitors(options: Omit<ServerOptions, 'school'>): Promise<SchoolServer> {
  const school = new School()
  leaveTalks(school)
  leaveWork(school)
  return startServer({ ...options, school })
}

/** Tells them where it is and how to come in. */
export function greet({ school, url }: Pick<SchoolServer, 'school' | 'url'>): void {
  console.log(`澄翊智慧校园 ${url}`)
  console.log('密码都是 123456：')
  for (const [telephone, who] of guests) console.log(`  ${telephone}  ${who}`)
  console.log(`新注册的家长可以绑定${newChild(school)}`)
}

/** Somebody whom a visitor who registers can be a parent of. */
function newChild({ directory }: School): string {
  const bound = new Set(directory.guardians.map(({ student }) => student))
  const child = directory.students.find(student => !bound.has(student))!
  const { gradeName, className, schoolId } = directory.class(child.classId)!
  return `${directory.school(schoolId)!.organizeName}${gradeName}${className}的${child.userName}`
}
