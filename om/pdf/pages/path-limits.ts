import type { MeasuredPath } from '#common/pdf-library/measured-path.ts'

/** Each takes a browser 5 microseconds where lines turn, and it draws all of a turn in one go. */
const mostDashes = 100_000
/** as much as so many with straight ends */
const roundDash = 2

/** px of one outline. Maps have a hundredth of it; the browser works for seconds on more. */
const longestOutline = 10_000_000
/** px of one line */
const longestLine = 50_000_000

/** Fewer lines may lead as far as they want: grounds and frames often reach far beyond the page. */
const fewLines = 1000

/** in this turn of the browser, on all canvases */
let drawnDashes = 0

/**
 * Has a canvas leave out paths that are longer than any page needs, and draw lines solid where they have too many
 * dashes. The PDF library draws only paths that it has made.
 */
export function limitPaths(context: CanvasRenderingContext2D): void {
  const stroke = context.stroke as (path: MeasuredPath) => void
  const fill = context.fill as (path: MeasuredPath, rule?: CanvasFillRule) => void
  const limited = {
    fill(path: MeasuredPath, rule?: CanvasFillRule): void {
      if (measureOn(context, path) <= longestOutline) fill.call(context, path, rule)
    },
    stroke(path: MeasuredPath): void {
      if (measureOn(context, path) > longestLine) return
      const pattern = context.getLineDash()
      const dashes = pattern.length > 0 ? countDashes(path, pattern, context.lineCap) : 0
      const isTooMuch = drawnDashes + dashes > mostDashes
      if (isTooMuch) context.setLineDash([])
      else if (dashes > 0) addDashes(dashes)
      stroke.call(context, path)
      if (isTooMuch) context.setLineDash(pattern)
    },
  }
  Object.assign(context, limited)
}

/** px */
function measureOn(context: CanvasRenderingContext2D, { length, lineCount }: MeasuredPath): number {
  if (lineCount < fewLines) return 0
  const { a, b, c, d } = context.getTransform()
  return length * Math.max(Math.hypot(a, b), Math.hypot(c, d))
}

function countDashes(
  { length }: MeasuredPath,
  pattern: readonly number[],
  ends: CanvasLineCap,
): number {
  const period = pattern.reduce((sum, part) => sum + part, 0)
  return (length / period) * (pattern.length / 2) * (ends === 'butt' ? 1 : roundDash)
}

function addDashes(count: number): void {
  if (drawnDashes === 0) {
    queueMicrotask(() => {
      drawnDashes = 0
    })
  }
  drawnDashes += count
}
