// The compiler's lists know the page's globals, not those of the sound card's thread.
declare class AudioWorkletProcessor {
  readonly port: MessagePort
}
declare function registerProcessor(name: string, processor: typeof AudioWorkletProcessor): void

/** A message for each of the 375 slices a second would wake the page for nothing. */
const handful = 4096

/** Hands on what the microphone hears, and lets nothing of it out of the loudspeaker. */
class Ear extends AudioWorkletProcessor {
  #samples = new Float32Array(handful)
  #filled = 0

  process([[heard]]: Float32Array[][]): boolean {
    if (!heard) return true
    this.#samples.set(heard, this.#filled)
    this.#filled += heard.length
    if (this.#filled + heard.length > handful) {
      const samples = this.#samples.slice(0, this.#filled)
      this.port.postMessage(samples, [samples.buffer])
      this.#filled = 0
    }
    return true
  }
}

registerProcessor('ear', Ear)
