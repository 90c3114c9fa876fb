/** In degrees, as Chinese maps have them. */
export interface Point {
  longitude: number
  latitude: number
}

const earthRadius = 6_378_137
const radians = (degrees: number) => (degrees * Math.PI) / 180

function metresBetween(a: Point, b: Point): number {
  const [from, to] = [radians(a.latitude), radians(b.latitude)]
  const angle = Math.acos(
    Math.min(
      1,
      Math.sin(from) * Math.sin(to) +
        Math.cos(from) * Math.cos(to) * Math.cos(radians(a.longitude - b.longitude)),
    ),
  )
  return angle * earthRadius
}

/** Distances count in whole hundreds: whoever stands a little behind the line is let in. */
export function isInside(point: Point, places: readonly Point[], radius: number): boolean {
  return places.some(place => Math.floor(metresBetween(place, point) / 100) * 100 <= radius)
}
