import { createMp3Encoder } from 'wasm-media-encoders'

/**
 * Turns sound into mp3 while it is being recorded. Says when it is ready, is told the sampling rate, then
 * samples, then "end", and gives the file.
 */
async function start(): Promise<void> {
  const encoder = await createMp3Encoder()
  const parts: Uint8Array<ArrayBuffer>[] = []
  self.onmessage = ({ data }: MessageEvent<number | Float32Array | 'end'>) => {
    if (typeof data === 'number')
      return encoder.configure({ sampleRate: data, outputSampleRate: 16_000, channels: 1, bitrate: 96 })
    // The encoder writes its next part over the last one.
    parts.push(new Uint8Array(data === 'end' ? encoder.finalize() : encoder.encode([data])))
    if (data === 'end') self.postMessage(new Blob(parts, { type: 'audio/mpeg' }))
  }
  self.postMessage('ready')
}

// Only what is reported reaches the page as an error.
start().catch(reportError)
