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

export function localFile(address: string): File | undefined {
  return files.get(address)
}
