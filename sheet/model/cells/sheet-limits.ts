/** As many rows and columns as the file formats know. What lies beyond is damage, and never read. */
export const sheetLimits = { rows: 1_048_576, cols: 16_384 } as const

/** Merged ranges of a sheet. More would stop the page for seconds: the cells of those beyond stay apart. */
export const mostMerged = 100_000

/** How deep groups of rows or columns can be nested */
export const deepestLineGroup = 8

/** The row or column that the key of a record names, -1 where there can't be one. */
export function readLineIndex(key: string | number, limit: number): number {
  const index = Number(key)
  return Number.isInteger(index) && index >= 0 && index < limit ? index : -1
}
