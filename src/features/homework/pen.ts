/** A pen whose width follows the hand: slow writing is broad, quick writing thin. */

export interface Point {
  x: number
  y: number
}

/** Where a finger was, and when. */
export interface Touch extends Point {
  /** Milliseconds. */
  time: number
  /** From the point before it in the stroke, 0 for the first. */
  dis: number
}

/** Samples of a piece of line: a point and how broad the line is there. */
interface Sample extends Point {
  width: number
}

/** An outline: where it starts, and four curves of two control points and an end each. */
interface Outline {
  start: Point
  curves: [Point, Point, Point][]
}

const lineSize = 1.5
const lineMin = 0.5
const lineMax = 4
const pressure = 1
/** How far back the speed is read from. */
const smoothness = 60
const steps = 4

export const distance = (a: Point, b: Point) => Math.hypot(b.x - a.x, b.y - a.y)
const middle = (a: Point, b: Point): Point => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 })
const plus = (a: Point, b: Point): Point => ({ x: a.x + b.x, y: a.y + b.y })
const minus = (a: Point, b: Point): Point => ({ x: a.x - b.x, y: a.y - b.y })

/**
 * The newest piece of a stroke, whose points stand newest first, as shapes to fill; `radius` is the width
 * that the pen had before, and comes back as the one that it has now.
 */
export function calcBethelLine(currentLine: Touch[], radius: number): { radius: number; shapes: Outline[] } {
  const [newest, before, earlier] = currentLine
  if (!newest || !before) return { radius, shapes: [] }
  const end = middle(before, newest)
  const start = earlier ? middle(earlier, before) : before
  const control = earlier ? before : middle(start, end)
  const width = widthOf(currentLine, distance(start, end)) ?? radius

  const samples = Array.from({ length: steps + 1 }, (_, at): Sample => {
    const t = at / steps
    const [a, b, c] = [(1 - t) ** 2, 2 * t * (1 - t), t ** 2]
    return {
      x: a * start.x + b * control.x + c * end.x,
      y: a * start.y + b * control.y + c * end.y,
      width: radius + ((width - radius) * at) / (steps + 1),
    }
  }) as [Sample, Sample, Sample, Sample, Sample]
  const [first, second, third, fourth, fifth] = samples
  return { radius: width, shapes: [ctaCalc(first, second, third), ctaCalc(third, fourth, fifth)] }
}

/** Nothing for a finger that has neither moved nor waited. */
function widthOf(line: Touch[], chord: number): number | undefined {
  let travelled = 0
  let elapsed = 0
  for (let at = 0; at < line.length - 1 && travelled <= smoothness; at++) {
    travelled += line[at]!.dis
    elapsed += line[at]!.time - line[at + 1]!.time
  }
  const width = Math.min((elapsed / chord) * pressure + lineMin, lineMax) * lineSize
  return Number.isNaN(width) ? undefined : width
}

/** The outline of the line through three samples, with round ends. */
function ctaCalc(a: Sample, b: Point, c: Sample): Outline {
  const toB = (from: Sample): Point => {
    const { x, y } = minus(b, from)
    const scale = from.width / 2 / Math.sqrt(x * x + y * y + 0.0001)
    return { x: x * scale, y: y * scale }
  }
  const [alongA, alongC] = [toB(a), toB(c)]
  const sideA = { x: alongA.y, y: -alongA.x }
  const sideC = { x: -alongC.y, y: alongC.x }
  const [a1, a2] = [plus(a, sideA), minus(a, sideA)]
  const [c1, c2] = [plus(c, sideC), minus(c, sideC)]
  const curves: Outline['curves'] = [
    [plus(b, sideA), plus(b, sideC), c1],
    [minus(c1, alongC), minus(c2, alongC), c2],
    [minus(b, sideC), minus(b, sideA), a2],
    [minus(a2, alongA), minus(a1, alongA), a1],
  ]
  return {
    start: rounded(a1),
    curves: curves.map(points => points.map(rounded) as [Point, Point, Point]),
  }
}

const rounded = ({ x, y }: Point): Point => ({ x: Math.round(x * 10) / 10, y: Math.round(y * 10) / 10 })

/** Puts a shape over what the surface shows, in the pen's colour. */
export function bethelDraw(pen: CanvasRenderingContext2D, { start, curves }: Outline): void {
  pen.beginPath()
  pen.moveTo(start.x, start.y)
  for (const [one, two, end] of curves) pen.bezierCurveTo(one.x, one.y, two.x, two.y, end.x, end.y)
  pen.stroke()
  pen.fill()
}
