import type { Sheet } from '../../cells/sheet.ts'
import type { Corners } from '../../range/coord.ts'
import { subtractRange } from '../../range/range-sets.ts'
import { OverlapType, SheetRange } from '../../range/sheet-range.ts'

interface PlacedTable {
  readonly location: {
    readonly range?: Readonly<Corners> | null
    readonly pageRanges?: readonly Readonly<Corners>[]
  }
}

/** Where a pivot table stands: its body, if it has one yet, and its page fields */
export function listPivotAreas({ location }: PlacedTable): SheetRange[] {
  const { range, pageRanges = [] } = location
  return [...(range ? [range] : []), ...pageRanges].map(area => SheetRange.fromRange(area))
}

/** The places of each pivot table of the sheet. */
export function listPivotRanges(sheet: Sheet): SheetRange[][] {
  const tables = sheet.getWorkbook().getPivotTableManager().listPivotTableLocations(sheet.sheetId)
  return (tables ?? []).map(listPivotAreas)
}

/** Whether the ranges have a part of some pivot table and leave another. */
export function cutsPivotTable(
  sheet: Sheet,
  ranges: readonly SheetRange[],
  getOverlap = getOverlapType,
): boolean {
  return listPivotRanges(sheet).some(areas => getOverlap(areas, ranges) === OverlapType.partial)
}

export function overlapsPivotTable(sheet: Sheet, range: SheetRange): boolean {
  return listPivotRanges(sheet).some(table => table.some(one => one.overlaps(range)))
}

/** How much of the areas the cuts have together */
export function getOverlapType(
  areas: readonly SheetRange[],
  cuts: readonly SheetRange[],
): OverlapType {
  let rest = [...areas]
  let isCut = false
  for (const cut of cuts) {
    const { newRanges, removeRanges } = subtractRange(rest, cut.clone().normalize())
    isCut ||= removeRanges.length > 0
    rest = newRanges
  }
  if (!isCut) return OverlapType.none
  return rest.length === 0 ? OverlapType.full : OverlapType.partial
}

/**
 * The same for whole rows or columns. Those between the page fields and the body of a table are empty, but
 * it needs them.
 */
export function getLineOverlapType(
  areas: readonly SheetRange[],
  lines: readonly SheetRange[],
): OverlapType {
  const overlap = getOverlapType(areas, lines)
  const [first, ...others] = areas
  if (overlap !== OverlapType.none || !first) return overlap
  const bound = first.clone()
  for (const area of others) bound.expandByRange(area)
  return lines.some(line => line.overlaps(bound)) ? OverlapType.partial : OverlapType.none
}
