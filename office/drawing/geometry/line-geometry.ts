import { toDegrees } from '../math/angles.ts'
import { type MatrixArray, MatrixUtil } from '../math/matrix-util.ts'
import { distanceSquared, type MutablePoint, type Point } from '../math/point.ts'
import { arrowHeads } from './arrow-heads.ts'
import type { GeometryData } from './guides.ts'
import type { PathCommand } from './path-commands.ts'
import { pathsToSvgPathData } from './path-data.ts'
import { pointOnSegment } from './path-segment.ts'
import type { ShapePath } from './shape-definition.ts'
import { type DrawnPath, ShapeGeometry } from './shape-geometry.ts'

type OpenCommand = Exclude<PathCommand, { action: 'Z' }>
type Curve = Extract<PathCommand, { action: 'C' }>

/** The control point of a curve beside one of its ends. */
interface ControlPoint {
  readonly curve: Curve
  readonly fields: readonly ['x1', 'y1'] | readonly ['x2', 'y2']
  /** the other end of the curve: a copy, as a head there moves that end itself */
  readonly farEnd: Point
}

/** An end of a line where an arrow head can sit. */
interface LineEnd {
  /** The path's own command, which is moved to shorten the line. Lines are made of guides: no other path shares it. */
  readonly end: MutablePoint
  /** in radians, from the end into the line */
  readonly direction: number
  /** how much room the head has, squared */
  readonly lengthSquared: number
  readonly control?: ControlPoint
}

const isOpen = (command: PathCommand | undefined): command is OpenCommand =>
  command !== undefined && command.action !== 'Z'

/** A head on a curve points along the line from the curve's end to the point at this share of it. */
const probeShare = 0.1

/**
 * The end at `end`, seen along the segment there. `towards` tells where on that segment the direction
 * is taken; a curve counts as long as the distance to the line's other end.
 */
function findLineEnd(
  end: Point,
  otherEnd: Point,
  segment: { readonly from: Point; readonly command: PathCommand; readonly towards: number },
): LineEnd | undefined {
  const probe = pointOnSegment(segment.from, segment.command, segment.towards)
  if (!probe) return undefined
  const isStraight = segment.command.action === 'L'
  const lengthSquared = distanceSquared(end, isStraight ? probe : otherEnd)
  if (!(lengthSquared > 0)) return undefined
  return { end, direction: Math.atan2(probe.y - end.y, probe.x - end.x), lengthSquared }
}

function findHeadEnd(commands: readonly PathCommand[]): LineEnd | undefined {
  const [first, second] = commands
  const last = commands.at(-1)
  if (!isOpen(first) || !isOpen(second) || !isOpen(last)) return undefined
  const towards = second.action === 'L' ? 1 : probeShare
  const end = findLineEnd(first, last, { from: first, command: second, towards })
  if (!end || second.action !== 'C') return end
  return { ...end, control: { curve: second, fields: ['x1', 'y1'], farEnd: { ...second } } }
}

function findTailEnd(commands: readonly PathCommand[]): LineEnd | undefined {
  const first = commands[0]
  const [beforeLast, last] = commands.slice(-2)
  if (!isOpen(first) || !isOpen(beforeLast) || !isOpen(last)) return undefined
  const towards = last.action === 'L' ? 0 : 1 - probeShare
  const end = findLineEnd(last, first, { from: beforeLast, command: last, towards })
  if (!end || last.action !== 'C') return end
  return { ...end, control: { curve: last, fields: ['x2', 'y2'], farEnd: { ...beforeLast } } }
}

/** The outline of a line or connector, which can carry arrow heads. */
export class LineGeometry extends ShapeGeometry {
  constructor(shapeType = 'line') {
    super(shapeType)
  }

  override isLine(): boolean {
    return true
  }

  override getDefaultFillConfig(): null {
    return null
  }

  /** The line, shortened where it would show through a head's tip, and the heads. */
  getLineArrowPaths(
    data: Readonly<GeometryData>,
    head: string | null | undefined,
    tail: string | null | undefined,
    strokeWidth: number,
  ): { line: DrawnPath[]; arrow: DrawnPath[] } {
    const line = this.getPaths(data)
    const arrow = this.getTransformedArrowGeometryPaths(line, head, tail, strokeWidth)
    return { line, arrow }
  }

  /** Gives the heads for the first path, and shortens that path to make room for them. */
  getTransformedArrowGeometryPaths(
    [line]: readonly DrawnPath[],
    head: string | null | undefined,
    tail: string | null | undefined,
    strokeWidth: number,
  ): DrawnPath[] {
    const hasHead = (head ?? 'none') !== 'none'
    const hasTail = (tail ?? 'none') !== 'none'
    if (!line || !(hasHead || hasTail)) return []

    // Lines are 1 px wide as a rule: a head of four would hardly be seen on them. All others have heads in proportion, even
    // where these are smaller.
    const size = strokeWidth === 1 ? 6 : 4 * strokeWidth
    // Both ends are found before either moves.
    const headEnd = hasHead ? findHeadEnd(line.path) : undefined
    const tailEnd = hasTail ? findTailEnd(line.path) : undefined
    const paths = [
      ...(headEnd ? this.getTransformedArrowPaths(head!, size, strokeWidth, headEnd) : []),
      ...(tailEnd ? this.getTransformedArrowPaths(tail!, size, strokeWidth, tailEnd) : []),
    ]
    line.define = pathsToSvgPathData(line.path)
    return paths.map(path => ({ ...path, define: pathsToSvgPathData(path.path) }))
  }

  /**
   * One head, placed at its end of the line. The line then stops at the head's back, unless it is
   * shorter than the head: it stays, and the head is pushed outwards.
   */
  getTransformedArrowPaths(
    kind: string,
    size: number,
    strokeWidth: number,
    { end, direction, lengthSquared, control }: LineEnd,
  ): ShapePath[] {
    const arrowHead = arrowHeads.get(kind)
    if (!arrowHead) return []
    const length = arrowHead.getLength(size, strokeWidth)
    const isTooShort = lengthSquared < length ** 2
    const paths = arrowHead.getPaths(size, strokeWidth)
    transformArrowPaths(paths, length, end, direction, isTooShort)
    if (isTooShort) return paths
    const tip = { x: end.x, y: end.y }
    transformLineEndPoint(end, length, direction, strokeWidth)
    if (control) pullControlPoint(control, tip, end)
    return paths
  }
}

/** px of a head that stay on a line which is shorter than it */
const leastOverlap = 1.5

function transformArrowPaths(
  paths: readonly ShapePath[],
  length: number,
  end: Point,
  direction: number,
  isTooShort: boolean,
): void {
  const { createTranslate, rotate, translate, apply } = MatrixUtil
  let matrix: MatrixArray = rotate(createTranslate(end.x, end.y), toDegrees(direction))
  if (isTooShort) matrix = translate(matrix, -(length - leastOverlap), 0)
  for (const command of paths.flatMap(path => path.path))
    if (isOpen(command)) apply<MutablePoint>(command, matrix)
}

function transformLineEndPoint(
  end: MutablePoint,
  length: number,
  direction: number,
  strokeWidth: number,
): void {
  // Up to the middle of the outline at the head's back, so that no gap shows between the two.
  const covered = length - strokeWidth / 2
  end.x += covered * Math.cos(direction)
  end.y += covered * Math.sin(direction)
}

/** The control point comes along: left where it is, it would bend the shorter curve back over itself. */
function pullControlPoint({ curve, fields, farEnd }: ControlPoint, tip: Point, end: Point): void {
  const [x, y] = fields
  const removed = Math.sqrt(distanceSquared(tip, end) / distanceSquared(tip, farEnd))
  const left = Math.max(0, 1 - removed)
  Object.assign(curve, {
    [x]: end.x + (curve[x] - tip.x) * left,
    [y]: end.y + (curve[y] - tip.y) * left,
  })
}
