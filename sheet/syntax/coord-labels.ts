import type { Coord } from '../range/coord.ts'
import {
  columnIndexToLabel,
  columnLabelToIndex,
  rowIndexToLabel,
  rowLabelToIndex,
} from './labels.ts'

/** A place as a formula writes it: "$B3", or with one part alone "B" and "3". */
export interface LabelCoord {
  row?: number
  col?: number
  /** Whether a "$" stands before the row. */
  isRowAbs?: boolean
  isColAbs?: boolean
}

/** The edges that the parts of a reference name, each with the "$" of the part that gave it. */
export interface LabelBound {
  top?: number
  left?: number
  bottom?: number
  right?: number
  isTopAbs?: boolean
  isLeftAbs?: boolean
  isBottomAbs?: boolean
  isRightAbs?: boolean
}

// As many letters and digits as a formula may have; more would give infinite numbers.
const labelPattern = /^(?:(\$?)([A-Z]{1,3}))?(?:(\$?)(\d{1,7}))?$/i

/** Empty when the label isn't one. */
export function labelToCoord(label: string): LabelCoord {
  const [, colMark, letters, rowMark, digits] = labelPattern.exec(label) ?? []
  const coord: LabelCoord = {}
  if (letters) {
    coord.col = columnLabelToIndex(letters)
    coord.isColAbs = colMark === '$'
  }
  if (digits) {
    coord.row = rowLabelToIndex(digits)
    coord.isRowAbs = rowMark === '$'
  }
  return coord
}

export function coordToLabel({ row, col, isRowAbs, isColAbs }: Readonly<LabelCoord>): string {
  const column = col === undefined ? '' : columnIndexToLabel(col)
  const line = row === undefined ? '' : rowIndexToLabel(row)
  return `${isColAbs ? '$' : ''}${column}${isRowAbs ? '$' : ''}${line}`
}

/**
 * What a copy of a formula, so many rows and columns on, has for this place: parts with "$" stay. Undefined where it would
 * lie before the sheet's first row or column.
 */
export function copyCoord(coord: Readonly<LabelCoord>, offset: Coord): LabelCoord | undefined {
  const copy = { ...coord }
  if (copy.row !== undefined && !copy.isRowAbs) copy.row += offset.row
  if (copy.col !== undefined && !copy.isColAbs) copy.col += offset.col
  return (copy.row ?? 0) < 0 || (copy.col ?? 0) < 0 ? undefined : copy
}

/** As ADDRESS writes a place. Without "$" its number stands in brackets, though it is no distance. */
export function coordToR1C1(coord: Readonly<LabelCoord & { row: number; col: number }>): string {
  const row = coord.isRowAbs ? coord.row + 1 : `[${coord.row + 1}]`
  const col = coord.isColAbs ? coord.col + 1 : `[${coord.col + 1}]`
  return `R${row}C${col}`
}

/** The smallest and the largest place of "A1:B2:C3", in each direction that its parts have. */
export function rangeToCoords(text: string): [LabelCoord, LabelCoord] {
  const { top, left, bottom, right } = rangeToBound(text)
  const low: LabelCoord = {}
  const high: LabelCoord = {}
  if (top !== undefined) {
    low.row = top
    high.row = bottom
  }
  if (left !== undefined) {
    low.col = left
    high.col = right
  }
  return [low, high]
}

export function rangeToBound(text: string): LabelBound {
  const bound: LabelBound = {}
  for (const part of text.split(':')) {
    const { row, col, isRowAbs, isColAbs } = labelToCoord(part)
    if (row !== undefined) {
      if (bound.top === undefined || row < bound.top) {
        bound.top = row
        bound.isTopAbs = isRowAbs
      }
      if (bound.bottom === undefined || row > bound.bottom) {
        bound.bottom = row
        bound.isBottomAbs = isRowAbs
      }
    }
    if (col !== undefined) {
      if (bound.left === undefined || col < bound.left) {
        bound.left = col
        bound.isLeftAbs = isColAbs
      }
      if (bound.right === undefined || col > bound.right) {
        bound.right = col
        bound.isRightAbs = isColAbs
      }
    }
  }
  return bound
}
