import { readInitials } from './initials'

/** Learning to read takes a slow phone half a second, which the screen must not wait for. */
self.onmessage = ({ data: texts }: MessageEvent<string[]>) => {
  self.postMessage(texts.map(readInitials))
}
