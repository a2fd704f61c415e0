import { toDegrees } from '../math/angles.ts'
import { type MatrixArray, MatrixUtil } from '../math/matrix-util.ts'
import { distanceSquared, type MutablePoint, type Point } from '../math/point.ts'
import { arrowHeads } from './arrow-heads.ts'
import type { GeometryData } from './guides.ts'
import { type ControlPoint, findHeadEnd, findTailEnd, isOpen, type LineEnd } from './line-ends.ts'
import { pathsToSvgPathData } from './path-data.ts'
import type { ShapePath } from './shape-definition.ts'
import { type DrawnPath, ShapeGeometry } from './shape-geometry.ts'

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
