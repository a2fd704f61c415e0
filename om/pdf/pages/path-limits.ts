import { clipCosts, paintingCosts as costs, mostOfPath as most } from '#common/painting/costs.ts'
import { drawingPace, EndlessDrawingError } from '#common/pdf-library/drawing-pace.ts'
import type { MeasuredPath } from '#common/pdf-library/measured-path.ts'

/** Fewer lines take no time that counts, wherever they lead. */
const plainLines = 100

/** Fewer lines may lead as far as they want: grounds and frames often reach far beyond the page. */
const fewLines = 1000

/** Share of a path that is taken to lie on the canvas at the least: nobody looks closer. */
const leastShare = 0.1

type PathValues = [] | [path: MeasuredPath, rule?: CanvasFillRule]

/**
 * Has a canvas leave out paths that are longer than any page needs, and draw lines solid where they have too many
 * dashes. Calls without a path are those by which the PDF library fills gradients into the canvas's own. `leaveOut` is
 * told what is missing.
 */
export function limitPaths(
  context: CanvasRenderingContext2D,
  leaveOut: (what: string) => void,
): void {
  const stroke = context.stroke as (path: MeasuredPath) => void
  const fill = context.fill as (...values: PathValues) => void
  const clip = context.clip as (...values: PathValues) => void
  const limited = {
    fill(...values: PathValues): void {
      const [path] = values
      if (path) {
        const time = fillTime(context, path)
        if (time > most.fill || lengthOnCanvas(context, path) > most.outlineLength) {
          leaveOut('shapes')
          return
        }
        drawingPace.expect(time)
      }
      fill.apply(context, values)
    },
    stroke(path: MeasuredPath): void {
      const length = lengthOnCanvas(context, path)
      if (length > most.lineLength) {
        leaveOut('lines')
        return
      }
      const pattern = context.getLineDash()
      const time = pattern.length > 0 ? dashTime(path, pattern, context.lineCap) : 0
      if (time <= most.dashes) {
        drawingPace.expect(time)
        strokeLines(context, path, length, stroke)
        return
      }
      leaveOut('dashes')
      context.setLineDash([])
      strokeLines(context, path, length, stroke)
      context.setLineDash(pattern)
    },
    clip(...values: PathValues): void {
      const [path] = values
      // Counted in a value that nothing here draws with, and that the browser saves and restores with the clips.
      if (path) context.shadowOffsetX += clipTimeOf(context, path)
      if (context.shadowOffsetX > most.clips)
        throw new EndlessDrawingError('Too many nested clips.')
      if (path) drawingPace.expect(fillTime(context, path))
      clip.apply(context, values)
    },
  }
  Object.assign(context, limited)
}

/** Lines that would take too long as wide as they are become thin. `length` is what `lengthOnCanvas` gives. */
function strokeLines(
  context: CanvasRenderingContext2D,
  path: MeasuredPath,
  length: number,
  stroke: (path: MeasuredPath) => void,
): void {
  const { lineWidth } = context
  const thinWidth = 1 / scaleOf(context)
  const isWide = lineWidth > thinWidth
  const time = path.lineCount * costs.wideLine
  if (isWide && path.lineCount >= fewLines) drawingPace.expect(time)
  const isTooWide = time > most.wideLines || length > most.wideLineLength
  for (const piece of isWide && isOpaque(context) ? path.pieces : [path]) {
    const isThin = isTooWide || piece.lineCount * costs.wideLine > most.wideLinesAtOnce
    context.lineWidth = isThin ? Math.min(lineWidth, thinWidth) : lineWidth
    stroke.call(context, piece)
  }
  context.lineWidth = lineWidth
}

/** ms. Upright rectangles cost browsers nothing. */
function clipTimeOf(context: CanvasRenderingContext2D, path: MeasuredPath): number {
  const { lineCount, reach, isSlanted } = path
  const { a, b, c, d } = context.getTransform()
  const isUpright = !isSlanted && ((b === 0 && c === 0) || (a === 0 && d === 0))
  if (isUpright && lineCount <= 4) return 0
  const side = reach * scaleOf(context)
  const share = (side * side) / (context.canvas.width * context.canvas.height)
  const outline = lengthOnCanvas(context, path) * clipCosts.length
  return Math.min(share, 1) * clipCosts.canvas + outline + fillTime(context, path)
}

/** Whether lines look the same where they are drawn over each other. */
function isOpaque(context: CanvasRenderingContext2D): boolean {
  const { globalAlpha, globalCompositeOperation, strokeStyle } = context
  return (
    globalAlpha === 1 &&
    globalCompositeOperation === 'source-over' &&
    typeof strokeStyle === 'string'
  )
}

/** How much longer lines are drawn than in the units of what is drawn, in the direction in which they grow most. */
export function scaleOf(context: CanvasRenderingContext2D): number {
  const { a, b, c, d } = context.getTransform()
  return Math.max(Math.hypot(a, b), Math.hypot(c, d))
}

/** ms. Browsers go through the picture row by row, and sort the lines that cross each. */
function fillTime(context: CanvasRenderingContext2D, path: MeasuredPath): number {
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
function lengthOnCanvas(context: CanvasRenderingContext2D, path: MeasuredPath): number {
  if (path.lineCount < fewLines) return 0
  return path.length * scaleOf(context) * shareOnCanvas(context, path)
}

function shareOnCanvas(context: CanvasRenderingContext2D, { reach }: MeasuredPath): number {
  const { width, height } = context.canvas
  return Math.min(Math.max((width + height) / (reach * scaleOf(context)), leastShare), 1)
}

/** ms */
function dashTime(
  { length }: MeasuredPath,
  pattern: readonly number[],
  ends: CanvasLineCap,
): number {
  const period = pattern.reduce((sum, part) => sum + part, 0)
  const count = (length / period) * (pattern.length / 2)
  return count * (ends === 'butt' ? costs.dash : costs.roundDash)
}
