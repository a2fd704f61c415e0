import type { GridStep } from '#kit/core/dom/arrow-step.ts'

/** A cell of a grouped table; without a category it is in the header. */
export interface GroupCell {
  readonly category: string | undefined
  /** Among the rows of the category that show */
  readonly row: number
  readonly col: number
}

/** A category, with how many of its rows show: none while it is folded */
export interface ShownCategory {
  readonly key: string
  readonly rowCount: number
}

/**
 * The cell one step away, past folded categories; undefined beyond the last row. Its column may be one
 * that the table doesn't have.
 */
export function cellBeside(
  cell: GroupCell,
  { rows: down, columns }: GridStep,
  categories: readonly ShownCategory[],
): GroupCell | undefined {
  const col = cell.col + columns
  if (down === 0) return { ...cell, col }
  const place = categories.findIndex(({ key }) => key === cell.category)
  const row = cell.row + down
  if (row >= 0 && row < (categories[place]?.rowCount ?? 0)) return { ...cell, row, col }
  const isOpen = ({ rowCount }: ShownCategory) => rowCount > 0
  if (down > 0) {
    const next = categories.slice(place + 1).find(isOpen)
    return next && { category: next.key, row: 0, col }
  }
  const above = categories.slice(0, Math.max(place, 0)).findLast(isOpen)
  if (!above) return { category: undefined, row: -1, col }
  return { category: above.key, row: above.rowCount - 1, col }
}
