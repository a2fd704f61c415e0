/*
 * Counts values in three ways: those that are numbers, those that are not null, and cells that
 * show nothing. COUNT and COUNTA filter flattened lists, while COUNTBLANK works on the area behind
 * a reference. An empty text therefore counts for both COUNTA and COUNTBLANK.
 */
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import {
  anything,
  countConstants,
  filled,
  keepNull,
  reference,
  withErrors,
} from '../../evaluate/argument.ts'
import { defineFunction, type FunctionFamily } from '../../evaluate/formula-function.ts'
import { flatten } from '../../evaluate/value-lists.ts'
import { type CellArea, useArea } from '../cell-area.ts'
import { defineList } from '../define-list.ts'
import { pickNumbers } from './numeric-values.ts'

const values = filled(anything)

export const countFunctions: FunctionFamily = {
  COUNT: defineList(withErrors(countConstants(values)), areas => pickNumbers(areas).length, 'none'),
  COUNTA: defineList(
    withErrors(keepNull(values)),
    areas => flatten(areas).filter(value => value !== null).length,
    'none',
  ),
  COUNTBLANK: defineFunction({
    args: [reference],
    hint: 'none',
    call(source) {
      return useArea(source, this, countBlank)
    },
  }),
}

/** Empty cells and those that show nothing, also where the range reaches beyond the sheet. */
function countBlank(area: CellArea): number | ErrorValue {
  // Starts from the full size and takes off the held cells that show something: B1:B200 with three
  // filled cells gives 200 - 3 = 197.
  let count = area.height * area.width
  let failure: ErrorValue | undefined
  area.forEachHeld((row, col) => {
    const value = area.getValue(row, col)
    // The first error met is kept, and replaces the count at the end.
    if (isError(value)) failure ??= value
    else if (value !== null && value !== '') count--
  })
  return failure ?? count
}
