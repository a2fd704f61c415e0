import type {
  CommandDefinition,
  GeometryDefinition,
  PathDefinition,
} from '#office/drawing/geometry/shape-definition.ts'
import type { Box, HeadSize, Line, LineEnd } from '../../drawing/figure.ts'
import { round } from '../../round.ts'

/** px. The heads of thinner lines would be too small to see. */
const LEAST_LINE_WIDTH = 2.67

interface Point {
  readonly x: number
  readonly y: number
}

/**
 * A straight line with its heads, from one corner of its box to the other. The heads that the engine gives
 * its own lines are twice as large as those of office programs, and have no size of their own.
 */
export function arrowOutline({ width, height }: Box, line: Line): GeometryDefinition {
  const reach = Math.hypot(width, height) || 1
  const along = { x: width / reach, y: height / reach }
  const end = { x: width, y: height }
  const back = { x: -along.x, y: -along.y }
  const first = drawHead(line.start, { x: 0, y: 0 }, along, line, line.startSize)
  const last = drawHead(line.end, end, back, line, line.endSize)
  // The line ends inside its heads: it would show beside their tips.
  const body = path([move(first.lineEnd), lineTo(last.lineEnd)], 'none', true)
  return { pathList: [body, ...first.paths, ...last.paths] }
}

const move = (point: Point): CommandDefinition => ({ action: 'moveTo', point: rounded(point) })
const lineTo = (point: Point): CommandDefinition => ({ action: 'lnTo', point: rounded(point) })
const close: CommandDefinition = { action: 'close' }
const rounded = ({ x, y }: Point) => ({ x: round(x), y: round(y) })

/** In px of the shape's box, which a space without size stands for. */
const path = (
  paths: CommandDefinition[],
  fill: 'norm' | 'none',
  stroke: boolean,
): PathDefinition => ({ w: 0, h: 0, fill, stroke, paths })

interface DrawnHead {
  readonly paths: readonly PathDefinition[]
  /** where the line itself ends */
  readonly lineEnd: Point
}

/** `inwards` leads from the tip along the line. */
function drawHead(
  kind: LineEnd,
  tip: Point,
  inwards: Point,
  line: Line,
  size: HeadSize = { width: 3, length: 3 },
): DrawnHead {
  const unit = Math.max(line.width, LEAST_LINE_WIDTH)
  const [length, half] = [size.length * unit, (size.width * unit) / 2]
  const at = (forth: number, aside: number): Point => ({
    x: tip.x + forth * inwards.x - aside * inwards.y,
    y: tip.y + forth * inwards.y + aside * inwards.x,
  })
  const closed = (...points: Point[]) => [
    path([move(points[0]!), ...points.slice(1).map(lineTo), close], 'norm', false),
  ]
  switch (kind) {
    case 'triangle':
      return { paths: closed(tip, at(length, half), at(length, -half)), lineEnd: at(length - 1, 0) }
    case 'stealth': {
      const notch = at(length * 0.6, 0)
      return { paths: closed(tip, at(length, half), notch, at(length, -half)), lineEnd: notch }
    }
    case 'arrow': {
      const hook = [move(at(length, half)), lineTo(tip), lineTo(at(length, -half))]
      return { paths: [path(hook, 'none', true)], lineEnd: tip }
    }
    case 'diamond':
      return {
        paths: closed(at(-length / 2, 0), at(0, half), at(length / 2, 0), at(0, -half)),
        lineEnd: tip,
      }
    case 'oval': {
      const arcAttrs = { wR: round(half), hR: round(half), stAng: 0, swAng: 21_600_000 }
      const start = move({ x: tip.x + half, y: tip.y })
      return {
        paths: [path([start, { action: 'arcTo', arcAttrs }, close], 'norm', false)],
        lineEnd: tip,
      }
    }
    default:
      return { paths: [], lineEnd: tip }
  }
}
