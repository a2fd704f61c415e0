import type { HeadingColumn, TableColumn } from '../table-types.ts'

/** A header of two rows: headings over groups of columns, beside columns that take both rows. */
export interface HeadingRows {
  readonly firstColumnRow: readonly HeadingColumn[]
  readonly secondColumnRow: readonly TableColumn[]
  /** The columns that the body has, in its order */
  readonly flattenColumns: readonly TableColumn[]
}

export const noHeadings: HeadingRows = {
  firstColumnRow: [],
  secondColumnRow: [],
  flattenColumns: [],
}

export function isHeading(column: TableColumn): boolean {
  return column.type === 'group'
}

/**
 * The columns of a group stand below its heading, wherever they were. Empty headings don't show, nor do
 * columns whose heading isn't among the given ones.
 */
export function buildHeadingRows(columns: readonly TableColumn[]): HeadingRows {
  const rows = columns.flatMap((column): { heading: HeadingColumn; columns: TableColumn[] }[] => {
    if (!isHeading(column)) {
      if (column.groupKey) return []
      const heading = { ...column, _isGroup: false, _colSpan: 1, _rowSpan: 2 }
      return [{ heading, columns: [column] }]
    }
    const below = columns.filter(other => !isHeading(other) && other.groupKey === column.field)
    if (!column.field || below.length === 0) return []
    const heading = {
      disableSort: true,
      align: 'center' as const,
      ...column,
      _isGroup: true,
      _subColumns: below,
      _colSpan: below.length,
      _rowSpan: 1,
    }
    return [{ heading, columns: below }]
  })
  return {
    firstColumnRow: rows.map(({ heading }) => heading),
    secondColumnRow: rows.flatMap(({ heading }) => heading._subColumns ?? []),
    flattenColumns: rows.flatMap(row => row.columns),
  }
}
