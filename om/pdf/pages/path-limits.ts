import { drawingPace, EndlessDrawingError } from '#common/pdf-library/drawing-pace.ts'
import type { MeasuredPath } from '#common/pdf-library/measured-path.ts'

/** ms that a browser takes for a dash where lines turn */
const dashTime = 0.005
/** of one path, which the browser draws in one go */
const mostDashes = 100_000
/** as much as so many with straight ends */
const roundDash = 2

/** px of one outline on the canvas, of which maps have a tenth */
const longestOutline = 10_000_000
/** px of one line, */
const longestLine = 50_000_000
/** and of one that is wider than a point: it covers the page many times */
const longestWideLine = 10_000_000

/** ms that a browser takes to fill an outline, for each of its lines */
const fillTimeOfLine = 0.0006
/** and for each two that the same row of points meets */
const fillTimeOfMeeting = 1e-6
/** Fewer lines take no time that counts, wherever they lead. */
const plainLines = 100
/** ms for one outline, which the browser fills in one go */
const longestFill = 500

/** ms for a line of a path that is wider than a point, with its corner */
const wideLineTime = 0.005
/** Of one path. Browsers draw many more thin ones. */
const mostWideLines = 300_000
/** that they get at once */
const mostWideLinesAtOnce = 100_000

/** Fewer lines may lead as far as they want: grounds and frames often reach far beyond the page. */
const fewLines = 1000

/** Nobody looks closer: so much of a path is taken to lie on the canvas. */
const leastShare = 0.1

/**
 * Clips within each other, each as large as the canvas. Browsers keep no more than the paths, and work them out anew
 * for every frame.
 */
const mostClips = 100
/** px of an outline that take as long as one, */
const clipOutline = 40_000
/** and ms that it takes to fill */
const clipTime = 4

type PathValues = [] | [path: MeasuredPath, rule?: CanvasFillRule]

/**
 * Has a canvas leave out paths that are longer than any page needs, and draw lines solid where they have too many
 * dashes. The PDF library draws paths that it has made, but fills gradients into the canvas' own.
 */
export function limitPaths(context: CanvasRenderingContext2D): void {
  const stroke = context.stroke as (path: MeasuredPath) => void
  const fill = context.fill as (...values: PathValues) => void
  const clip = context.clip as (...values: PathValues) => void
  const limited = {
    fill(...values: PathValues): void {
      const [path] = values
      if (path) {
        const time = fillTime(context, path)
        if (time > longestFill || measureOn(context, path) > longestOutline) return
        drawingPace.expect(time)
      }
      fill.apply(context, values)
    },
    stroke(path: MeasuredPath): void {
      const length = measureOn(context, path)
      if (length > longestLine) return
      const pattern = context.getLineDash()
      const dashes = pattern.length > 0 ? countDashes(path, pattern, context.lineCap) : 0
      const isTooMuch = dashes > mostDashes
      if (isTooMuch) context.setLineDash([])
      else drawingPace.expect(dashes * dashTime)
      const { lineWidth } = context
      const thinWidth = 1 / scaleOf(context)
      const isWide = lineWidth > thinWidth
      if (isWide && path.lineCount >= fewLines) {
        drawingPace.expect(path.lineCount * wideLineTime)
      }
      const isTooWide = path.lineCount > mostWideLines || length > longestWideLine
      for (const piece of isWide && isOpaque(context) ? path.pieces : [path]) {
        const isThin = isTooWide || piece.lineCount > mostWideLinesAtOnce
        context.lineWidth = isThin ? Math.min(lineWidth, thinWidth) : lineWidth
        stroke.call(context, piece)
      }
      context.lineWidth = lineWidth
      if (isTooMuch) context.setLineDash(pattern)
    },
    clip(...values: PathValues): void {
      const [path] = values
      // Counted in a value that nothing here draws with, and that the browser saves and restores with the clips.
      if (path) context.shadowOffsetX += weighClip(context, path)
      if (context.shadowOffsetX > mostClips) throw new EndlessDrawingError('Too many nested clips.')
      if (path) drawingPace.expect(fillTime(context, path))
      clip.apply(context, values)
    },
  }
  Object.assign(context, limited)
}

/** 1 for a simple shape as large as the canvas. Upright rectangles cost browsers nothing. */
function weighClip(context: CanvasRenderingContext2D, path: MeasuredPath): number {
  const { lineCount, reach, isSlanted } = path
  const { a, b, c, d } = context.getTransform()
  const isUpright = !isSlanted && ((b === 0 && c === 0) || (a === 0 && d === 0))
  if (isUpright && lineCount <= 4) return 0
  const side = reach * scaleOf(context)
  const share = (side * side) / (context.canvas.width * context.canvas.height)
  const outline = measureOn(context, path) / clipOutline
  return Math.min(share, 1) + outline + fillTime(context, path) / clipTime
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

function scaleOf(context: CanvasRenderingContext2D): number {
  const { a, b, c, d } = context.getTransform()
  return Math.max(Math.hypot(a, b), Math.hypot(c, d))
}

/** ms. Browsers go through the picture row by row, and put the lines that each meets in order. */
function fillTime(context: CanvasRenderingContext2D, path: MeasuredPath): number {
  const { lineCount, across, down } = path
  if (lineCount < plainLines) return 0
  const { b, d } = context.getTransform()
  const { height } = context.canvas
  const climb = (Math.abs(b) * across + Math.abs(d) * down) * shareOn(context, path)
  // Those that lead far beyond the canvas cost no more than others that cross it.
  const meetings = Math.min(climb, lineCount * height) ** 2 / height
  return lineCount * fillTimeOfLine + meetings * fillTimeOfMeeting
}

/** px that lie on the canvas, if the path is as dense everywhere: what is looked at closely reaches far beyond. */
function measureOn(context: CanvasRenderingContext2D, path: MeasuredPath): number {
  if (path.lineCount < fewLines) return 0
  return path.length * scaleOf(context) * shareOn(context, path)
}

function shareOn(context: CanvasRenderingContext2D, { reach }: MeasuredPath): number {
  const { width, height } = context.canvas
  return Math.min(Math.max((width + height) / (reach * scaleOf(context)), leastShare), 1)
}

function countDashes(
  { length }: MeasuredPath,
  pattern: readonly number[],
  ends: CanvasLineCap,
): number {
  const period = pattern.reduce((sum, part) => sum + part, 0)
  return (length / period) * (pattern.length / 2) * (ends === 'butt' ? 1 : roundDash)
}
