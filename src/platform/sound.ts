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

let giveUpCurrent: (() => void) | undefined

/**
 * One thing at a time is heard, or hears: a sound, a video, the microphone. Whoever begins takes the turn
 * and so ends the other. Gives what hands the turn back.
 */
export function takeTurn(giveUp: () => void): () => void {
  const before = giveUpCurrent
  giveUpCurrent = giveUp
  if (before !== giveUp) before?.()
  return () => {
    if (giveUpCurrent === giveUp) giveUpCurrent = undefined
  }
}

/** Plays one sound. Another one that begins puts it back to its start. */
export function player(address: string): Player {
  const audio = new Audio()
  audio.preload = 'metadata'
  audio.src = address
  const playing = ref(false)
  const length = ref(0)
  const position = ref(0)
  let handBack = () => {}

  // Recordings without a stated length report it as infinite until they have been read.
  audio.ondurationchange = () => (length.value = Number.isFinite(audio.duration) ? audio.duration : 0)
  audio.ontimeupdate = () => (position.value = audio.currentTime)
  audio.onplay = () => (playing.value = true)
  audio.onpause = () => (playing.value = false)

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
      handBack = takeTurn(stop)
      // Refused or broken sounds report themselves through "error"; a pause during the start is none.
      audio.play().catch(() => (playing.value = false))
    },
    pause: () => audio.pause(),
    stop,
    seek: seconds => void (audio.currentTime = seconds),
    onEnd: listener => audio.addEventListener('ended', listener),
    onFail: listener => audio.addEventListener('error', listener),
    close() {
      stop()
      audio.removeAttribute('src')
      audio.load()
      handBack()
    },
  }
}
