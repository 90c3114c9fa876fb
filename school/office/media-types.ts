import { extname } from 'node:path'

/** What a browser may show in place. Uploaded files share the origin that gets the tokens, so pages and SVG are not among them. */
const media: Record<string, string> = {
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.png': 'image/png',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.bmp': 'image/bmp',
  '.heic': 'image/heic',
  '.mp3': 'audio/mpeg',
  '.m4a': 'audio/mp4',
  '.aac': 'audio/aac',
  '.wav': 'audio/wav',
  '.ogg': 'audio/ogg',
  '.mp4': 'video/mp4',
  '.mov': 'video/quicktime',
  '.webm': 'video/webm',
  '.pdf': 'application/pdf',
}

const site: Record<string, string> = {
  ...media,
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.map': 'application/json',
  '.txt': 'text/plain; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
}

export const siteType = (path: string) => site[extname(path).toLowerCase()] ?? 'application/octet-stream'

/** The type to serve an upload with; nothing for what may only be downloaded. */
export function uploadType(name: string, claimed: string): string | undefined {
  const extension = extname(name).toLowerCase()
  if (extension) return media[extension]
  return Object.values(media).find(type => type === claimed)
}
