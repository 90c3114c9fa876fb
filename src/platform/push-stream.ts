const pause = 5_000

/** Follows an event stream until the returned function is called. */
export function followStream(address: string, arrived: (text: string) => void): () => void {
  let stream: EventSource
  let retry: ReturnType<typeof setTimeout> | undefined

  function connect() {
    stream = new EventSource(address)
    stream.onmessage = ({ data }) => arrived(String(data))
    // Browsers come back by themselves, but give up when somebody else answers for the service.
    stream.onerror = () => {
      if (stream.readyState === EventSource.CLOSED) retry = setTimeout(connect, pause)
    }
  }

  connect()
  return () => {
    clearTimeout(retry)
    stream.close()
  }
}
