/*
 * Finds a value in a row or column and gives its place or what stands beside it. Each function
 * checks its arguments, opens the cells with `useArea`, and hands one line of them to
 * `lookupIndex`, which gives a place from 0, -1 for nothing found, or an error. For ranges, the
 * place is turned back into a reference, so that only the cells needed are read.
 */
import { getFirstValue } from '../../../shared/first-value.ts'
import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import {
  anything,
  boolean,
  integer,
  keepNull,
  number,
  optional,
  reference,
  single,
  withErrors,
} from '../../evaluate/argument.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { EvalValue } from '../../evaluate/eval-value.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
  type FunctionResult,
} from '../../evaluate/formula-function.ts'
import { keepNullReading } from '../../evaluate/reading-options.ts'
import { RefValue } from '../../evaluate/ref-value.ts'
import {
  type CellArea,
  getExtent,
  hasSameHeight,
  hasSameWidth,
  readRows,
  useArea,
} from '../cell-area.ts'
import { getCorners, withCorners } from './reference-corners.ts'
import {
  isBinary,
  isMatchMode,
  isSearchMode,
  lookupIndex,
  MatchMode,
  type SearchVector,
} from './search.ts'

export type Direction = 'down' | 'across'

/**
 * Empty cells and errors reach the function as they are, so that it can answer itself: MATCH of a
 * cell with 1/0 gives #N/A and not #DIV/0!.
 */
const target = keepNull(withErrors(anything))
const table = withErrors(reference)

export const lookupFunctions: FunctionFamily = {
  MATCH: defineFunction({
    args: [target, table, optional(withErrors(number))],
    // `type` is a rest parameter because its length tells an argument left out, which means 1,
    // from one left empty, which means 0.
    call(value, list, ...type) {
      // What stands empty after a comma is 0.
      const order = type.length === 0 ? 1 : (type[0] ?? 0)
      if (isError(order)) return errors.value
      const mode = matchTypes.get(order)
      if (mode === undefined || !(list.isRef() || list.isArray())) return errors.na
      const place = useArea(list, this, area => {
        // The list must be a single row or column, so MATCH(5,A1:B3) gives #N/A.
        if (area.height > 1 && area.width > 1) return errors.na
        const vector = getLine(area, area.height === 1 ? 'across' : 'down')
        return lookupIndex(value, mode, vector, this)
      })
      if (isError(place)) return place
      // Places count from 0 and MATCH from 1, which is why -1 has to be handled before the
      // addition.
      return place === -1 ? errors.na : place + 1
    },
  }),

  VLOOKUP: defineTableLookup('down'),
  HLOOKUP: defineTableLookup('across'),

  XLOOKUP: defineFunction({
    args: [
      withErrors(anything),
      table,
      table,
      optional(withErrors(anything)),
      optional(integer),
      optional(integer),
    ],
    size: 'evaluate',
    result: reduceLists,
    call(value, list, results, otherwise = errors.na, matchMode = 0, searchMode = 1) {
      if (!isMatchMode(matchMode) || !isSearchMode(searchMode)) return errors.value
      // A pattern has no place in a sorted order, so a binary search can't look for it.
      if (matchMode === MatchMode.Wildcard && isBinary(searchMode)) return errors.value

      const extent = getExtent(list, this)
      const resultExtent = getExtent(results, this)
      if (isError(extent)) return extent
      if (isError(resultExtent)) return resultExtent
      if (extent.height > 1 && extent.width > 1) return errors.value
      const direction = extent.height > 1 ? 'down' : 'across'
      const fits = direction === 'down' ? hasSameHeight : hasSameWidth
      // Results may be wider than a list that runs down, but need its height, or a place could lie
      // outside them.
      if (!fits(extent, resultExtent)) return errors.value

      const place = useArea(list, this, area => {
        // Both sides read empty cells as empty text, so an empty value can find an empty cell.
        return lookupIndex(value ?? '', matchMode, getTextLine(area, direction), this, searchMode)
      })
      if (isError(place)) return place
      return place === -1 ? otherwise : getResult(results, place, direction, this)
    },
  }),
}

/**
 * Type 0 allows wildcards, so "b*" finds B2. A number that isn't in the map makes MATCH give #N/A.
 */
const matchTypes: ReadonlyMap<number, MatchMode> = new Map([
  [1, MatchMode.NextLittler],
  [0, MatchMode.Wildcard],
  [-1, MatchMode.NextGreater],
])

/** Down the first column for a value further right, or across the first row for one further down. */
function defineTableLookup(direction: Direction): FormulaFunction {
  const isDown = direction === 'down'
  return defineFunction({
    args: [target, table, withErrors(integer), optional(withErrors(single(boolean)))],
    call(value, cells, index, ...sorted) {
      // Looking for an empty cell finds nothing, unlike in XLOOKUP.
      if (value === null || value === undefined) return errors.na
      if (isError(index) || isError(sorted[0]) || index < 1) return errors.value
      if (cells.isError()) return cells.value as ErrorValue
      if (cells.isValue()) return errors.na
      // What stands empty after a comma is FALSE.
      const mode = sorted.length === 0 || sorted[0] ? MatchMode.NextLittler : MatchMode.Wildcard
      const find = (area: CellArea) => lookupIndex(value, mode, getLine(area, direction), this)

      if (!(cells instanceof RefValue)) {
        return useArea(cells, this, area => {
          // The index is checked before the search, so one that is too large gives #REF! even if
          // the value is missing.
          if (index > (isDown ? area.width : area.height)) return errors.ref
          const place = find(area)
          if (place === -1) return errors.na
          return isDown ? area.getValue(place, index - 1) : area.getValue(index - 1, place)
        }) as FunctionResult
      }

      const corners = getCorners(cells, this)
      if (!corners) return errors.ref
      const { from, to } = corners
      const line = isDown ? { col: from.col + index - 1 } : { row: from.row + index - 1 }
      // A copy, since the place found is added to it below, while `from` stays the corner of the
      // range.
      const found = { ...from, ...line }
      if (found.col > to.col || found.row > to.row) return errors.ref
      // Only the first column or row is read, and one cell.
      const end = isDown ? { ...to, col: from.col } : { ...to, row: from.row }
      const place = useArea(withCorners(cells, from, end), this, find)
      if (isError(place)) return place
      if (place === -1) return errors.na
      // The place counts from the corner of the range. VLOOKUP(3,A1:B3,2,FALSE) finds 3 at place
      // 1, so B1 moves down to B2, which holds "three".
      if (isDown) found.row += place
      else found.col += place
      return withCorners(cells, found).resolve(this, keepNullReading) as FunctionResult
    },
  })
}

/** The first column or row. */
export function getLine(area: CellArea, direction: Direction): SearchVector {
  const { indexes } = area
  return direction === 'down'
    ? {
        indexes,
        // The used height keeps a search in A:A from running on to the end of the sheet.
        getLength: () => area.usedHeight,
        getValue: at => area.getValue(at, 0),
        findHeld: area.findHeldRow,
      }
    : { indexes, getLength: () => area.usedWidth, getValue: at => area.getValue(0, at) }
}

/** As `getLine`, with empty cells as empty texts, so that a search can't pass over them. */
export function getTextLine(area: CellArea, direction: Direction): SearchVector {
  const { indexes, getLength, getValue } = getLine(area, direction)
  // `??` replaces just missing values, so 0 and FALSE stay as they are.
  return { indexes, getLength, getValue: at => getValue(at) ?? '' }
}

/** The whole row or column of the results. That of a range stays a reference. */
function getResult(
  results: EvalValue,
  place: number,
  direction: Direction,
  context: EvalContext,
): FunctionResult {
  const isDown = direction === 'down'
  if (results instanceof RefValue) {
    // XLOOKUP has already measured the results without an error, so the corners are taken to
    // exist.
    const { from, to } = getCorners(results, context)!
    const line = isDown ? { row: from.row + place } : { col: from.col + place }
    // Place 1 in A1:B5 gives the reference A2:B2.
    return withCorners(results, { ...from, ...line }, { ...to, ...line })
  }
  const rows = readRows(results, context)
  const line = isDown ? [rows[place]!] : rows.map(row => [row[place]])
  // A single cell is given as a plain value and not as a 1 by 1 array.
  return line.length === 1 && line[0]!.length === 1 ? line[0]![0] : line
}

/** Where several values were looked up, each gets the first one of what was found for it. */
function reduceLists(result: unknown, context: EvalContext): unknown {
  if (!Array.isArray(result)) return result
  // XLOOKUP({3;1},A1:A5,A1:B5) finds two rows of two cells but can show one cell for each value,
  // so it gives 3 and 1.
  return result.map((row: readonly unknown[]) => row.map(one => getFirstFound(one, context)))
}

function getFirstFound(found: unknown, context: EvalContext): unknown {
  const first = getFirstValue(found)
  // Other wrapped values are opened here, while a reference is narrowed to its first cell and
  // stays a reference.
  if (!(first instanceof RefValue)) return first instanceof EvalValue ? first.value : first
  const corners = getCorners(first, context)
  if (!corners) return first
  const cell = RefValue.fromCell(corners.from, first.shName)
  // The formula's text doesn't name this cell, on which its result depends.
  cell.setImplicit()
  return cell
}
