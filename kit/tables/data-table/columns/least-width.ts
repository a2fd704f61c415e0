import type { TableColumn } from '../table-types.ts'

/** px: the column whose values the checkboxes of categories set */
const groupBoxWidth = 84
/** px that the parts of a header cell need */
const partWidths = {
  padding: 16,
  dragHandle: 16,
  /** More padding in the last cell, clear of the scrollbar and the menu's button (`data-table.css`) */
  endOfTable: 17,
  title: 24,
  checkbox: 28,
  tip: 26,
  sorter: 12,
}

export interface ColumnUse {
  readonly canSort: boolean
  /** The checkboxes of categories set the column's values. */
  readonly hasGroupBox: boolean
}

/** px below which a column never gets: what its header cell needs, or what its definition says */
export function leastColumnWidth(
  column: TableColumn,
  headerCell: HTMLElement | undefined,
  { canSort, hasGroupBox }: ColumnUse,
): number {
  if (hasGroupBox) return groupBoxWidth
  const classes = headerCell?.classList
  const hasHandle = classes?.contains('is-draggable') && classes.contains('cell-first')
  const base =
    (hasHandle ? partWidths.dragHandle : 0) +
    (classes?.contains('last-th-cell') ? partWidths.endOfTable : 0)
  const ownWidth = Number(column.minWidth)
  if (ownWidth) return base + ownWidth
  return (
    base +
    partWidths.padding +
    (column.title ? partWidths.title : 0) +
    (column.action ? partWidths.checkbox : 0) +
    (column.tip ? partWidths.tip : 0) +
    (canSort ? partWidths.sorter : 0)
  )
}
