/** As many rows and columns as the file formats know. What lies beyond is damage, and never read. */
export const sheetLimits = { rows: 1_048_576, cols: 16_384 } as const

/** The row or column that the key of a record names, -1 where there can't be one. */
export function readLineIndex(key: string | number, limit: number): number {
  const index = Number(key)
  return Number.isInteger(index) && index >= 0 && index < limit ? index : -1
}
