import type { MeasuredPath, Rectangle } from './measured-path.ts'

/** px. What is smaller either way may be the stem of a letter, which has to look like those beside it. */
const leastLine = 20
const leastWidth = 2

/** Not a half: where many edges lie on one, two that are the same but for their last digits have to stay together. */
const middle = 0.485

interface Span {
  readonly start: number
  readonly end: number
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
  if (b === 0 && c === 0)
    return areaOf(wholeSpans([a * x1 + e, a * x2 + e], [d * y1 + f, d * y2 + f]), a, d, e, f)
  if (a !== 0 || d !== 0) return undefined
  const spans = wholeSpans([b * x1 + f, b * x2 + f], [c * y1 + e, c * y2 + e])
  return areaOf(spans, b, c, f, e)
}

function areaOf(
  spans: readonly [Span, Span] | undefined,
  scaleX: number,
  scaleY: number,
  moveX: number,
  moveY: number,
): [number, number, number, number] | undefined {
  if (!spans) return undefined
  const [along, across] = spans
  return [
    (along.start - moveX) / scaleX,
    (across.start - moveY) / scaleY,
    (along.end - along.start) / scaleX,
    (across.end - across.start) / scaleY,
  ]
}

function wholeSpans(first: [number, number], second: [number, number]): [Span, Span] | undefined {
  const sizes = [first, second].map(([start, end]) => Math.abs(end - start))
  if (Math.min(...sizes) < leastWidth && Math.max(...sizes) < leastLine) return undefined
  return [wholeSpan(first), wholeSpan(second)]
}

/** A line is one px wide at the least. */
function wholeSpan(ends: [number, number]): Span {
  const [start, end] = [Math.min(...ends), Math.max(...ends)]
  const [first, last] = [Math.floor(start + middle), Math.floor(end + middle)]
  if (last > first) return { start: first, end: last }
  const only = Math.floor((start + end) / 2)
  return { start: only, end: only + 1 }
}
