const files = new Map<string, File>()

/**
 * Gives a file that the user chose, or the app made, a local address: pages hand it on as a text, show
 * it as `src` and upload it. It lives as long as the app runs.
 */
export function keepFile(file: File): string {
  // What follows the "#" means nothing to the browser and tells pages the name and kind of the file.
  const address = `${URL.createObjectURL(file)}#${encodeURIComponent(file.name)}`
  files.set(address, file)
  return address
}

/** For what the app has made and nobody needs any more. */
export function forgetFile(address: string): void {
  URL.revokeObjectURL(address.replace(/#.*/, ''))
  files.delete(address)
}

export function localFile(address: string): File | undefined {
  return files.get(address)
}

/** The name that people know a file by, whether its address is local or on the net. */
export function fileNameOf(address: string): string {
  const path = address.startsWith('blob:') ? address.replace(/^[^#]*#/, '') : address.replace(/[?#].*$/, '')
  const name = path.slice(path.lastIndexOf('/') + 1)
  try {
    return decodeURIComponent(name)
  } catch {
    return name
  }
}
