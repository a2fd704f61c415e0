import type { Sheet } from '../../cells/sheet.ts'
import { subtractRange } from '../../range/range-sets.ts'
import { OverlapType, SheetRange } from '../../range/sheet-range.ts'

/** The places of each pivot table of the sheet. */
export function listPivotRanges(sheet: Sheet): SheetRange[][] {
  const tables = sheet.getWorkbook().getPivotTableManager().listPivotTableLocations(sheet.sheetId)
  return (tables ?? []).map(({ location: { range, pageRanges } }) =>
    [...(range ? [range] : []), ...pageRanges].map(one => SheetRange.fromRange(one)),
  )
}

/** Whether the ranges have a part of some pivot table and leave another. */
export function cutsPivotTable(sheet: Sheet, ranges: readonly SheetRange[]): boolean {
  return listPivotRanges(sheet).some(table => getOverlapType(table, ranges) === OverlapType.partial)
}

export function overlapsPivotTable(sheet: Sheet, range: SheetRange): boolean {
  return listPivotRanges(sheet).some(table => table.some(one => one.overlaps(range)))
}

function getOverlapType(places: readonly SheetRange[], cuts: readonly SheetRange[]): OverlapType {
  let rest = [...places]
  let isCut = false
  for (const cut of cuts) {
    const { newRanges, removeRanges } = subtractRange(rest, cut.clone().normalize())
    isCut ||= removeRanges.length > 0
    rest = newRanges
  }
  if (!isCut) return OverlapType.none
  return rest.length === 0 ? OverlapType.full : OverlapType.partial
}
