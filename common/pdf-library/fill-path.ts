import type { MeasuredPath, Rectangle } from './measured-path.ts'

/** px. What is both shorter and thinner may be the stem of a letter, which has to look like those beside it. */
const leastLine = 20
const leastWidth = 2

/** Not a half: where many edges lie on one, two that are the same but for their last digits have to stay together. */
const middle = 0.485

/** px of the canvas */
interface Span {
  readonly start: number
  readonly end: number
}

/** Where a coordinate of the context is on the canvas: `scale` times as far, and moved by so many px. */
interface Axis {
  readonly scale: number
  readonly move: number
}

/**
 * Fills as the canvas does, but upright rectangles cover whole px. Cells of tables, bars and the squares of codes are
 * drawn one by one, and the ground would shine through where two share a px.
 */
export function fillPath(
  context: CanvasRenderingContext2D,
  path: MeasuredPath,
  rule?: CanvasFillRule,
): void {
  const { rectangle } = path
  const area = rectangle && typeof context.fillStyle === 'string' && wholeArea(context, rectangle)
  if (area) context.fillRect(...area)
  else context.fill(path, rule)
}

/** In the units of the context: x, y, width and height. */
function wholeArea(
  context: CanvasRenderingContext2D,
  { x1, y1, x2, y2 }: Rectangle,
): [number, number, number, number] | undefined {
  const { a, b, c, d, e, f } = context.getTransform()
  const isUpright = b === 0 && c === 0
  const isTurned = a === 0 && d === 0
  if (!isUpright && !isTurned) return undefined
  // Turned by a quarter, x leads up or down, and y to a side.
  const xAxis = isUpright ? { scale: a, move: e } : { scale: b, move: f }
  const yAxis = isUpright ? { scale: d, move: f } : { scale: c, move: e }
  const spanX = spanOn(xAxis, x1, x2)
  const spanY = spanOn(yAxis, y1, y2)
  const [width, height] = [spanX.end - spanX.start, spanY.end - spanY.start]
  if (Math.min(width, height) < leastWidth && Math.max(width, height) < leastLine) return undefined
  const [wholeX, wholeY] = [wholeSpan(spanX), wholeSpan(spanY)]
  return [
    (wholeX.start - xAxis.move) / xAxis.scale,
    (wholeY.start - yAxis.move) / yAxis.scale,
    (wholeX.end - wholeX.start) / xAxis.scale,
    (wholeY.end - wholeY.start) / yAxis.scale,
  ]
}

function spanOn({ scale, move }: Axis, from: number, to: number): Span {
  const [one, other] = [scale * from + move, scale * to + move]
  return { start: Math.min(one, other), end: Math.max(one, other) }
}

/** A line is one px wide at the least. */
function wholeSpan({ start, end }: Span): Span {
  const [first, last] = [Math.floor(start + middle), Math.floor(end + middle)]
  if (last > first) return { start: first, end: last }
  const only = Math.floor((start + end) / 2)
  return { start: only, end: only + 1 }
}
