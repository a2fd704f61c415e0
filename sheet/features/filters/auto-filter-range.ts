import type { Sheet } from '../../model/cells/sheet.ts'
import type { RangeJson } from '../../model/workbook/snapshot.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { Filter } from './filter.ts'

/**
 * The range of a new filter. A selected cell stands for all data around it, and cells of one row for these and the
 * data below.
 */
export function getAutoFilterRange(sheet: Sheet, selected: RangeJson): RangeJson {
  const [top, left, bottom, right] = selected
  if (top !== bottom) return selected
  if (left === right) return sheet.getNonEmptyNeighborRange(selected)
  let last = top
  while (
    last + 1 < sheet.countRows() &&
    !sheet.isEmptyRange(new SheetRange(last + 1, left, last + 1, right))
  ) {
    last++
  }
  return [top, left, last, right]
}

/** The filter's range together with data that is about to come right below it. Undefined where it comes elsewhere. */
export function growByData(sheet: Sheet, filter: Filter, data: SheetRange): SheetRange | undefined {
  const { range } = filter
  if (!range || !filter.isFilterEnabled() || data.from.row < range.from.row) return undefined
  const below = range.clone()
  below.from.row = range.to.row + 1
  below.to.row = below.from.row
  if (!below.overlaps(data)) return undefined
  below.to.row = data.to.row
  if (!sheet.isEmptyRange(below)) return undefined
  const grown = range.clone()
  grown.to.row = data.to.row
  return grown
}
