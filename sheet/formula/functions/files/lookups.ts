/*
 * Finds the place of a value in a row or column and gives that place, or what stands at the same
 * place elsewhere. Places count from 0 inside, with -1 for none, and XMATCH adds 1 at the end.
 * LOOKUP takes two steps: it searches the list, then reads one cell through readCell, either from
 * the list itself or from the range of results.
 */
import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import {
  anything,
  integer,
  keepNull,
  optional,
  reference,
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
import { type Direction, getLine, getTextLine, lookupFunctions } from '../lookup/lookup.ts'
import { getCorners, withCorners } from '../lookup/reference-corners.ts'
import { isMatchMode, isSearchMode, lookupIndex, MatchMode } from '../lookup/search.ts'

/**
 * Errors are let through to the call, which hands them back as its result.
 */
const table = withErrors(reference)
const { call: match } = lookupFunctions.MATCH!

export const fileLookups: FunctionFamily = {
  /**
   * Searches the first column of the list, or the first row where the list is wider than high. Without a range of results
   * it gives what stands at the same place of the last column or row.
   */
  LOOKUP: defineFunction({
    args: [keepNull(anything), table, optional(table)],
    call(value, list, results) {
      const found = useArea(list, this, area => {
        const direction: Direction = area.width > area.height ? 'across' : 'down'
        const line = getLine(area, direction)
        const place = lookupIndex(value, MatchMode.NextLittler, line, this)
        // For a list 2 wide and 5 high, "last" is 1, the second column. In a list of one column it
        // is 0, so the found value itself is the result.
        return { place, direction, last: (direction === 'down' ? area.width : area.height) - 1 }
      })
      if (isError(found)) return found
      const { place, direction, last } = found
      if (place === -1) return errors.na
      if (!results) return readCell(list, place, last, direction, this)
      // The results have a direction of their own: a place found down A1:A3 can be read across
      // C1:E1, where place 1 is D1.
      const side = useArea(results, this, findDirection)
      return isError(side) ? side : readCell(results, place, 0, side, this)
    },
  }),
  /** An error in place of the list is the result. */
  MATCH: {
    ...lookupFunctions.MATCH!,
    call(value, list, ...type) {
      const cells = list as EvalValue
      if (cells.isError()) return cells.value as ErrorValue
      return match.apply(this, [value, list, ...type])
    },
  },
  XMATCH: defineFunction({
    args: [withErrors(anything), table, optional(integer), optional(integer)],
    call(value, list, matchMode = 0, searchMode = 1) {
      // Modes are checked first, so a wrong one gives #VALUE! whatever the list holds.
      if (!isMatchMode(matchMode) || !isSearchMode(searchMode)) return errors.value
      const place = useArea(list, this, area => {
        if (area.height > 1 && area.width > 1) return errors.na
        const line = getTextLine(area, findDirection(area))
        // A missing value is searched for as an empty text.
        return lookupIndex(value ?? '', matchMode, line, this, searchMode)
      })
      if (isError(place)) return place
      return place === -1 ? errors.na : place + 1
    },
  }),
}

/**
 * A single cell counts as a column. So does an area 2 high and 3 wide, though LOOKUP searches a
 * list of that shape across.
 */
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
    // The place is counted from the range's first corner without regard to its end: place 2 with
    // results in C1:C2 leads to C3.
    const { from } = getCorners(source, context)!
    const cell = withCorners(source, { row: from.row + row, col: from.col + col })
    return cell.resolve(context, keepNullReading) as FunctionResult
  }
  return useArea(source, context, area => area.getValue(row, col)) as FunctionResult
}
