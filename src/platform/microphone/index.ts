import { capture, captureFailure, release } from '../capture'
import { takeTurn } from '../sound'
import earAddress from './ear.worklet?worker&url'

export interface Listener {
  /** Some ten times a second: the length so far in seconds, and how loud it is, 0 to 1. */
  onSound(seconds: number, level: number): void
  /** A call, another app or another sound has taken the turn: nothing more is heard. */
  onInterrupted(): void
}

export interface Recording {
  /** Turns the microphone off and gives what it heard as mp3: 16,000 Hz, one channel, 96,000 bit/s. */
  end(): Promise<Blob>
  /** Turns it off and forgets what it heard. */
  drop(): void
}

const patience = 10_000
/** People let go with the last syllable still on their lips. */
const lastSyllable = 150

/**
 * Turns the microphone on and settles with the first sound. Fails with the reason in words. The encoder
 * comes with the first recording.
 */
export async function record({ onSound, onInterrupted }: Listener): Promise<Recording> {
  // Before anything is waited for: some phones let sound begin only with a tap.
  const context = new AudioContext()
  const encoder = new Worker(new URL('./mp3.worker.ts', import.meta.url), { type: 'module' })
  const loaded = Promise.all([answerOf(encoder), context.audioWorklet.addModule(earAddress)]).then(
    () => true,
    () => false,
  )
  const endings: (() => unknown)[] = [() => context.close()]

  function silence() {
    endings.splice(0).forEach(end => end())
  }

  function drop() {
    silence()
    encoder.terminate()
  }

  try {
    const stream = await capture({ audio: true })
    endings.push(() => release(stream))
    if (!(await loaded)) throw new Error('录音功能没有加载成功，请检查网络')
    const ear = new AudioWorkletNode(context, 'ear', { channelCount: 1, channelCountMode: 'explicit' })
    endings.push(() => ear.port.close())
    encoder.postMessage(context.sampleRate)
    let length = 0
    const begun = firstMessage(ear.port, ({ data: samples }: MessageEvent<Float32Array>) => {
      length += samples.length / context.sampleRate
      onSound(length, loudest(samples))
      encoder.postMessage(samples, [samples.buffer])
    })
    // What leads nowhere is not asked for its sound; the ear lets none through.
    context.createMediaStreamSource(stream).connect(ear).connect(context.destination)
    for (const track of stream.getTracks()) track.onended = track.onmute = onInterrupted
    endings.push(takeTurn(onInterrupted), keepAwake())
    void context.resume()
    await begun
  } catch (problem) {
    drop()
    throw new Error(captureFailure(problem), { cause: problem })
  }

  return {
    drop,
    async end() {
      await new Promise(passed => setTimeout(passed, lastSyllable))
      silence()
      encoder.postMessage('end')
      return answerOf<Blob>(encoder).finally(() => encoder.terminate())
    },
  }
}

function answerOf<T>(worker: Worker): Promise<T> {
  return new Promise((settled, failed) => {
    worker.onmessage = ({ data }: MessageEvent<T>) => settled(data)
    worker.onerror = failed
  })
}

/** Listens from now on, and settles with the first message. */
function firstMessage<T>(port: MessagePort, listener: (message: MessageEvent<T>) => void): Promise<void> {
  return new Promise((settled, failed) => {
    const silent = setTimeout(() => failed(new Error('麦克风没有声音')), patience)
    port.onmessage = message => {
      clearTimeout(silent)
      listener(message)
      settled()
    }
  })
}

function loudest(samples: Float32Array): number {
  return samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0)
}

/** Ten minutes without a touch: the phone would lock itself, and take the microphone away. */
function keepAwake(): () => void {
  const awake = navigator.wakeLock?.request('screen').catch(() => undefined)
  return () => void awake?.then(lock => lock?.release())
}
