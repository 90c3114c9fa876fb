import { accessSync, constants } from 'node:fs'
import path from 'node:path'

/** Draws pages, but no window around them, which costs more than the pages. Each is named as its package. */
export const shell = 'chromium-headless-shell'
export const browser = 'chromium'
const alike = { [browser]: ['chromium-browser', 'google-chrome', 'google-chrome-stable'] }

/** The browser named by CHROMIUM, or else the first of these on PATH; undefined when there is none. */
export function findChromium(kinds = [shell, browser]) {
  if (process.env.CHROMIUM) return process.env.CHROMIUM
  const folders = (process.env.PATH ?? '').split(path.delimiter)
  const names = kinds.flatMap(kind => [kind, ...(alike[kind] ?? [])])
  return names.flatMap(name => folders.map(folder => path.join(folder, name))).find(isExecutable)
}

function isExecutable(file) {
  try {
    accessSync(file, constants.X_OK)
    return true
  } catch {
    return false
  }
}
