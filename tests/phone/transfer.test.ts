/*
 * Checks how files are sent, fetched, opened and cleared away, with the phone's plugins played in
 * the test process. `inShell` leads the page's plugin calls to the handlers given here, and `disk`
 * keeps the written bytes in a map that the tests read directly. Progress goes the other way,
 * through `shell.tell`. A handler may call into the page while its own call is still pending,
 * which is how a transfer is stopped halfway or reports how far it is.
 */
import { expect, test } from './fixture'
import { inShell, type Plugins, Refusal } from './shell'

/** The disk of a phone, as its plugin for files serves it. */
function disk() {
  const files = new Map<string, Buffer>()
  // An object instead of a number, so that whoever took it from `disk` sees later changes.
  const longest = { message: 0 }
  const plugin = {
    mkdir: () => undefined,
    getUri: ({ path }: { path: string }) => ({ uri: `file:///cache/${encodeURI(path)}` }),
    writeFile({ path, data }: { path: string; data: string }) {
      files.set(path, Buffer.from(data, 'base64'))
      return { uri: path }
    },
    appendFile({ path, data }: { path: string; data: string }) {
      longest.message = Math.max(longest.message, data.length)
      // Each piece is decoded by itself before it is joined, so the file comes out right only if
      // the page cuts it at whole bytes.
      files.set(path, Buffer.concat([files.get(path)!, Buffer.from(data, 'base64')]))
    },
    rename({ from, to }: { from: string; to: string }) {
      files.set(to, files.get(from)!)
      files.delete(from)
    },
    deleteFile: ({ path }: { path: string }) => void files.delete(path),
  }
  return { files, longest, plugin: plugin as Plugins[string] }
}

interface Sending {
  url: string
  path: string
  headers: Record<string, string>
}

const url = 'https://school.example/upload'

test('a phone sends a video in pieces, under its Chinese name, and tells how far it is', async ({
  phone,
}) => {
  const { files, longest, plugin } = disk()
  const sent: FormData[] = []
  const shell = await inShell(phone, {
    Filesystem: plugin,
    FileTransfer: {
      async uploadFile({ path, headers, ...to }: Sending) {
        // What lies on the disk is already the whole multipart body. Together with the headers,
        // which name its boundary, `Response` can take it apart into fields again.
        const body = files.get(path)!
        sent.push(await new Response(new Uint8Array(body), { headers }).formData())
        const progress = { type: 'upload', url: to.url, lengthComputable: true, contentLength: body.length }
        // Half of the body gives the 50 in `heard`. The message after it would add 1 / 10, thus a
        // 10, if transfers were told apart by their address alone.
        await shell.tell('FileTransfer', 'progress', { ...progress, bytes: body.length / 2 })
        // Of another file that goes to the same address.
        await shell.tell('FileTransfer', 'progress', { ...progress, contentLength: 10, bytes: 1 })
        // The present body is already in `sent`, so the first call passes with 1 and the second is
        // refused with 2.
        if (sent.length > 1) throw new Refusal('', 'OS-PLUG-FLTR-0010', { httpStatus: 413, body: '太大' })
        return { responseCode: '200', response: '{"code":1}' }
      },
    },
  })

  // The inner function runs in the page and sees nothing of the test's variables, so address and
  // size are handed over as an argument.
  const send = (bytes: number) =>
    phone.evaluate(
      async ({ url, bytes }) => {
        const video = new File([new Uint8Array(bytes).fill(7)], '春游 "一".mp4', { type: 'video/mp4' })
        const heard: number[] = []
        const answer = await window.phone.upload({
          url,
          file: window.phone.keepFile(video),
          fields: { remark: '三年级', ids: [1, 2] },
          onProgress: percent => heard.push(percent),
        })
        return { ...answer, heard }
      },
      { url, bytes },
    )
  expect(await send(4_000_000)).toEqual({ status: 200, text: '{"code":1}', heard: [50] })
  const video = sent[0]!.get('file') as File
  expect([video.name, video.type, video.size]).toEqual(['春游 "一".mp4', 'video/mp4', 4_000_000])
  // A list becomes one field of the same name for each entry, and its numbers become text.
  expect([sent[0]!.get('remark'), sent[0]!.getAll('ids')]).toEqual(['三年级', ['1', '2']])
  // 4,000,000 bytes are more than 5,300,000 characters in base64, so a video appended in a single
  // message would break this limit.
  expect(longest.message).toBeLessThan(5_000_000)

  // A refusal that carries an HTTP status reaches the caller as an answer, not as a failure.
  expect(await send(9)).toMatchObject({ status: 413, text: '太大' })
  // Polled, since the page may have its answer before the file is deleted.
  await expect.poll(() => files.size, 'Nothing stays in the cache').toBe(0)
})

test('a stopped upload ends at once, and its file with it', async ({ phone }) => {
  const { files, plugin } = disk()
  let emptied: () => void
  // The executor runs at once, so `emptied` is set before a handler can call it.
  const transfer = new Promise<void>(ended => (emptied = ended))
  const writeFile = plugin.writeFile!
  await inShell(phone, {
    Filesystem: {
      ...plugin,
      writeFile(options: never) {
        // A write while the file already lies there comes from the stop: the page overwrites what
        // is being sent, and that is what lets the transfer end.
        if (files.size) emptied()
        return writeFile(options)
      },
    },
    FileTransfer: {
      async uploadFile() {
        // Stops the upload from inside the plugin's call, when the transfer is certainly under
        // way.
        await phone.evaluate(() => (window as unknown as { stop: AbortController }).stop.abort())
        await transfer
        throw new Refusal('unexpected end of stream', 'OS-PLUG-FLTR-0011')
      },
    },
  })
  const failure = await phone.evaluate(async url => {
    const stop = new AbortController()
    Object.assign(window, { stop })
    const file = window.phone.keepFile(new File(['abc'], '甲.txt'))
    return window.phone.upload({ url, file, signal: stop.signal }).catch(problem => problem.constructor.name)
  }, url)
  // The name is read from the page as well, so the check holds even if a build shortens class
  // names.
  expect(failure).toBe(await phone.evaluate(() => window.phone.NoAnswer.name))
  await expect.poll(() => files.size).toBe(0)
})

test('a downloaded file opens under its Chinese name, as what it is', async ({ phone }) => {
  const { files, plugin } = disk()
  const opened: object[] = []
  await inShell(phone, {
    Filesystem: plugin,
    FileTransfer: { downloadFile: ({ path }: Sending) => void files.set(path, Buffer.from('%PDF')) },
    FileOpener: { open: (file: object) => void opened.push(file) },
  })
  await phone.evaluate(async url => {
    await window.phone.openFile(await window.phone.download({ url }), '放假/通知.pdf')
  }, url)
  const [filePath] = files.keys()
  // The slash in the wanted name would otherwise make a folder of 放假.
  expect(decodeURI(filePath!)).toMatch(/\/放假_通知\.pdf$/)
  expect(opened).toEqual([{ filePath, contentType: 'application/pdf' }])

  // What somebody has sent is never installed; an edition of the app is.
  await phone.evaluate(async () => {
    await window.phone.openFile(new Blob(['PK']), '作业.apk')
    await window.phone.installPackage(new Blob(['PK']))
  })
  expect(opened.slice(1)).toMatchObject([
    { contentType: 'application/octet-stream' },
    { contentType: 'application/vnd.android.package-archive' },
  ])
})

test('neither what was opened nor what was photographed is left for the next one', async ({ phone }) => {
  const files = ['CACHE/files/1-1/成绩.pdf', 'EXTERNAL/Pictures/JPEG_20260901_1.jpg', 'CACHE/other']
  await inShell(phone, {
    Filesystem: {
      rmdir({ directory, path }: { directory: string; path: string }) {
        // The slash at the end keeps out folders whose names merely begin the same.
        const inside = files.filter(file => file.startsWith(`${directory}/${path}/`))
        if (!inside.length) throw new Refusal('There is no such folder', 'OS-PLUG-FILE-0008')
        // `inside` is a list of its own, so taking entries out of `files` does not disturb the
        // loop.
        for (const file of inside) files.splice(files.indexOf(file), 1)
      },
    },
  })
  await phone.evaluate(() => window.phone.forgetFiles())
  expect(files).toEqual(['CACHE/other'])
  // Now the plugin refuses, as the folders are empty, and the call has to resolve all the same.
  await phone.evaluate(() => window.phone.forgetFiles())
})

test('nobody waits for ever: requests end after a minute, transfers when nothing moves', async ({
  phone,
}) => {
  const begun: string[] = []
  const never = (name: string) => () => {
    begun.push(name)
    return new Promise(() => {})
  }
  // Before `inShell`, so that the page it loads sets its timers on the test's clock.
  await phone.clock.install()
  const shell = await inShell(phone, {
    CapacitorHttp: { request: never('request') },
    Filesystem: disk().plugin,
    FileTransfer: { downloadFile: never('download') },
  })
  await phone.evaluate(url => {
    const ended: string[] = []
    const { request, download } = window.phone
    Object.assign(window, { ended })
    request({ method: 'post', url }).catch(() => ended.push('request'))
    download({ url }).catch(() => ended.push('download'))
  }, url)
  // Both calls must have reached their plugins before the clock moves, or a timer might not have
  // begun.
  await expect.poll(() => begun.length).toBe(2)
  const ended = () => phone.evaluate(() => (window as unknown as { ended: string[] }).ended)
  await phone.clock.runFor(59_000)
  expect(await ended()).toEqual([])
  // Comes at 59 seconds and starts the download's minute anew, even with a length of -1. At 61
  // seconds only the request has ended; at 121 the download has too, as nothing moved after 59.
  await shell.tell('FileTransfer', 'progress', { type: 'download', url, bytes: 1, contentLength: -1 })
  await phone.clock.runFor(2_000)
  expect(await ended()).toEqual(['request'])
  await phone.clock.runFor(60_000)
  expect(await ended()).toEqual(['request', 'download'])
})
