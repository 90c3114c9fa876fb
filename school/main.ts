import { fileURLToPath } from 'node:url'
import { School } from './school'
import { leaveTalks } from './seed/talks'
import { leaveWork } from './seed/waiting'
import { startServer } from './server'

const port = Number(process.env.PORT ?? 5173)
const host = process.env.HOST ?? '127.0.0.1'
const site = fileURLToPath(new URL('../dist', import.meta.url))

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

try {
  const school = new School()
  leaveTalks(school)
  leaveWork(school)
  const server = await startServer({ port, host, site, school })
  console.log(`澄翊智慧校园 ${server.url}`)
  console.log('密码都是 123456：')
  for (const [telephone, who] of guests) console.log(`  ${telephone}  ${who}`)
  console.log(`新注册的家长可以绑定${newChild(school)}`)

  const end = () => void server.close().then(() => process.exit(0))
  process.once('SIGINT', end).once('SIGTERM', end)
} catch (error) {
  const busy = (error as NodeJS.ErrnoException).code === 'EADDRINUSE'
  console.error(busy ? `端口 ${port} 已被占用，请用 PORT=其他端口 npm start 启动。` : error)
  process.exit(1)
}

/** Somebody whom a visitor who registers can be a parent of. */
function newChild({ directory }: School): string {
  const bound = new Set(directory.guardians.map(({ student }) => student))
  const child = directory.students.find(student => !bound.has(student))!
  const { gradeName, className, schoolId } = directory.class(child.classId)!
  return `${directory.school(schoolId)!.organizeName}${gradeName}${className}的${child.userName}`
}
