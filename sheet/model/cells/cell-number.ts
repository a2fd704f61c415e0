import { sheetLimits } from './sheet-limits.ts'

/** The place of a cell as one number, for look-ups that make no text or object for each cell. */
export function getCellNumber(row: number, col: number): number {
  return row * sheetLimits.cols + col
}
