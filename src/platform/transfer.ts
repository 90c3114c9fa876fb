/** What the browser's way of sending and fetching files and the phone's have in common. */

export interface Transfer {
  url: string
  headers?: Record<string, string>
  /** Percent, up to 100. */
  onProgress?(percent: number): void
  /** Ends the transfer. */
  signal?: AbortSignal
}

export interface UploadAnswer {
  status: number
  text: string
}

/** How long a call may take. */
export interface Patience {
  /** Ends the call. */
  signal: AbortSignal
  /** The time counts anew from here. */
  news(): void
}
