import { paintingCosts as costs, mostOfPath as most } from '#common/painting/costs.ts'
import { drawingPace, EndlessDrawingError } from '#common/pdf-library/drawing-pace.ts'
import type { MeasuredPath } from '#common/pdf-library/measured-path.ts'
import { clipTimeOf, dashTime, fewLines, fillTime, lengthOnCanvas, scaleOf } from './path-times.ts'

type PathValues = [] | [path: MeasuredPath, rule?: CanvasFillRule]
type DrawPath = (...values: PathValues) => void
type StrokePath = (path: MeasuredPath) => void
/** Hears what is missing. */
type LeaveOut = (what: string) => void

/**
 * Has a canvas leave out paths that are longer than any page needs, and draw lines solid where they have too many
 * dashes. Calls without a path are those by which the PDF library fills gradients into the canvas's own.
 */
export function limitPaths(context: CanvasRenderingContext2D, leaveOut: LeaveOut): void {
  Object.assign(context, {
    fill: limitedFill(context, leaveOut),
    stroke: limitedStroke(context, leaveOut),
    clip: limitedClip(context),
  })
}

function limitedFill(context: CanvasRenderingContext2D, leaveOut: LeaveOut): DrawPath {
  const fill = context.fill as DrawPath
  return (...values) => {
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
  }
}

function limitedStroke(context: CanvasRenderingContext2D, leaveOut: LeaveOut): StrokePath {
  const stroke = context.stroke as StrokePath
  return path => {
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
  }
}

function limitedClip(context: CanvasRenderingContext2D): DrawPath {
  const clip = context.clip as DrawPath
  return (...values) => {
    const [path] = values
    // Counted in a value that nothing here draws with, and that the browser saves and restores with the clips.
    if (path) context.shadowOffsetX += clipTimeOf(context, path)
    if (context.shadowOffsetX > most.clips) throw new EndlessDrawingError('Too many nested clips.')
    if (path) drawingPace.expect(fillTime(context, path))
    clip.apply(context, values)
  }
}

/** Lines that would take too long as wide as they are become thin. `length` is what `lengthOnCanvas` gives. */
function strokeLines(
  context: CanvasRenderingContext2D,
  path: MeasuredPath,
  length: number,
  stroke: StrokePath,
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

/** Whether lines look the same where they are drawn over each other. */
function isOpaque(context: CanvasRenderingContext2D): boolean {
  const { globalAlpha, globalCompositeOperation, strokeStyle } = context
  return (
    globalAlpha === 1 &&
    globalCompositeOperation === 'source-over' &&
    typeof strokeStyle === 'string'
  )
}
