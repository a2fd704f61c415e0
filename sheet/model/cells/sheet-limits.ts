/** As many rows and columns as the file formats know. What lies beyond is damage, and never read. */
export const sheetLimits = { rows: 1_048_576, cols: 16_384 } as const

/** Cells that are merged with others. More would stop the page for seconds: those beyond stand side by side. */
export const mostMerged = 100_000

/** Rows and columns are in no more groups, one inside the other: the file formats have no numbers for them. */
export const deepestLineGroup = 8

/** The row or column that the key of a record names, -1 where there can't be one. */
export function readLineIndex(key: string | number, limit: number): number {
  const index = Number(key)
  return Number.isInteger(index) && index >= 0 && index < limit ? index : -1
}
