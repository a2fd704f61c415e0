import type { Sheet } from '../../model/cells/sheet.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { RangeAddress } from '../../syntax/range-address.ts'

/** The ranges of a rule. What names no cells of the sheet is left out. */
export function readRanges(labels: readonly string[] | undefined, sheet: Sheet): SheetRange[] {
  return (labels ?? [])
    .map(label => RangeAddress.textToRange(label, sheet))
    .filter(range => range !== null)
}
