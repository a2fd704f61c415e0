import type { MeasuredPath } from '#common/pdf-library/measured-path.ts'

/** Each takes a browser 5 microseconds where lines turn, and it draws all of a turn in one go. */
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

/** in this turn of the browser, on all canvases */
let drawnDashes = 0

type FillValues = [] | [path: MeasuredPath, rule?: CanvasFillRule]

/**
 * Has a canvas leave out paths that are longer than any page needs, and draw lines solid where they have too many
 * dashes. The PDF library draws paths that it has made, but fills gradients into the canvas' own.
 */
export function limitPaths(context: CanvasRenderingContext2D): void {
  const stroke = context.stroke as (path: MeasuredPath) => void
  const fill = context.fill as (...values: FillValues) => void
  const limited = {
    fill(...values: FillValues): void {
      const [path] = values
      if (!path || measureOn(context, path) <= longestOutline) fill.apply(context, values)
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

function addDashes(count: number): void {
  if (drawnDashes === 0) {
    queueMicrotask(() => {
      drawnDashes = 0
    })
  }
  drawnDashes += count
}
