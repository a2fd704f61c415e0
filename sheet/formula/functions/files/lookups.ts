import { coordToLabel } from '../../../syntax/coord-labels.ts'
import { isError, na, ref as refError, value as valueError } from '../../../syntax/error-values.ts'
import {
  anything,
  integer,
  keepNull,
  optional,
  reference,
  text,
  withErrors,
} from '../../evaluate/argument.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import type { EvalValue } from '../../evaluate/eval-value.ts'
import {
  defineFunction,
  type FunctionFamily,
  type FunctionResult,
} from '../../evaluate/formula-function.ts'
import { keepNullReading } from '../../evaluate/reading-options.ts'
import { RefValue } from '../../evaluate/ref-value.ts'
import { type CellArea, useArea } from '../cell-area.ts'
import { cutReference, getCorners } from '../lookup/cut-reference.ts'
import {
  type Direction,
  getLine,
  getTextLine,
  isMatchMode,
  isSearchMode,
} from '../lookup/lookup.ts'
import { referenceFunctions } from '../lookup/references.ts'
import { lookupIndex, MatchMode } from '../lookup/search.ts'

const { call: moveReference } = referenceFunctions.OFFSET!
const table = withErrors(reference)
const origin = { row: 0, col: 0 }

export const fileLookups: FunctionFamily = {
  /** Without results, those are the last row or column of the list, along its longer side. */
  LOOKUP: defineFunction({
    args: [keepNull(anything), table, optional(table)],
    call(value, list, results) {
      const found = useArea(list, this, area => {
        const direction: Direction = area.width > area.height ? 'across' : 'down'
        const line = getLine(area, direction)
        const place = lookupIndex(value, MatchMode.NextLittler, line, this.budget)
        return { place, direction, last: (direction === 'down' ? area.width : area.height) - 1 }
      })
      if (isError(found)) return found
      const { place, direction, last } = found
      if (place === -1) return na
      if (!results) return readCell(list, place, last, direction, this)
      const side = useArea(results, this, findDirection)
      return isError(side) ? side : readCell(results, place, 0, side, this)
    },
  }),
  XMATCH: defineFunction({
    args: [withErrors(anything), table, optional(integer), optional(integer)],
    call(value, list, matchMode = 0, searchMode = 1) {
      if (!isMatchMode(matchMode) || !isSearchMode(searchMode)) return valueError
      const place = useArea(list, this, area => {
        if (area.height > 1 && area.width > 1) return na
        const line = getTextLine(area, findDirection(area))
        return lookupIndex(value ?? '', matchMode, line, this.budget, searchMode)
      })
      if (isError(place)) return place
      return place === -1 ? na : place + 1
    },
  }),

  OFFSET: {
    ...referenceFunctions.OFFSET!,
    call(start, rows, cols, height, width) {
      const high = turnForward(rows as number, height as number | undefined)
      const wide = turnForward(cols as number, width as number | undefined)
      return moveReference.apply(this, [start, high.from, wide.from, high.size, wide.size])
    },
  },

  ISREF: defineFunction({
    args: [table],
    call: source => source instanceof RefValue,
  }),
  /** The number of a tab, from 1 on: of a reference's, of one with that name, or the formula's own. */
  SHEET: defineFunction({
    args: [optional(table)],
    call(source) {
      const name = source && !(source instanceof RefValue) ? source.resolve(this) : undefined
      const sheet =
        typeof name === 'string'
          ? this.workbook.getSheetByName(name)
          : this.getInstance(source instanceof RefValue ? source : RefValue.fromCell(origin))
      return sheet ? this.workbook.listSheets().indexOf(sheet) + 1 : na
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
      if (!corner) return refError
      switch (kind.toLowerCase()) {
        case 'row':
          return corner.row + 1
        case 'col':
          return corner.col + 1
        case 'address':
          return coordToLabel({ ...corner, isRowAbs: true, isColAbs: true })
        case 'contents':
          return cutReference(source, corner)
        case 'type': {
          const value = cutReference(source, corner).resolve(this, keepNullReading)
          if (value === null) return 'b'
          return typeof value === 'string' ? 'l' : 'v'
        }
        case 'filename': {
          // Only the sheet's own name is known, which stands behind "]".
          this.markBeyondEngine()
          const { sheetId } = this.getInstance(source)!
          return `[]${this.workbook.getNameById(sheetId)}`
        }
        default:
          this.markBeyondEngine()
          return valueError
      }
    },
  }),
}

/** A size below 0 reaches up or to the left, from where the others begin. */
function turnForward(from: number, size: number | undefined) {
  return size !== undefined && size < 0 ? { from: from + size + 1, size: -size } : { from, size }
}

function findDirection({ height, width }: CellArea): Direction {
  return height > 1 || width === 1 ? 'down' : 'across'
}

/** The value at a place of a row or column. Both count from the source's corner. */
function readCell(
  source: EvalValue,
  place: number,
  line: number,
  direction: Direction,
  context: EvalContext,
): FunctionResult {
  const [row, col] = direction === 'down' ? [place, line] : [line, place]
  if (source instanceof RefValue) {
    const { from } = getCorners(source, context)!
    const cell = cutReference(source, { row: from.row + row, col: from.col + col })
    return cell.resolve(context, keepNullReading) as FunctionResult
  }
  return useArea(source, context, area => area.getValue(row, col)) as FunctionResult
}
