import type { Point } from '#common/point.ts'
import type { PathCommand } from '#office/drawing/geometry/path-commands.ts'
import { findGeometry } from '#office/drawing/geometry/shape-geometries.ts'
import type {
  CommandDefinition,
  GeometryDefinition,
  PathDefinition,
} from '#office/drawing/geometry/stored-outline.ts'
import { round } from '../../round.ts'
import type { Box, HeadSize, Line, LineEnd, Outline } from '../figure.ts'
import { usualHead } from '../read-line.ts'
import { wholeTurn } from '../units.ts'
import { withCubicCurves } from './cubic-path.ts'
import { type Piece, piecesOf, reversed, withoutEnd } from './line-pieces.ts'

/** px, which are 2 pt. Thinner lines have heads as large as a line of this width: smaller ones could hardly be seen. */
const leastLineWidth = 2.67

/** px by which a line reaches into its head, so that no gap shows between them */
const overlap = 1
/** of the length of a head with a notch: where that begins */
const notch = 0.6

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

const move = (point: Point): CommandDefinition => ({ action: 'moveTo', point: rounded(point) })
const lineTo = (point: Point): CommandDefinition => ({ action: 'lnTo', point: rounded(point) })
const close: CommandDefinition = { action: 'close' }
const rounded = ({ x, y }: Point) => ({ x: round(x), y: round(y) })

/** A path with `w` and `h` of 0 counts in px of the shape's box. */
const inPx = { w: 0, h: 0 } as const

const strokedPath = (paths: CommandDefinition[]): PathDefinition => ({
  ...inPx,
  fill: 'none',
  stroke: true,
  paths,
})

const filledPath = (paths: CommandDefinition[]): PathDefinition => ({
  ...inPx,
  fill: 'norm',
  stroke: false,
  paths,
})

interface HeadShape {
  readonly paths: readonly PathDefinition[]
  /** px by which the line ends before its tip, as the head covers the rest */
  readonly covered: number
}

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

interface HeadPlace {
  readonly tip: Point
  /** px along the line */
  readonly length: number
  /** px to either side of it */
  readonly half: number
  /** px */
  readonly lineWidth: number
  /** The point so many px from the tip along the line, and beside it. */
  readonly at: (forth: number, aside: number) => Point
}

const heads: Readonly<Record<LineEnd, (place: HeadPlace) => HeadShape>> = {
  none: () => ({ paths: [], covered: 0 }),
  triangle: ({ tip, length, half, at }) => ({
    paths: closed(tip, at(length, half), at(length, -half)),
    covered: length - overlap,
  }),
  stealth: ({ tip, length, half, at }) => {
    const covered = length * notch
    return { paths: closed(tip, at(length, half), at(covered, 0), at(length, -half)), covered }
  },
  // An area in the shape of both strokes: real strokes would be dashed like the line.
  arrow: ({ length, half, lineWidth, at }) => {
    const arm = Math.hypot(length, half)
    // From the middle of a stroke to its edge, at right angles to the stroke.
    const [forth, aside] = [half, length].map(side => (side / arm) * (lineWidth / 2))
    // Where both strokes meet, their outer edges run on to a point before the tip, and the inner ones to one behind it.
    const point = ((lineWidth / 2) * arm) / half
    const paths = closed(
      at(-point, 0),
      at(length - forth!, half + aside!),
      at(length + forth!, half - aside!),
      at(point, 0),
      at(length + forth!, aside! - half),
      at(length - forth!, -half - aside!),
    )
    return { paths, covered: 0 }
  },
  bar: ({ length, half, at }) => ({
    paths: closed(at(0, half), at(length, half), at(length, -half), at(0, -half)),
    covered: 0,
  }),
  diamond: ({ length, half, at }) => ({
    paths: closed(at(-length / 2, 0), at(0, half), at(length / 2, 0), at(0, -half)),
    covered: 0,
  }),
  oval: ({ tip, half }) => {
    const arcAttrs = { wR: round(half), hR: round(half), stAng: 0, swAng: wholeTurn }
    const start = move({ x: tip.x + half, y: tip.y })
    return {
      paths: [filledPath([start, { action: 'arcTo', arcAttrs }, close])],
      covered: 0,
    }
  },
}

const closed = (first: Point, ...others: readonly Point[]): PathDefinition[] => [
  filledPath([move(first), ...others.map(lineTo), close]),
]
