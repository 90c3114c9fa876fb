/*
 * Runs the app's phone layer in a page while functions in the test play the system's plugins.
 * inShell puts these in place, phone.evaluate calls the app through window.phone, and variables
 * out here record what the plugins were asked or decide what they answer next. Work that reaches a
 * plugin after the call has returned is polled for. The tests cover the back key, the bar styles,
 * storage, location and payment.
 */
import { expect, test } from './fixture'
import { inShell, Refusal } from './shell'

/** As the plugin for the keychain hands it on. */
interface Item {
  prefixedKey: string
  data: string
  access: number
}

test('the back key leaves page by page, and then the app', async ({ phone }) => {
  let left = 0
  const shell = await inShell(phone, { App: { exitApp: () => void left++ } })
  await phone.evaluate(async () => {
    // The key is tied to the app's own way back, so one press closes the second page and only the
    // next, on the first page, reaches exitApp.
    await window.phone.onBackKey(window.phone.systemBack)
    await window.phone.open('/pages/common_pages/previewMedias')
  })
  const front = phone.locator('section.page.top')
  await expect(front).toContainText('第二页')
  await shell.tell('App', 'backButton', {})
  await expect(front).toContainText('第一页')
  expect(left).toBe(0)
  await shell.tell('App', 'backButton', {})
  await expect.poll(() => left).toBe(1)
})

test('the phone’s own signs are written as the title of the page in front', async ({ phone }) => {
  const styles: unknown[] = []
  await inShell(phone, { SystemBars: { setStyle: (style: unknown) => void styles.push(style) } })
  const bar = 'StatusBar'
  // Where the page does not reach below them, they stand on a pale strip.
  await expect.poll(() => styles).toEqual([{ bar, style: 'LIGHT' }])
  // With room reserved at the top the page reaches below the signs, and from here its own title
  // decides their style.
  await phone.evaluate(() => document.documentElement.style.setProperty('--safe-top', '24px'))
  await phone.evaluate(() => window.phone.open('/pages/common_pages/previewMedias'))
  await expect.poll(() => styles.at(-1)).toEqual({ bar, style: 'LIGHT' })
  await phone.evaluate(() => window.phone.systemBack())
  // The first page, which had LIGHT while there was no inset, now asks for DARK. In Capacitor,
  // LIGHT means dark signs for a pale ground.
  await expect.poll(() => styles.at(-1)).toEqual({ bar, style: 'DARK' })
})

/** The system's preferences, as their plugin serves them. */
const preferences = (kept: Map<string, string>) => ({
  keys: () => ({ keys: [...kept.keys()] }),
  // Only a missing key gives null; an entry with empty text comes back as it is.
  get: ({ key }: { key: string }) => ({ value: kept.get(key) ?? null }),
  set: ({ key, value }: { key: string; value: string }) => void kept.set(key, value),
  remove: ({ key }: { key: string }) => void kept.delete(key),
  clear: () => kept.clear(),
})

test('what the app keeps lies in the system’s preferences, and is there at the next start', async ({
  phone,
}) => {
  // Values are kept as JSON, hence the quotes inside the text.
  const kept = new Map([['clientid', '"phone 1"']])
  await inShell(phone, { Preferences: preferences(kept) })
  const read = await phone.evaluate(async () => {
    const { openStorage, storage } = window.phone
    // get answers at once while the plugin answers later, so the storage has to be opened before
    // anything is read.
    await openStorage()
    storage.set('talk', { text: '明天见' })
    const found = storage.get('clientid')
    storage.remove('clientid')
    return [found, storage.get('talk')]
  })
  expect(read).toEqual(['phone 1', { text: '明天见' }])
  await expect.poll(() => [...kept]).toEqual([['talk', '{"text":"明天见"}']])
})

test('no backup of an iPhone holds the sign-in, and none is lost to a keychain that can’t be read', async ({
  phone,
}) => {
  // As an earlier edition has left it.
  const backedUp = new Map([['token', '"t1"']])
  const keychain = new Map<string, string>()
  let isLocked = false
  // Writing and removing fail loudly while the keychain is locked, whereas reading just finds
  // nothing.
  const unlocked = () => {
    if (isLocked) throw new Refusal('An OS error occurred (-25308)', 'osError')
    return keychain
  }
  await inShell(
    phone,
    {
      Preferences: preferences(backedUp),
      SecureStorage: {
        // The system does not tell a locked item from none.
        internalGetItem: ({ prefixedKey }: Item) => ({
          data: (!isLocked && keychain.get(prefixedKey)) || null,
        }),
        internalSetItem({ prefixedKey, data, access }: Item) {
          expect(access, 'Only for this device').toBe(3)
          unlocked().set(prefixedKey, data)
        },
        internalRemoveItem: ({ prefixedKey }: Item) => ({ success: unlocked().delete(prefixedKey) }),
      },
    },
    'ios',
  )
  const start = async () => {
    // The reload drops what the page had in memory, so whatever is read next comes from the two
    // maps.
    await phone.reload()
    await phone.waitForFunction(() => 'phone' in window)
    return phone.evaluate(async () => {
      await window.phone.openStorage()
      return ['token', 'account'].map(key => window.phone.storage.get(key))
    })
  }
  const signInAs = (account: string) =>
    phone.evaluate(account => {
      const { storage } = window.phone
      // Both calls go out without waiting, and the new account has to win over the removal before
      // it.
      storage.remove('account')
      storage.set('account', account)
    }, account)

  expect(await start()).toEqual(['t1', undefined])
  await signInAs('10000000001')
  // The sign-in has moved to the keychain. The keys stay in the preferences, but without the
  // values.
  await expect
    .poll(() => [...backedUp])
    .toEqual([
      ['token', ''],
      ['account', ''],
    ])
  expect(await start()).toEqual(['t1', '10000000001'])

  isLocked = true
  expect(await start()).toEqual([undefined, undefined])
  await signInAs('10000000002')
  // The keychain refuses the new account, so it rests in the preferences until a later start can
  // move it.
  await expect.poll(() => backedUp.get('account')).toBe('"10000000002"')
  isLocked = false
  // The token was not lost while it could not be read, and the newer account from the preferences
  // beats the older one still in the keychain.
  expect(await start()).toEqual(['t1', '10000000002'])
  await expect.poll(() => backedUp.get('account')).toBe('')

  // Whoever deletes the app is signed out, and so is another phone with this one's backup.
  const backup = [...backedUp]
  backedUp.clear()
  // The keychain still holds both values here, but without their keys in the preferences they must
  // not count.
  expect(await start()).toEqual([undefined, undefined])
  backup.forEach(([key, text]) => backedUp.set(key, text))
  keychain.clear()
  // The reverse case: the keys are back from the backup, but this keychain has nothing to go with
  // them.
  expect(await start()).toEqual([undefined, undefined])
})

test('a place comes from the system in the coordinates of Chinese maps; a refusal is told for good', async ({
  phone,
}) => {
  let location = 'granted'
  await inShell(phone, {
    Geolocation: {
      requestPermissions: () => ({ location }),
      getCurrentPosition: () => ({ coords: { longitude: 116.404, latitude: 39.915, accuracy: 12 } }),
    },
  })
  const ask = () => phone.evaluate(() => window.phone.askRight('ACCESS_FINE_LOCATION'))
  expect(await ask()).toBe(1)
  const place = await phone.evaluate(() => window.phone.position())
  // The system's 116.404 has to come out about 0.006 degrees further east. The check allows
  // 0.00005, so an unconverted value would fail.
  expect(place.longitude).toBeCloseTo(116.41024, 4)
  location = 'denied'
  expect(await ask()).toBe(-1)
})

test('a payment ends as WeChat says, or unknown when the user comes back without its word', async ({
  phone,
}) => {
  const sent: unknown[] = []
  // Looked up anew at each request, so a test step can swap the answer between payments.
  let answer: () => unknown = () => ({})
  // WeChat counts as installed only after initialize has run, so a provider can't be offered
  // before configureWechat.
  let installed = false
  await inShell(phone, {
    CapacitorWechat: {
      initialize: () => void (installed = true),
      isInstalled: () => ({ installed }),
      sendPaymentRequest(order: unknown) {
        sent.push(order)
        return answer()
      },
    },
  })
  const pay = () =>
    phone.evaluate(() =>
      window.phone.pay({
        appid: 'wx12',
        partnerid: '19',
        prepayid: 'wx20',
        package: 'Sign=WXPay',
        noncestr: 'a',
        timestamp: 1798761600,
        sign: 'S',
      }),
    )
  // A build without its settings says so to whoever wants to pay.
  expect(await phone.evaluate(() => window.phone.whyNoPayment())).toContain('VITE_WECHAT_APP_ID')
  await phone.evaluate(() => window.phone.configureWechat({ appId: 'wx12' }))
  expect(await phone.evaluate(() => window.phone.paymentProviders())).toEqual(['wxpay'])
  expect(await pay()).toBe('paid')
  // The order arrives with the plugin's spelling of its fields, and the timestamp has turned from
  // a number into text.
  expect(sent).toEqual([
    expect.objectContaining({ partnerId: '19', prepayId: 'wx20', timeStamp: '1798761600', sign: 'S' }),
  ])
  // The code tells the two refusals apart: -2 is the user's own cancelling, -1 a failure.
  answer = () => Promise.reject(new Refusal('User canceled', '-2'))
  expect(await pay()).toBe('cancelled')
  answer = () => Promise.reject(new Refusal('sign error', '-1'))
  expect(await pay()).toBe('failed')
  // This answer never comes, so something other than WeChat has to end the payment.
  answer = () => new Promise(() => {})
  const outcome = pay()
  // Three payments went before, so the fourth entry shows that this request is out. The return
  // must not be signalled earlier, or there would be no payment waiting for it.
  await expect.poll(() => sent.length).toBe(4)
  // The page is visible when the event fires, which looks to the app like the user coming back.
  await phone.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  expect(await outcome).toBe('unknown')
})
