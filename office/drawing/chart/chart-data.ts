export type CellValue = number | string | boolean | null

/** Rows of cells. A missing cell reads as null. */
export type DataTable = readonly (readonly CellValue[])[]

/** px of a chart that nobody has given a size */
export const usualChartSize = { width: 560, height: 410 } as const

/** One long row and very many short ones would fill the memory once all are of one length. */
export const maxPaddedCells = 1_000_000

export function createDefaultData(): CellValue[][] {
  return [
    ['', 'Number 1', 'Number 2', 'Number 3', 'Number 4'],
    ['Category A', 500, 520, 540, 520],
    ['Category B', 520, 540, 560, 540],
    ['Category C', 540, 560, 580, 560],
  ]
}

/**
 * The table with rows of one length, missing cells filled with empty texts; itself where it is so
 * already, null where it has no cells. A table that would grow beyond all bounds is cut at the right.
 */
export function ensureData(table: unknown): DataTable | null {
  if (!Array.isArray(table) || !table.length) return null
  const lengths = table.map(row => (Array.isArray(row) ? row.length : 0))
  const longest = lengths.reduce((a, b) => Math.max(a, b))
  if (!longest) return null
  if (lengths.every(length => length === longest)) return table
  const width = Math.min(longest, Math.max(1, Math.floor(maxPaddedCells / table.length)))
  return table.map(row => fitRow(Array.isArray(row) ? row : [], width))
}

function fitRow(row: CellValue[], width: number): CellValue[] {
  if (row.length === width) return row
  if (row.length > width) return row.slice(0, width)
  return [...row, ...new Array<CellValue>(width - row.length).fill('')]
}
