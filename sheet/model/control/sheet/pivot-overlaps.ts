import type { Corners } from '../../../range/coord.ts'
import { subtractRange } from '../../../range/range-sets.ts'
import { SheetRange } from '../../../range/sheet-range.ts'
import type { Sheet } from '../../cells/sheet.ts'

/** How much of a pivot table a set of ranges covers. */
export const OverlapType = { none: 0, partial: 1, full: 2 } as const
export type OverlapType = (typeof OverlapType)[keyof typeof OverlapType]

interface PivotLocation {
  readonly range?: Readonly<Corners> | null
  readonly pageRanges?: readonly Readonly<Corners>[]
}

interface PlacedTable {
  readonly location: PivotLocation
}

type GetOverlap = (location: PivotLocation, ranges: readonly SheetRange[]) => OverlapType

/** Where a pivot table stands: its body, if it has one yet, and its page fields */
export function getPivotLocationRanges({ range, pageRanges = [] }: PivotLocation): SheetRange[] {
  return [...(range ? [range] : []), ...pageRanges].map(area => SheetRange.fromRange(area))
}

/** The ranges of all pivot tables on the sheet */
export function listPivotRanges(sheet: Sheet): SheetRange[] {
  return listTables(sheet).flatMap(({ location }) => getPivotLocationRanges(location))
}

function listTables(sheet: Sheet): readonly PlacedTable[] {
  return sheet.getWorkbook().getPivotTableManager().listPivotTableLocations(sheet.sheetId)
}

/** Whether the ranges cover some pivot table only in part. */
export function cutsPivotTable(
  sheet: Sheet,
  ranges: readonly SheetRange[],
  getOverlap?: GetOverlap,
): boolean {
  return classifyPivotTablesByOverlap(ranges, listTables(sheet), getOverlap).partial.length > 0
}

export function overlapsPivotTable(sheet: Sheet, range: SheetRange): boolean {
  return listPivotRanges(sheet).some(one => one.overlaps(range))
}

/** The tables that the ranges cover, wholly or in part */
export function classifyPivotTablesByOverlap<Table extends PlacedTable>(
  ranges: readonly SheetRange[],
  tables: readonly Table[],
  getOverlap: GetOverlap = getPivotOverlapKind,
): { readonly full: readonly Table[]; readonly partial: readonly Table[] } {
  const kinds = new Map(tables.map(table => [table, getOverlap(table.location, ranges)]))
  return {
    full: tables.filter(table => kinds.get(table) === OverlapType.full),
    partial: tables.filter(table => kinds.get(table) === OverlapType.partial),
  }
}

/** How much of the table the ranges have together */
export function getPivotOverlapKind(
  location: PivotLocation,
  ranges: readonly SheetRange[],
): OverlapType {
  let rest = getPivotLocationRanges(location)
  let isCut = false
  for (const range of ranges) {
    const { newRanges, removeRanges } = subtractRange(rest, range.clone().normalize())
    isCut ||= removeRanges.length > 0
    rest = newRanges
  }
  if (!isCut) return OverlapType.none
  return rest.length === 0 ? OverlapType.full : OverlapType.partial
}

/**
 * Like `getPivotOverlapKind`, for whole rows or columns. Those between the page fields and the body of a table are
 * empty, but it needs them.
 */
export function getLineOverlapKind(
  location: PivotLocation,
  lines: readonly SheetRange[],
): OverlapType {
  const overlap = getPivotOverlapKind(location, lines)
  const [first, ...others] = getPivotLocationRanges(location)
  if (overlap !== OverlapType.none || !first) return overlap
  for (const area of others) first.expandByRange(area)
  return lines.some(line => line.overlaps(first)) ? OverlapType.partial : OverlapType.none
}
