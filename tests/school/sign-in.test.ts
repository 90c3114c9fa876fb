import { expect } from '@playwright/test'
import { Client, test } from './client'

test('an account signs in, finds its identities in a stable order and signs out', async ({
  server,
  client,
}) => {
  const { parentOfTwo, teacherAndParent, nobody } = server.school.people
  expect(await client.signIn(parentOfTwo, '12345')).toMatchObject({
    code: 0,
    msg: '账号或密码错误',
    data: null,
  })

  await client.signIn(parentOfTwo)
  const first = await client.ask('api-user/getUserRole')
  expect(first.data).toMatchObject([
    { identity: 2, gradeName: '三年级', className: '1班', organizeName: '澄翊实验小学' },
    { identity: 2, gradeName: '一年级', className: '1班' },
  ])
  expect(await client.ask('api-user/getUserRole')).toEqual(first)

  expect(await client.ask('api-user/wxmpLogout')).toMatchObject({ code: 1 })
  expect(await client.ask('api-user/getUserRole')).toMatchObject({ code: 2001, msg: '请先登录' })

  expect(teacherAndParent.identities()).toMatchObject([{ identity: 1 }, { identity: 2 }])
  expect(nobody.identities()).toEqual([])
})

test('only a missing sign-in counts as expired; a role token serves its own account alone', async ({
  server,
  client,
}) => {
  const { classTeacher, parentOfOne, nobody } = server.school.people
  const teachers = 'api-public/getSchoolTeacher'
  expect(await client.ask(teachers)).toMatchObject({ code: 2001 })

  const { token } = await client.as(classTeacher)
  expect(await client.ask(teachers)).toMatchObject({ code: 1 })

  const stranger = new Client(server)
  await stranger.signIn(parentOfOne)
  expect(await stranger.ask(teachers)).toMatchObject({ code: 0, msg: '请先选择身份' })
  stranger.headers.token = token
  expect(await stranger.ask(teachers)).toMatchObject({ code: 0, data: null })

  const newcomer = new Client(server)
  await newcomer.signIn(nobody)
  expect(await newcomer.ask('api-msg/getSysMsg')).toMatchObject({ code: 1, data: { flag: 0, listSize: 0 } })
})
