import gcoord from 'gcoord'

/** In the coordinates that Chinese maps use (GCJ-02). */
export interface Position {
  longitude: number
  latitude: number
  /** Metres. */
  accuracy: number
}

interface Measured {
  coords: { longitude: number; latitude: number; accuracy: number }
}

function onChineseMaps({ coords }: Measured): Position {
  const [longitude, latitude] = gcoord.transform(
    [coords.longitude, coords.latitude],
    gcoord.WGS84,
    gcoord.GCJ02,
  )
  return { longitude, latitude, accuracy: coords.accuracy }
}

/** Where the phone is now; fails when it may not tell or does not know. */
export async function position(): Promise<Position> {
  const { Geolocation } = await import('@capacitor/geolocation')
  return onChineseMaps(await Geolocation.getCurrentPosition({ enableHighAccuracy: true }))
}

/** Calls `moved` with each new position until the returned function is called. */
export function followPosition(
  moved: (position: Position) => void,
  failed?: (error: unknown) => void,
): () => void {
  let stopped = false
  const watch = start()
  watch.catch(error => !stopped && failed?.(error))

  async function start() {
    const { Geolocation } = await import('@capacitor/geolocation')
    const id = await Geolocation.watchPosition({ enableHighAccuracy: true }, (measured, error) => {
      if (stopped) return
      if (measured) moved(onChineseMaps(measured))
      else failed?.(error)
    })
    return () => Geolocation.clearWatch({ id })
  }

  return () => {
    stopped = true
    watch.then(
      clear => clear(),
      () => undefined,
    )
  }
}
