import { sheetLimits } from '../../../model/cells/sheet-limits.ts'
import type { Axis, Coord } from '../../../range/coord.ts'
import { coordToLabel, coordToR1C1 } from '../../../syntax/coord-labels.ts'
import type { ErrorValue } from '../../../syntax/error-values.ts'
import * as errors from '../../../syntax/error-values.ts'
import { toSheetPrefix } from '../../../syntax/labels.ts'
import {
  boolean,
  branch,
  countConstants,
  integer,
  number,
  optional,
  reference,
  single,
  text,
  withErrors,
} from '../../evaluate/argument.ts'
import type { Matrix } from '../../evaluate/eval-value.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { fitsArray } from '../../evaluate/limits.ts'
import { noSize } from '../../evaluate/matrix.ts'
import { RefValue } from '../../evaluate/ref-value.ts'
import { readRows } from '../cell-area.ts'
import { readAddress } from './read-address.ts'
import { getCorners, withCorners } from './reference-corners.ts'

const distance = single(integer)
const position = countConstants(distance)
/** As many as spreadsheet programs take. */
const maxChoices = 254

export const referenceFunctions: FunctionFamily = {
  CHOOSE: defineFunction({
    args: [integer, branch],
    repeat: [branch],
    size: 'evaluate',
    call: (index, ...choices) =>
      index < 1 || index > Math.min(choices.length, maxChoices) ? errors.value : choices[index - 1],
  }),

  OFFSET: defineFunction({
    args: [reference, distance, distance, optional(distance), optional(distance)],
    size: 'evaluate',
    call(start, rows, cols, height, width) {
      if (!(start instanceof RefValue)) return errors.na
      if ((height ?? 1) < 1 || (width ?? 1) < 1) return errors.value
      const corners = getCorners(start, this)
      if (!corners) return errors.ref
      const from = { row: corners.from.row + rows, col: corners.from.col + cols }
      const to = {
        row: height === undefined ? corners.to.row + rows : from.row + height - 1,
        col: width === undefined ? corners.to.col + cols : from.col + width - 1,
      }
      return isOnSheet(from) && isOnSheet(to) ? withCorners(start, from, to) : errors.ref
    },
  }),

  INDEX: defineFunction({
    args: [
      withErrors(reference),
      position,
      optional(position),
      // The number of the area, which doesn't matter: references have just one.
      optional(position),
    ],
    size: 'evaluate',
    call(source, row, col) {
      if (row < 0 || (col ?? 0) < 0) return errors.value
      if (source.isArray()) {
        const rows = readRows(source, this)
        return cutArray(rows, readPosition(rows.length, row, col))
      }
      if (!(source instanceof RefValue)) return errors.ref
      const corners = getCorners(source, this)
      if (!corners) return errors.ref
      const { from, to } = corners
      const at = readPosition(to.row - from.row + 1, row, col)
      const first = {
        row: from.row + Math.max(at.row - 1, 0),
        col: from.col + Math.max(at.col - 1, 0),
      }
      // Of a whole column or row, a cell may lie beyond the end that its sheet has now.
      const last = {
        row: source.isColRef() ? sheetLimits.rows - 1 : to.row,
        col: source.isRowRef() ? sheetLimits.cols - 1 : to.col,
      }
      if (first.row > last.row || first.col > last.col) return errors.ref
      return withCorners(source, first, {
        row: at.row > 0 ? first.row : to.row,
        col: at.col > 0 ? first.col : to.col,
      })
    },
  }),

  INDIRECT: defineFunction({
    args: [text, optional(boolean)],
    size: 'evaluate',
    call(address, ...notation) {
      // Left empty after a comma, it counts as FALSE; left out, as TRUE.
      const isA1 = notation.length === 0 || notation[0] === true
      const found = readAddress(address, isA1, this)
      // The formula's text doesn't name these cells, on which its result depends.
      found?.setImplicit()
      return found ?? errors.ref
    },
  }),

  ADDRESS: defineFunction({
    args: [number, number, optional(number), optional(boolean), optional(text)],
    // The kind: 1 for $A$1, 2 for A$1, 3 for $A1, 4 for A1.
    call(row, col, kind = 1, isA1 = true, sheetName = '') {
      if (row < 1 || col < 1) return errors.value
      const coord = {
        row: Math.floor(row) - 1,
        col: Math.floor(col) - 1,
        isRowAbs: kind !== 3 && kind !== 4,
        isColAbs: kind !== 2 && kind !== 4,
      }
      const address = isA1 ? coordToLabel(coord) : coordToR1C1(coord)
      return sheetName ? toSheetPrefix(sheetName) + address : address
    },
  }),

  ROW: defineNumbering('row'),
  COLUMN: defineNumbering('col'),
  ROWS: defineMeasure('height'),
  COLUMNS: defineMeasure('width'),
}

/** Whether a sheet can have the cell. It may lie beyond the last row or column that this one has now. */
function isOnSheet({ row, col }: Coord): boolean {
  return row >= 0 && col >= 0 && row < sheetLimits.rows && col < sheetLimits.cols
}

/** Counted from 1; 0 is all rows or columns. In a single row, one number alone tells the column. */
function readPosition(height: number, row: number, col?: number): Coord {
  return height === 1 && col === undefined ? { row: 1, col: row } : { row, col: col ?? 0 }
}

function cutArray(rows: Matrix, { row, col }: Coord): Matrix | ErrorValue {
  if (row > rows.length) return errors.ref
  const kept = row > 0 ? [rows[row - 1]!] : rows
  if (kept.some(one => col > one.length)) return errors.ref
  return col > 0 ? kept.map(one => [one[col - 1]]) : kept
}

/** The numbers of the rows or columns that a reference covers, or that of the formula's own. */
function defineNumbering(axis: Axis): FormulaFunction {
  return defineFunction({
    args: [optional(reference)],
    size([source], context) {
      if (!(source instanceof RefValue)) return noSize
      const { height, width } = source.resolveDimension(context)
      return axis === 'row' ? { height, width: 1 } : { height: 1, width }
    },
    call(source) {
      if (!source) {
        // The result changes when the formula gets another place.
        this.addItemSelfImplicit()
        const place = this.item?.getPosition?.()
        return place ? place[axis] + 1 : errors.num
      }
      if (!(source instanceof RefValue)) return errors.num
      const corners = getCorners(source, this)
      if (!corners) return errors.ref
      const first = corners.from[axis]
      const count = corners.to[axis] - first + 1
      if (!fitsArray(count, 1)) return errors.num
      if (count === 1) return first + 1
      const numbers = Array.from({ length: count }, (_, at) => first + 1 + at)
      return axis === 'row' ? numbers.map(one => [one]) : [numbers]
    },
  })
}

function defineMeasure(side: 'height' | 'width'): FormulaFunction {
  return defineFunction({
    args: [reference],
    call(source) {
      if (!(source instanceof RefValue)) return source.resolveDimension(this)[side] || 1
      const corners = getCorners(source, this)
      if (!corners) return errors.ref
      const axis = side === 'height' ? 'row' : 'col'
      const count = corners.to[axis] - corners.from[axis] + 1
      if (source.isCellRef()) return count
      // Whole rows and columns end with their sheet.
      const sheet = this.getInstance(source)!
      return Math.min(count, axis === 'row' ? sheet.countRows() : sheet.countCols())
    },
  })
}
