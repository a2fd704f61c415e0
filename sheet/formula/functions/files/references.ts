import { sheetLimits } from '../../../model/cells/sheet-limits.ts'
import { coordToLabel } from '../../../syntax/coord-labels.ts'
import * as errors from '../../../syntax/error-values.ts'
import { optional, reference, text, withErrors } from '../../evaluate/argument.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import type { EvalValue } from '../../evaluate/eval-value.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { keepNullReading } from '../../evaluate/reading-options.ts'
import { RefValue } from '../../evaluate/ref-value.ts'
import { getCorners, withCorners } from '../lookup/reference-corners.ts'
import { referenceFunctions } from '../lookup/references.ts'

const { call: moveReference } = referenceFunctions.OFFSET!
const { call: countRows } = referenceFunctions.ROWS!
const { call: countCols } = referenceFunctions.COLUMNS!
const target = withErrors(reference)
const origin = { row: 0, col: 0 }

/** What references name, and what can be said of that. */
export const fileReferences: FunctionFamily = {
  OFFSET: {
    ...referenceFunctions.OFFSET!,
    call(start, rows, cols, height, width) {
      const high = turnForward(rows as number, height as number | undefined)
      const wide = turnForward(cols as number, width as number | undefined)
      return moveReference.apply(this, [start, high.from, wide.from, high.size, wide.size])
    },
  },

  /** Whole columns have all the rows that a sheet can have. */
  ROWS: {
    ...referenceFunctions.ROWS!,
    call(source) {
      const isWhole = source instanceof RefValue && source.isColRef()
      return isWhole ? sheetLimits.rows : countRows.apply(this, [source])
    },
  },
  COLUMNS: {
    ...referenceFunctions.COLUMNS!,
    call(source) {
      const isWhole = source instanceof RefValue && source.isRowRef()
      return isWhole ? sheetLimits.cols : countCols.apply(this, [source])
    },
  },

  ISREF: defineFunction({
    args: [target],
    call: source => source instanceof RefValue,
  }),
  /** Formulas that name several areas, as in (A1,B2), are never evaluated. */
  AREAS: defineFunction({ args: [reference], call: () => 1 }),
  ISFORMULA: defineFunction({
    args: [reference],
    call(source) {
      return findFormula(source, this) !== undefined
    },
  }),
  FORMULATEXT: defineFunction({
    args: [reference],
    call(source) {
      return findFormula(source, this) ?? errors.na
    },
  }),
  /** The number of a sheet, from 1 on: that of a reference, the one with a given name, or the formula's own. */
  SHEET: defineFunction({
    args: [optional(target)],
    call(source) {
      const name = source && !(source instanceof RefValue) ? source.resolve(this) : undefined
      const sheet =
        typeof name === 'string'
          ? this.workbook.getSheetByName(name)
          : this.getInstance(source instanceof RefValue ? source : RefValue.fromCell(origin))
      return sheet ? this.workbook.listSheets().indexOf(sheet) + 1 : errors.na
    },
  }),
  SHEETS: defineFunction({
    args: [],
    call() {
      return this.workbook.listSheets().length
    },
  }),

  CELL: defineFunction({
    args: [text, optional(reference)],
    call(kind, given) {
      const place = this.item?.getPosition?.() ?? origin
      const source = given instanceof RefValue ? given : RefValue.fromCell(place)
      const corner = getCorners(source, this)?.from
      if (!corner) return errors.ref
      switch (kind.toLowerCase()) {
        case 'row':
          return corner.row + 1
        case 'col':
          return corner.col + 1
        case 'address':
          return coordToLabel({ ...corner, isRowAbs: true, isColAbs: true })
        case 'contents':
          return withCorners(source, corner)
        case 'type': {
          const value = withCorners(source, corner).resolve(this, keepNullReading)
          if (value === null) return 'b'
          return typeof value === 'string' ? 'l' : 'v'
        }
        case 'filename': {
          // Only the sheet's own name is known, which stands behind "]".
          this.evaluation.isBeyondEngine = true
          const { sheetId } = this.getInstance(source)!
          return `[]${this.workbook.getNameById(sheetId)}`
        }
        default:
          this.evaluation.isBeyondEngine = true
          return errors.value
      }
    },
  }),
}

/** A size below 0 reaches up or to the left: a height of -3 means the first row and the two above it. */
function turnForward(from: number, size: number | undefined) {
  return size !== undefined && size < 0 ? { from: from + size + 1, size: -size } : { from, size }
}

/** The text of the formula in the first cell */
function findFormula(source: EvalValue, context: EvalContext): string | undefined {
  const corner = source instanceof RefValue ? getCorners(source, context)?.from : undefined
  return corner && context.getFormulaText(withCorners(source as RefValue, corner))
}
