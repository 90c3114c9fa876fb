import { ref, type Ref } from 'vue'

export interface Player {
  playing: Ref<boolean>
  /** Seconds; 0 until the sound is known. */
  length: Ref<number>
  position: Ref<number>
  play(): void
  pause(): void
  /** Back to the start, silent. */
  stop(): void
  seek(seconds: number): void
  onEnd(listener: () => void): void
  onFail(listener: () => void): void
  /** Ends the sound for good; a page calls it when it closes. */
  close(): void
}

let heard: HTMLAudioElement | undefined

/** Plays one sound. Starting it silences whichever other one is playing. */
export function player(address: string): Player {
  const audio = new Audio()
  audio.preload = 'metadata'
  audio.src = address
  const playing = ref(false)
  const length = ref(0)
  const position = ref(0)

  // Recordings without a stated length report it as infinite until they have been read.
  audio.ondurationchange = () => (length.value = Number.isFinite(audio.duration) ? audio.duration : 0)
  audio.ontimeupdate = () => (position.value = audio.currentTime)
  audio.onplay = () => (playing.value = true)
  audio.onpause = () => (playing.value = false)

  function pause() {
    audio.pause()
  }

  function stop() {
    audio.pause()
    audio.currentTime = 0
    position.value = 0
  }

  return {
    playing,
    length,
    position,
    play() {
      if (heard !== audio) heard?.pause()
      heard = audio
      // Refused or broken sounds report themselves through "error"; a pause during the start is none.
      audio.play().catch(() => (playing.value = false))
    },
    pause,
    stop,
    seek: seconds => void (audio.currentTime = seconds),
    onEnd: listener => audio.addEventListener('ended', listener),
    onFail: listener => audio.addEventListener('error', listener),
    close() {
      stop()
      audio.removeAttribute('src')
      audio.load()
      if (heard === audio) heard = undefined
    },
  }
}
