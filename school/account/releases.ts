import { readFileSync } from 'node:fs'
import type { Office } from '../office/office'
import type { Operations } from '../office/operation'

interface Release {
  /** "android", "ios", or a phone brand in lower case. */
  system_type: string
  current_version: string
  /** Older editions must be updated. */
  force_version: string
  app_package_url: string
}

const { version } = JSON.parse(readFileSync(new URL('../../package.json', import.meta.url), 'utf8')) as {
  version: string
}

const packageSize = 256 * 1024

/** Editions of the app for phones. At first everybody has the newest. */
export class Releases {
  #releases: Release[] = [
    { system_type: 'android', current_version: version, force_version: '', app_package_url: '' },
  ]

  constructor(private readonly office: Office) {}

  /** Puts a package up for download. `force`: older editions stop working. */
  publish(newest: string, { force = false } = {}): Release {
    const type = 'application/vnd.android.package-archive'
    const file = { name: `chengyi-campus-${newest}.apk`, type, bytes: Buffer.alloc(packageSize) }
    const { fileUrl } = this.office.attachments.add(this.office.people.head, file)
    const release = {
      system_type: 'android',
      current_version: newest,
      force_version: force ? newest : '',
      app_package_url: fileUrl,
    }
    this.#releases = [release]
    return release
  }

  readonly operations: Operations = {
    'api-public/forceUpgrade': ({ account }) => account && this.#releases,
  }
}
