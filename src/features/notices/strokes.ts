export interface Point {
  x: number
  y: number
}

export interface Stroke {
  colour: string
  points: Point[]
}

const lineWidth = 5

/**
 * Draws a stroke from its point `from` on. The line runs through the middles between the points that
 * the finger gave, so that it bends where they would make corners.
 */
export function drawStroke(pen: CanvasRenderingContext2D, { colour, points }: Stroke, from = 0): void {
  pen.strokeStyle = pen.fillStyle = colour
  pen.lineWidth = lineWidth
  pen.lineCap = pen.lineJoin = 'round'
  if (from === 0 && points[0]) dot(pen, points[0])
  pen.beginPath()
  const first = Math.max(1, from)
  for (let index = first; index < points.length; index++) {
    const corner = points[index - 1]!
    const start = middle(points[index - 2] ?? corner, corner)
    const end = middle(corner, points[index]!)
    if (index === first) pen.moveTo(start.x, start.y)
    pen.quadraticCurveTo(corner.x, corner.y, end.x, end.y)
  }
  pen.stroke()
}

function dot(pen: CanvasRenderingContext2D, { x, y }: Point): void {
  pen.beginPath()
  pen.arc(x, y, lineWidth / 2, 0, 2 * Math.PI)
  pen.fill()
}

const middle = (a: Point, b: Point): Point => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 })

/** Makes a drawing smaller where it no longer fits, as after the phone was turned. */
export function fit(strokes: Stroke[], width: number, height: number): Stroke[] {
  const points = strokes.flatMap(stroke => stroke.points)
  const right = Math.max(...points.map(({ x }) => x), 0) + lineWidth
  const bottom = Math.max(...points.map(({ y }) => y), 0) + lineWidth
  const scale = Math.min(1, width / right, height / bottom)
  if (scale === 1) return strokes
  return strokes.map(stroke => ({
    ...stroke,
    points: stroke.points.map(({ x, y }) => ({ x: x * scale, y: y * scale })),
  }))
}
