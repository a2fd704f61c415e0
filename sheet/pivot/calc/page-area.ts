import type { PivotField } from '../table/pivot-field.ts'
import type { PivotTable } from '../table/pivot-table.ts'
import type { ResultCell } from './result-cell.ts'

/** For each page field its name and, beside it, what is let through */
export function fillPageArea(table: PivotTable): ResultCell[][] {
  return table
    .getAxisPivotFields('page')
    .map(field => [{ value: field.getName(), numFmt: null }, readPageFilter(table, field)])
}

/** Says which items are shown. Those that a condition leaves out count as shown, unlike those hidden one by one. */
function readPageFilter({ locale }: PivotTable, field: PivotField): ResultCell {
  const visible = field.items.filter(({ hidden }) => !hidden)
  const [only] = visible
  const numFmt = field.getNumFmt()
  if (visible.length === field.items.length) {
    return { value: locale.getText('page_filter_all'), numFmt }
  }
  if (!only) return { value: '', numFmt }
  if (visible.length > 1) {
    return { value: locale.getText('page_filter_multi_item', visible.length), numFmt }
  }
  return { value: only.caption ?? only.value, numFmt: field.getItemNumFmt(only) }
}
