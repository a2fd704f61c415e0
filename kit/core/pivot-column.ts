interface PivotColumn {
  readonly pivot?: unknown
}

/**
 * The column that stands for its whole row, as beside the pointer while rows are dragged: the first one
 * with `pivot`, else the one at the fallback index. `id` is its index.
 */
export function getPivotColumn<Column extends PivotColumn>(
  columns: readonly Column[],
  fallbackIndex: number,
): { id: number; column: Column | undefined } {
  const marked = columns.findIndex(column => column.pivot)
  const id = marked < 0 ? fallbackIndex : marked
  return { id, column: columns[id] }
}
