import type { PathCommand } from '#office/drawing/geometry/path-commands.ts'
import type {
  CommandDefinition,
  GeometryDefinition,
  PathDefinition,
} from '#office/drawing/geometry/shape-definition.ts'
import { findGeometry } from '#office/drawing/geometry/shape-geometries.ts'
import type { Box, HeadSize, Line, LineEnd, Outline } from '../../drawing/figure.ts'
import { round } from '../../round.ts'
import { withCubicCurves } from './cubic-path.ts'

/** px. The heads of thinner lines would be too small to see. */
const leastLineWidth = 2.67

interface Point {
  readonly x: number
  readonly y: number
}

/**
 * A line with its heads, in px of its box. The heads that the engine gives its own lines are twice as large as
 * those of office programs, and have no size of their own. Undefined for an outline with other ends than two.
 */
export function arrowOutline(
  { type, adjustValues, definition }: Outline,
  { width, height }: Box,
  line: Line,
): GeometryDefinition | undefined {
  const geometry = findGeometry(type, definition) ?? findGeometry('line', undefined)!
  const drawn = geometry.getPathsFromSize(width, height, adjustValues).filter(one => one.stroke)
  const [only] = drawn
  const commands = only && withCubicCurves(only.path)
  if (!commands || drawn.length > 1 || !hasTwoEnds(commands)) return undefined
  const points = pointsOf(commands)
  const [start, end] = [points[0]!, points.at(-1)!]
  const first = drawHead(line.start, start, directionTo(points), line, line.startSize)
  const last = drawHead(line.end, end, directionTo(points.toReversed()), line, line.endSize)
  // The line ends inside its heads: it would show beside their tips.
  const body = path(drawBetween(commands, first.lineEnd, last.lineEnd), 'none', true)
  return { pathList: [body, ...first.paths, ...last.paths] }
}

function hasTwoEnds([first, ...others]: readonly PathCommand[]): boolean {
  return first?.action === 'M' && others.length > 0 && others.every(isPiece)
}

const isPiece = ({ action }: PathCommand) => action === 'L' || action === 'C'

/** All that a line of straight and curved pieces is made of, control points included. */
function pointsOf(commands: readonly PathCommand[]): Point[] {
  return commands.flatMap(command => {
    if (command.action === 'Z') return []
    const { x, y } = command
    if (command.action !== 'C') return [{ x, y }]
    const { x1, y1, x2, y2 } = command
    return [
      { x: x1, y: y1 },
      { x: x2, y: y2 },
      { x, y },
    ]
  })
}

/** In which direction the line leaves its first point, as a vector of length 1. */
function directionTo([start, ...points]: readonly Point[]): Point {
  for (const { x, y } of points) {
    const [across, down] = [x - start!.x, y - start!.y]
    const length = Math.hypot(across, down)
    if (length) return { x: across / length, y: down / length }
  }
  return { x: 1, y: 0 }
}

function drawBetween(commands: readonly PathCommand[], start: Point, end: Point) {
  const points = pointsOf(commands)
  points[0] = start
  points[points.length - 1] = end
  let next = 0
  return commands.flatMap(({ action }): CommandDefinition[] => {
    if (action === 'M') return [move(points[next++]!)]
    if (action === 'L') return [lineTo(points[next++]!)]
    if (action !== 'C') return []
    next += 3
    return [{ action: 'cubicBezTo', points: points.slice(next - 3, next).map(rounded) }]
  })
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
  const unit = Math.max(line.width, leastLineWidth)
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
    case 'bar':
      return {
        paths: closed(at(0, half), at(length, half), at(length, -half), at(0, -half)),
        lineEnd: tip,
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
