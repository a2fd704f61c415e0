import type { Point } from '#common/point.ts'
import type { PathCommand } from '#office/drawing/geometry/path-commands.ts'
import { findGeometry } from '#office/drawing/geometry/shape-geometries.ts'
import type {
  CommandDefinition,
  GeometryDefinition,
} from '#office/drawing/geometry/stored-outline.ts'
import type { Box, HeadSize, Line, LineEnd, Outline } from '../figure.ts'
import { usualHead } from '../read-line.ts'
import { type HeadShape, heads } from './arrow-heads.ts'
import { withCubicCurves } from './cubic-path.ts'
import { lineTo, move, rounded, strokedPath } from './line-paths.ts'
import { type Piece, piecesOf, reversed, withoutEnd } from './line-pieces.ts'

/** px, which are 2 pt. Thinner lines have heads as large as a line of this width: smaller ones could hardly be seen. */
const leastLineWidth = 2.67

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
  const pieces = piecesOf(commands)
  const last = drawHead(line.end, pieces, line, line.endSize)
  const first = drawHead(line.start, reversed(pieces), line, line.startSize)
  // The line ends inside its heads: it would show beside their tips.
  const shown = reversed(withoutHead(reversed(withoutHead(pieces, last)), first))
  const body = strokedPath(drawPieces(shown))
  return { pathList: [body, ...first.paths, ...last.paths] }
}

function hasTwoEnds([first, ...others]: readonly PathCommand[]): boolean {
  return first?.action === 'M' && others.length > 0 && others.every(isPiece)
}

const isPiece = ({ action }: PathCommand) => action === 'L' || action === 'C'

/**
 * The direction from the end of a line back along it, as a vector of length 1. On a curve, it leads to where the head
 * begins.
 */
function directionFromEnd(pieces: readonly Piece[], headLength: number): Point {
  const isCurved = pieces.at(-1)!.length > 2
  const points = (isCurved ? withoutEnd(pieces, headLength).slice(-1) : pieces).flat().reverse()
  const tip = pieces.at(-1)!.at(-1)!
  for (const { x, y } of points) {
    const [across, down] = [x - tip.x, y - tip.y]
    const length = Math.hypot(across, down)
    if (length) return { x: across / length, y: down / length }
  }
  return { x: 1, y: 0 }
}

function withoutHead(pieces: readonly Piece[], { covered, inwards }: DrawnHead): readonly Piece[] {
  if (covered === 0) return pieces
  const last = pieces.at(-1)!
  if (last.length > 2) return withoutEnd(pieces, covered)
  const tip = last[1]
  const end = { x: tip.x + covered * inwards.x, y: tip.y + covered * inwards.y }
  return [...pieces.slice(0, -1), [last[0], end]]
}

const drawPieces = (pieces: readonly Piece[]): CommandDefinition[] => [
  move(pieces[0]![0]),
  ...pieces.map(
    ([, ...points]): CommandDefinition =>
      points.length === 1
        ? lineTo(points[0])
        : { action: 'cubicBezTo', points: points.map(rounded) },
  ),
]

interface DrawnHead extends HeadShape {
  /** leads from the tip along the line */
  readonly inwards: Point
}

/** Draws the head at the end of the last piece. */
function drawHead(
  kind: LineEnd,
  pieces: readonly Piece[],
  line: Line,
  size: HeadSize = { width: usualHead, length: usualHead },
): DrawnHead {
  const unit = Math.max(line.width, leastLineWidth)
  const [length, half] = [size.length * unit, (size.width * unit) / 2]
  const tip = pieces.at(-1)!.at(-1)!
  const inwards = directionFromEnd(pieces, length)
  const at = (forth: number, aside: number): Point => ({
    x: tip.x + forth * inwards.x - aside * inwards.y,
    y: tip.y + forth * inwards.y + aside * inwards.x,
  })
  return { ...heads[kind]({ tip, length, half, lineWidth: line.width, at }), inwards }
}
