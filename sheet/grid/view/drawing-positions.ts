import type { Size } from '#common/size.ts'
import {
  type AbsolutePosition,
  type CellAnchor,
  DrawingAnchorType,
  type DrawingPosition,
  isAbsolute,
  isDrawingPosition,
  isTwoAnchor,
  type OneAnchorPosition,
  type TwoAnchorPosition,
} from '../../model/plugin/drawing-position.ts'
import type { DrawingPx } from '../geometry.ts'

/** px at zoom 1 from the first cell */
export interface DrawingBox {
  readonly top: DrawingPx
  readonly left: DrawingPx
  readonly bottom: DrawingPx
  readonly right: DrawingPx
}

/** The size of a picture that shows what lies in the box: at least 1 px, for a canvas can't be empty. */
export const sizeOfBox = ({ top, left, bottom, right }: DrawingBox): Size => ({
  width: Math.max(right - left, 1),
  height: Math.max(bottom - top, 1),
})

/** Where rows and columns begin, and what lies at a place. */
export interface OffsetSource {
  getColOffset(col: number): DrawingPx
  getRowOffset(row: number): DrawingPx
  getColByOffset(x: DrawingPx): number
  getRowByOffset(y: DrawingPx): number
}

interface DrawingPoint {
  readonly x: DrawingPx
  readonly y: DrawingPx
}

interface PositionsByType {
  [DrawingAnchorType.Absolute]: AbsolutePosition
  [DrawingAnchorType.OneAnchor]: OneAnchorPosition
  [DrawingAnchorType.TwoAnchor]: TwoAnchorPosition
}

/** Turns the ways in which a drawing may hold on to the sheet into one another. */
export class DrawingPositionConverter {
  readonly #source: OffsetSource

  constructor(source: OffsetSource) {
    this.#source = source
  }

  drawingPositionToBBox(position: DrawingPosition): DrawingBox {
    const { x: left, y: top } = this.#startOf(position)
    if (isTwoAnchor(position)) {
      const end = this.relativeOffsetToAbsolute(position.to)
      return { top, left, bottom: end.y, right: end.x }
    }
    return { top, left, bottom: top + position.height, right: left + position.width }
  }

  toAbsolutePosition(position: DrawingPosition): AbsolutePosition {
    const { top, left, bottom, right } = this.drawingPositionToBBox(position)
    return {
      type: DrawingAnchorType.Absolute,
      top,
      left,
      height: bottom - top,
      width: right - left,
    }
  }

  /** A position that is of the type already comes back itself. A mere box is an absolute one. */
  toPositionOfType<Type extends keyof PositionsByType>(
    position: DrawingPosition | Omit<AbsolutePosition, 'type'>,
    type: Type,
  ): PositionsByType[Type] {
    const typed = 'type' in position ? position : { type: DrawingAnchorType.Absolute, ...position }
    return this.#convert(typed, type) as PositionsByType[Type]
  }

  #convert(position: DrawingPosition, type: keyof PositionsByType): DrawingPosition {
    // Apps hand positions over, too, and not all have checked them.
    if (!isDrawingPosition(position)) throw new Error('not a DrawingPosition')
    if (position.type === type) return position
    const { top, left, bottom, right } = this.drawingPositionToBBox(position)
    const size = { height: bottom - top, width: right - left }
    if (type === DrawingAnchorType.Absolute) return { type, top, left, ...size }
    const from = isAbsolute(position) ? this.absoluteOffsetToRelative(left, top) : position.from
    if (type === DrawingAnchorType.OneAnchor) return { type, from, ...size }
    return { type, from, to: this.absoluteOffsetToRelative(right, bottom) }
  }

  /** An offset that is larger than its cell ends with the cell. */
  relativeOffsetToAbsolute({ row, col, rowOffset, colOffset }: CellAnchor): DrawingPoint {
    const source = this.#source
    return {
      x: Math.min(source.getColOffset(col) + colOffset, source.getColOffset(col + 1)),
      y: Math.min(source.getRowOffset(row) + rowOffset, source.getRowOffset(row + 1)),
    }
  }

  absoluteOffsetToRelative(x: DrawingPx, y: DrawingPx): CellAnchor {
    const col = this.#source.getColByOffset(x)
    const row = this.#source.getRowByOffset(y)
    return {
      row,
      col,
      rowOffset: y - this.#source.getRowOffset(row),
      colOffset: x - this.#source.getColOffset(col),
    }
  }

  #startOf(position: DrawingPosition): DrawingPoint {
    return isAbsolute(position)
      ? { x: position.left, y: position.top }
      : this.relativeOffsetToAbsolute(position.from)
  }
}

export function containsBox(outer: DrawingBox, inner: DrawingBox): boolean {
  return (
    outer.top <= inner.top &&
    outer.bottom >= inner.bottom &&
    outer.left <= inner.left &&
    outer.right >= inner.right
  )
}
