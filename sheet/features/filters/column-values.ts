import type { Sheet } from '../../model/cells/sheet.ts'
import { getTrimmedText } from './filter-conditions.ts'
import type { FilterResults } from './filter-results.ts'

/** What a filter's menu offers for a column. */
export interface ColumnValues {
  readonly value: ReadonlySet<string>
  /** Those in rows that only other columns hide. A text that also stands elsewhere is in both sets. */
  readonly filtered: ReadonlySet<string>
}

export function getColValues(sheet: Sheet, results: FilterResults, col: number): ColumnValues {
  const value = new Set<string>()
  const filtered = new Set<string>()
  for (const row of listDataRows(results)) {
    const isHiddenByOthers = results.isHiddenRow(row) && !results.isHiddenCell(row, col)
    const texts = isHiddenByOthers ? filtered : value
    texts.add(getTrimmedText(sheet, row, col))
  }
  return { value, filtered }
}

/** The fills of the column's cells, or the colours of their texts. */
export function getColColors(
  sheet: Sheet,
  results: FilterResults,
  col: number,
  background: boolean,
): Set<string> {
  const colors = new Set<string>()
  for (const row of listDataRows(results)) {
    const found = background
      ? [sheet.getComputedBackgroundColor(row, col)]
      : sheet.getComputedTextColors(row, col)
    for (const color of found) colors.add(color.toLowerCase())
  }
  return colors
}

function* listDataRows({ filter: { range } }: FilterResults): Generator<number> {
  if (!range) return
  for (let row = range.from.row + 1; row <= range.to.row; row++) yield row
}
