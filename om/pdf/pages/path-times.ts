import { clipCosts, paintingCosts as costs } from '#common/painting/costs.ts'
import type { MeasuredPath } from '#common/pdf-library/measured-path.ts'

// How long browsers take to paint a path, worked out before they do: `common/painting/costs.ts` has the figures

/** Fewer lines take no time that counts, wherever they lead. */
const plainLines = 100

/** Fewer lines may lead as far as they want: grounds and frames often reach far beyond the page. */
export const fewLines = 1000

/** Share of a path that is taken to lie on the canvas at the least: nobody looks closer. */
const leastShare = 0.1

/** ms. Upright rectangles cost browsers nothing. */
export function clipTimeOf(context: CanvasRenderingContext2D, path: MeasuredPath): number {
  const { lineCount, reach, isSlanted } = path
  const { a, b, c, d } = context.getTransform()
  const isUpright = !isSlanted && ((b === 0 && c === 0) || (a === 0 && d === 0))
  if (isUpright && lineCount <= 4) return 0
  const side = reach * scaleOf(context)
  const share = (side * side) / (context.canvas.width * context.canvas.height)
  const outline = lengthOnCanvas(context, path) * clipCosts.length
  return Math.min(share, 1) * clipCosts.canvas + outline + fillTime(context, path)
}

/** How much longer lines are drawn than in the units of what is drawn, in the direction in which they grow most. */
export function scaleOf(context: CanvasRenderingContext2D): number {
  const { a, b, c, d } = context.getTransform()
  return Math.max(Math.hypot(a, b), Math.hypot(c, d))
}

/** ms. Browsers go through the picture row by row, and sort the lines that cross each. */
export function fillTime(context: CanvasRenderingContext2D, path: MeasuredPath): number {
  const { lineCount, across, down } = path
  if (lineCount < plainLines) return 0
  const { b, d } = context.getTransform()
  const { height } = context.canvas
  // Rows that the lines cross, added up. Within a row they are compared with each other, hence the square below.
  const climb = (Math.abs(b) * across + Math.abs(d) * down) * shareOnCanvas(context, path)
  // Those that lead far beyond the canvas cost no more than others that cross it.
  const meetings = Math.min(climb, lineCount * height) ** 2 / height
  return lineCount * costs.outlineLine + meetings * costs.meeting
}

/** px of a path that lie on the canvas, if it is as dense everywhere; 0 where it has fewer lines than `fewLines`. */
export function lengthOnCanvas(context: CanvasRenderingContext2D, path: MeasuredPath): number {
  if (path.lineCount < fewLines) return 0
  return path.length * scaleOf(context) * shareOnCanvas(context, path)
}

function shareOnCanvas(context: CanvasRenderingContext2D, { reach }: MeasuredPath): number {
  const { width, height } = context.canvas
  return Math.min(Math.max((width + height) / (reach * scaleOf(context)), leastShare), 1)
}

/** ms for drawing the whole path in dashes */
export function dashTime(
  { length }: MeasuredPath,
  pattern: readonly number[],
  ends: CanvasLineCap,
): number {
  const period = pattern.reduce((sum, part) => sum + part, 0)
  const count = (length / period) * (pattern.length / 2)
  return count * (ends === 'butt' ? costs.dash : costs.roundDash)
}
