import { drawingPace, EndlessDrawingError } from '#common/pdf-library/drawing-pace.ts'
import type { MeasuredPath } from '#common/pdf-library/measured-path.ts'

/** ms that a browser takes for a dash where lines turn */
const dashTime = 0.005
/** of one path, which the browser draws in one go */
const mostDashes = 100_000
/** as much as so many with straight ends */
const roundDash = 2

/** px of one outline on the canvas. Maps have a tenth of it; the browser works for seconds on more. */
const longestOutline = 10_000_000
/** px of one line */
const longestLine = 50_000_000

/** Fewer lines may lead as far as they want: grounds and frames often reach far beyond the page. */
const fewLines = 1000

/** Nobody looks closer: so much of a path is taken to lie on the canvas. */
const leastShare = 0.1

/**
 * Clips within each other, each as large as the canvas. Browsers keep no more than the paths, and work them out anew
 * for every frame.
 */
const mostClips = 100
/** px of an outline that take as long as one */
const clipOutline = 40_000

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
      if (!path || measureOn(context, path) <= longestOutline) fill.apply(context, values)
    },
    stroke(path: MeasuredPath): void {
      if (measureOn(context, path) > longestLine) return
      const pattern = context.getLineDash()
      const dashes = pattern.length > 0 ? countDashes(path, pattern, context.lineCap) : 0
      const isTooMuch = dashes > mostDashes
      if (isTooMuch) context.setLineDash([])
      else drawingPace.expect(dashes * dashTime)
      stroke.call(context, path)
      if (isTooMuch) context.setLineDash(pattern)
    },
    clip(...values: PathValues): void {
      const [path] = values
      // Counted in a value that nothing here draws with, and that the browser saves and restores with the clips.
      if (path) context.shadowOffsetX += weighClip(context, path)
      if (context.shadowOffsetX > mostClips) throw new EndlessDrawingError('Too many nested clips.')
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
  const side = reach * Math.max(Math.hypot(a, b), Math.hypot(c, d))
  const share = (side * side) / (context.canvas.width * context.canvas.height)
  return Math.min(share, 1) + measureOn(context, path) / clipOutline
}

/** px that lie on the canvas, if the path is as dense everywhere: what is looked at closely reaches far beyond. */
function measureOn(
  context: CanvasRenderingContext2D,
  { length, lineCount, reach }: MeasuredPath,
): number {
  if (lineCount < fewLines) return 0
  const { a, b, c, d } = context.getTransform()
  const scale = Math.max(Math.hypot(a, b), Math.hypot(c, d))
  const { width, height } = context.canvas
  const share = Math.min(Math.max((width + height) / (reach * scale), leastShare), 1)
  return length * scale * share
}

function countDashes(
  { length }: MeasuredPath,
  pattern: readonly number[],
  ends: CanvasLineCap,
): number {
  const period = pattern.reduce((sum, part) => sum + part, 0)
  return (length / period) * (pattern.length / 2) * (ends === 'butt' ? 1 : roundDash)
}
