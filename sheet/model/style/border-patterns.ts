import { own } from '#common/own.ts'
import { forEachCoord } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import {
  BorderSide,
  type BorderSides,
  type BorderValue,
  isEmptyBorder,
  mergeBorderSides,
  sideBits,
  toBorderSides,
} from './border-sides.ts'
import type { BorderList } from './part-records.ts'

/** Which sides of a cell an operation sets, and to what. */
export interface BorderPattern {
  readonly row: number
  readonly col: number
  /** Bits of `BorderSide`. */
  readonly pattern: number
  /** Null takes the lines at these sides away. */
  readonly colors: BorderSides | null
}

/** Sides that are absent stay as they are; null in place of all takes the four lines away. */
export type BorderChange = [row: number, col: number, border: BorderSides | null]

export type BorderReader = (row: number, col: number) => BorderList | null | undefined

const { TOP, RIGHT, BOTTOM, LEFT, OUTER, HORIZONTAL, VERTICAL } = BorderSide

/**
 * What it takes to draw lines in a range: "outer", "inner", "top" and so on. A line between two cells is
 * stored with one of them, so the cells around the range lose theirs.
 */
export function borderPatternCells(
  rowCount: number,
  colCount: number,
  range: SheetRange,
  side: string,
  border: BorderValue,
): BorderPattern[] {
  const bits: number = own<number>(BorderSide, side.toUpperCase()) ?? BorderSide.NONE
  const [top, left, bottom, right] = range.toArray()
  const cells: BorderPattern[] = []
  const colors = toBorderSides(border)
  /**
   * `ownBit` if that side of a cell gets a line, else 0. At the edge of the range it gets one where that edge was asked
   * for; elsewhere, where the lines between cells were (`innerBit`).
   */
  const choose = (isAtEdge: boolean, ownBit: number, innerBit: number) =>
    bits & (isAtEdge ? ownBit : innerBit) ? ownBit : 0
  forEachCoord({ row: top, col: left }, { row: bottom, col: right }, (row, col) => {
    const pattern =
      choose(row === top, TOP, HORIZONTAL) |
      choose(col === right, RIGHT, VERTICAL) |
      choose(row === bottom, BOTTOM, HORIZONTAL) |
      choose(col === left, LEFT, VERTICAL)
    if (pattern) cells.push({ row, col, pattern, colors })
  })

  const clearRow = (row: number, pattern: number) => {
    for (let col = left; col <= right; col++) cells.push({ row, col, pattern, colors: null })
  }
  const clearCol = (col: number, pattern: number) => {
    for (let row = top; row <= bottom; row++) cells.push({ row, col, pattern, colors: null })
  }
  if (bits & TOP && top > 0) clearRow(top - 1, BOTTOM)
  if (bits & RIGHT && right + 1 < colCount) clearCol(right + 1, LEFT)
  if (bits & BOTTOM && bottom + 1 < rowCount) clearRow(bottom + 1, TOP)
  if (bits & LEFT && left > 0) clearCol(left - 1, RIGHT)
  return cells
}

/** Of several patterns for a cell the later ones count. Cells that look so already are left out. */
export function mergeBorderPatterns(
  patterns: readonly BorderPattern[],
  readBorder: BorderReader,
): BorderChange[] {
  const cells = new Map<string, BorderPattern>()
  for (const one of patterns) {
    const key = `${one.row},${one.col}`
    const earlier = cells.get(key)
    cells.set(
      key,
      earlier
        ? {
            ...one,
            pattern: earlier.pattern | one.pattern,
            colors: mergeBorderSides(earlier.colors, one.colors, one.pattern),
          }
        : one,
    )
  }
  const changes: BorderChange[] = []
  for (const { row, col, pattern, colors } of cells.values()) {
    const current = toBorderSides(readBorder(row, col) ?? null)
    const wanted = mergeBorderSides(current, colors, pattern)
    if (sideBits.every(([side]) => wanted[side] === current[side])) continue
    const isCleared = isEmptyBorder(wanted) && (pattern & OUTER) === OUTER
    changes.push([row, col, isCleared ? null : pickSides(wanted, pattern)])
  }
  return changes
}

export function applyBorderPattern(
  rowCount: number,
  colCount: number,
  range: SheetRange,
  side: string,
  border: BorderValue,
  readBorder: BorderReader,
): BorderChange[] {
  return mergeBorderPatterns(
    borderPatternCells(rowCount, colCount, range, side, border),
    readBorder,
  )
}

function pickSides(border: BorderSides, pattern: number): BorderSides {
  const picked: BorderSides = {}
  for (const [side, bit] of sideBits) if (pattern & bit) picked[side] = border[side]
  return picked
}
