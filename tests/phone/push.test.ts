/*
 * Tests push messages on both ways in: the web page, which holds a stream open to a local HTTP
 * server, and the phone, where inShell provides fake plugins and tells their events. Handlers in
 * the page collect what they hear in an array on window, because a callback there can not reach
 * Node's variables; the test reads that array back. Delivery is asynchronous, so most results are
 * polled rather than read once.
 */
import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect, test } from './fixture'
import { inShell } from './shell'

/** A push service that is away at first: whoever stands in for it answers 502. */
async function startService() {
  const asked: string[] = []
  const streams: ServerResponse[] = []
  const server = createServer((request, response) => {
    asked.push(request.url ?? '')
    // The server has a port of its own and so another origin; without this header the browser
    // would withhold its answers from the page.
    response.setHeader('access-control-allow-origin', '*')
    // The request is recorded first, so a length of 1 means the very first one. Each later request
    // gets a stream that stays open.
    if (asked.length === 1) return response.writeHead(502).end()
    response.writeHead(200, { 'content-type': 'text/event-stream' })
    // An empty line is no message in an event stream, but it sends the headers off at once.
    response.write('\n')
    streams.push(response)
  })
  // Port 0 lets the system choose a free one, which is read from the server afterwards.
  await new Promise<void>(ready => server.listen(0, '127.0.0.1', ready))
  return {
    asked,
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}/push`,
    // The blank line ends the event. The text has to be a single line, since only its first line
    // would carry the data prefix.
    send: (text: string) => streams.forEach(stream => stream.write(`data: ${text}\n\n`)),
    connected: () => streams.length,
    close() {
      // The streams never end by themselves and would keep close from finishing.
      server.closeAllConnections()
      server.close()
    },
  }
}

test('a message arrives after the service was away, and a tap on it reaches the app', async ({ phone }) => {
  const service = await startService()
  // Installed before push is configured, so that the timer for the next attempt runs on the fake
  // clock.
  await phone.clock.install()
  const id = await phone.evaluate(async address => {
    const heard: string[] = []
    Object.assign(window, { heard })
    window.phone.configurePush(address)
    window.phone.listenForPush({
      arrived: ({ payload }) => heard.push(`arrived ${JSON.stringify(payload)}`),
      tapped: ({ payload }) => heard.push(`tapped ${JSON.stringify(payload)}`),
    })
    await window.phone.keepClientId()
    return window.phone.storage.get('clientid')
  }, service.address)
  await expect.poll(() => service.asked.length).toBe(1)
  // Each try moves the page's clock on by five seconds, but the connection itself takes real time,
  // hence the repetition.
  await expect(async () => {
    await phone.clock.runFor(5_000)
    expect(service.connected()).toBe(1)
  }).toPass()
  // The second attempt uses the same id as the first.
  expect(service.asked).toEqual([`/push?cid=${id}`, `/push?cid=${id}`])

  // Text that can not be parsed arrives as a plain string, which is why the expected entry has
  // quotation marks around it.
  service.send('不是 JSON')
  const payload = '{"title":"班级通知","content":"明天<b>春游</b>","openPage":"/pages/a"}'
  service.send(payload)
  // The tags must show as literal text; rendered as markup they would vanish from the text and the
  // filter would find nothing.
  await phone.getByRole('alert').filter({ hasText: '明天<b>春游</b>' }).tap()
  await expect(phone.getByRole('alert')).toHaveCount(0)
  expect(await phone.evaluate(() => (window as unknown as { heard: string[] }).heard)).toEqual([
    'arrived "不是 JSON"',
    `arrived ${payload}`,
    `tapped ${payload}`,
  ])

  // The service knows the phone by this name: a restart must not change it.
  await phone.reload()
  await phone.waitForFunction(() => 'phone' in window)
  await phone.evaluate(() => window.phone.keepClientId())
  expect(await phone.evaluate(() => window.phone.storage.get('clientid'))).toBe(id)
  service.close()
})

test('a phone keeps its name with the push service, also a renewed one; without a service it does without', async ({
  phone,
}) => {
  const asked: string[] = []
  const plugin = (name: string) => [name, () => void asked.push(name)] as const
  const shell = await inShell(phone, {
    PushNotifications: Object.fromEntries(['requestPermissions', 'register'].map(plugin)),
  })
  const keep = () => phone.evaluate(() => window.phone.keepClientId())
  const kept = () => phone.evaluate(() => window.phone.storage.get('clientid'))
  await keep()
  expect(asked, 'Asked without a service, the plugin ends the app').toEqual([])

  await phone.evaluate(() => Object.assign(window, { hasPushService: true }))
  await keep()
  await shell.tell('PushNotifications', 'registration', { value: 'first' })
  await expect.poll(kept).toBe('first')
  await keep()
  await shell.tell('PushNotifications', 'registration', { value: 'renewed' })
  await expect.poll(kept).toBe('renewed')
  // Permission is requested once, while registration runs again on the second call and so can
  // bring a renewed name.
  expect(asked).toEqual(['requestPermissions', 'register', 'register'])
})

test('a phone hands on what arrives and what is tapped; a number on the icon asks for no right', async ({
  phone,
}) => {
  let display = 'prompt'
  const numbers: number[] = []
  const shell = await inShell(phone, {
    PushNotifications: {},
    LocalNotifications: {},
    Badge: {
      // Reads the variable at the time of the call, so assigning it later changes the plugin's
      // answer.
      checkPermissions: () => ({ display }),
      set: ({ count }: { count: number }) => void numbers.push(count),
    },
  })
  await phone.evaluate(() => {
    const heard: string[] = []
    Object.assign(window, { heard })
    window.phone.listenForPush({
      arrived: message => heard.push(`arrived ${JSON.stringify(message)}`),
      tapped: message => heard.push(`tapped ${JSON.stringify(message)}`),
    })
  })
  const payload = { openPage: '/pages/a' }
  const message = JSON.stringify({ payload, type: 'receive' })
  const heard = () => phone.evaluate(() => (window as unknown as { heard: string[] }).heard)
  // The event is told again until a listener has heard it. It may therefore be recorded more than
  // once, so only its presence is checked.
  await expect(async () => {
    await shell.tell('PushNotifications', 'pushNotificationActionPerformed', {
      notification: { data: payload },
    })
    expect(await heard()).toContain(`tapped ${message}`)
  }).toPass()
  await shell.tell('PushNotifications', 'pushNotificationReceived', { data: payload })
  await shell.tell('LocalNotifications', 'localNotificationReceived', { extra: { payload } })
  await expect.poll(heard).toContain(`arrived ${JSON.stringify({ payload, type: 'local' })}`)
  expect(await heard()).toContain(`arrived ${message}`)

  await phone.evaluate(() => window.phone.badge(1))
  display = 'granted'
  await phone.evaluate(() => window.phone.badge(2))
  // The first number was dropped because the right was still undecided.
  expect(numbers).toEqual([2])
})
