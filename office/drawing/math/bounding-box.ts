import { compareFloat } from '#office/model/values/numbers.ts'
import { type MatrixArray, MatrixUtil } from './matrix-util.ts'
import type { Point } from './point.ts'

/** An upright box around something, in the coordinates of what it lies in. */
export interface BoundingBox {
  left: number
  top: number
  right: number
  bottom: number
}

export const boxSides = ['left', 'top', 'right', 'bottom'] as const

export type BoxSide = (typeof boxSides)[number]

/**
 * Which sides of the object itself form a side of its bounding box: two bits for each of them, from
 * the left one in the lowest bits to the bottom one. 0: none of it, 1: one of its corners, 2: all.
 */
export type SourceCode = number

/** A bounding box that knows which part of the object formed each side. */
export interface TrackedBox
  extends BoundingBox,
    Record<`${BoxSide}_source`, SourceCode>,
    /** the corner that formed the side; null when a whole edge did */
    Record<`${BoxSide}_pos`, Point | null> {
  /** the object's corners: its own (0, 0), (0, h), (w, 0) and (w, h) */
  pos_arr: readonly Point[]
}

type SourceField = 0 | 1 | 2

const shiftOf = (side: BoxSide): number => 2 * boxSides.indexOf(side)

const fieldOf = (side: BoxSide, part: SourceField): SourceCode => part << shiftOf(side)

/** The code for each corner, in the order of `mapCorners`: it is the end of two sides. */
const cornerCodes: readonly SourceCode[] = [
  fieldOf('left', 1) | fieldOf('top', 1),
  fieldOf('left', 1) | fieldOf('bottom', 1),
  fieldOf('right', 1) | fieldOf('top', 1),
  fieldOf('right', 1) | fieldOf('bottom', 1),
]

/** The sources of a box that is neither turned nor mirrored. */
export const uprightSources: Readonly<Record<BoxSide, SourceCode>> = {
  left: fieldOf('left', 2),
  top: fieldOf('top', 2),
  right: fieldOf('right', 2),
  bottom: fieldOf('bottom', 2),
}

/** How much of the object's own `side` a source code holds. */
export function recoverSource(code: SourceCode, side: BoxSide): SourceField {
  return ((code >> shiftOf(side)) & 3) as SourceField
}

function mapCorners(width: number, height: number, matrix: MatrixArray): Point[] {
  return [
    { x: 0, y: 0 },
    { x: 0, y: height },
    { x: width, y: 0 },
    { x: width, y: height },
  ].map(corner => MatrixUtil.apply(corner, matrix))
}

/** The bounding box of the rectangle [0, width] × [0, height] under a matrix. */
export function boxOfSize(width: number, height: number, matrix: MatrixArray): BoundingBox {
  const corners = mapCorners(width, height, matrix)
  const xs = corners.map(corner => corner.x)
  const ys = corners.map(corner => corner.y)
  return {
    left: Math.min(...xs),
    top: Math.min(...ys),
    right: Math.max(...xs),
    bottom: Math.max(...ys),
  }
}

export function trackedBoxOfSize(width: number, height: number, matrix: MatrixArray): TrackedBox {
  const corners = mapCorners(width, height, matrix)
  const box: Partial<TrackedBox> = {}
  for (const side of boxSides) {
    const outermost = findOutermost(corners, side)
    box[side] = outermost.value
    box[`${side}_source`] = outermost.source
    box[`${side}_pos`] = outermost.pos
  }
  box.pos_arr = corners
  return box as TrackedBox
}

function findOutermost(corners: readonly Point[], side: BoxSide) {
  const axis = side === 'left' || side === 'right' ? 'x' : 'y'
  const outwards = side === 'left' || side === 'top' ? -1 : 1
  const at = (index: number) => ({
    value: corners[index]![axis],
    source: cornerCodes[index]!,
    pos: corners[index] as Point | null,
  })
  let best = at(0)
  for (let index = 1; index < corners.length; index++) {
    const corner = at(index)
    const order = compareFloat(corner.value, best.value) * outwards
    if (order > 0) best = corner
    // Two corners at the same height form the side together. Their codes share the edge between them: of that, it is no
    // longer a corner (1) but all (2). Where all four are at the same height, nothing is left (0).
    if (order === 0) {
      best = { value: best.value, source: (best.source & corner.source) << 1, pos: null }
    }
  }
  return best
}
