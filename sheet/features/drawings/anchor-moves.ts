import {
  type CellAnchor,
  DrawingAnchorType,
  type DrawingPosition,
} from '../../model/plugin/drawing-position.ts'
import type { Axis } from '../../range/coord.ts'

const offsetOf = { row: 'rowOffset', col: 'colOffset' } as const

/** Of a drawing that goes along with cells. */
export type AnchoredPosition = Exclude<DrawingPosition, { type: typeof DrawingAnchorType.Absolute }>

/** Lines came in. A drawing that ends just before them doesn't grow. Changes the position. */
export function followInsertedLines(
  position: AnchoredPosition,
  axis: Axis,
  index: number,
  amount: number,
): void {
  if (position.from[axis] >= index) position.from[axis] += amount
  if (position.type !== DrawingAnchorType.TwoAnchor) return
  const { to } = position
  const isBehind = to[axis] > index || (to[axis] === index && to[offsetOf[axis]] > 0)
  if (isBehind) to[axis] += amount
}

/** Lines went. What stood on them begins, or ends, where they were. */
export function followRemovedLines(
  position: AnchoredPosition,
  axis: Axis,
  index: number,
  amount: number,
): void {
  const anchors: CellAnchor[] = [position.from]
  if (position.type === DrawingAnchorType.TwoAnchor) anchors.push(position.to)
  for (const anchor of anchors) {
    if (anchor[axis] >= index + amount) {
      anchor[axis] -= amount
    } else if (anchor[axis] >= index) {
      anchor[axis] = index
      anchor[offsetOf[axis]] = 0
    }
  }
}

/** Two neighbouring blocks of lines that change places */
interface SwappedLines {
  readonly start: number
  /** Lines in the first block and in the second */
  readonly amount1: number
  readonly amount2: number
  /** The second block was moved, before the first. */
  readonly isBackward: boolean
}

/** Changes the position of a drawing that lies on the lines. False where it lies on none of them. */
export function followSwappedLines(
  position: AnchoredPosition,
  axis: Axis,
  { start, amount1, amount2, isBackward }: SwappedLines,
  lineSize: number,
): boolean {
  const second = start + amount1
  const end = second + amount2
  const { from, to } = extentOf(position, axis, lineSize)
  if (to <= start * lineSize || from >= end * lineSize) return false
  // A drawing inside one of the blocks moves by the size of the other.
  if (from >= start * lineSize && to <= second * lineSize) {
    followInsertedLines(position, axis, start, amount2)
  } else if (from >= second * lineSize && to <= end * lineSize) {
    followRemovedLines(position, axis, start, amount1)
  } else if (isBackward) {
    // It reaches out of its block: the lines that people moved leave it, and may join it where they go.
    followRemovedLines(position, axis, second, amount2)
    followInsertedLines(position, axis, start, amount2)
  } else {
    followRemovedLines(position, axis, start, amount1)
    followInsertedLines(position, axis, start + amount2, amount1)
  }
  return true
}

/** px along the axis */
interface Extent {
  readonly from: number
  readonly to: number
}

/**
 * How far a drawing reaches, as if all lines had the size `lineSize`. Only fit to be compared with lines that are
 * taken to be as large, too.
 */
export function extentOf(position: AnchoredPosition, axis: Axis, lineSize: number): Extent {
  const placeOf = (anchor: CellAnchor) =>
    Math.min(anchor[axis] * lineSize + anchor[offsetOf[axis]], (anchor[axis] + 1) * lineSize)
  const from = placeOf(position.from)
  if (position.type === DrawingAnchorType.TwoAnchor) return { from, to: placeOf(position.to) }
  return { from, to: from + (axis === 'row' ? position.height : position.width) }
}
