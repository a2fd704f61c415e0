import { sheetLimits } from '../../model/cells/sheet-limits.ts'

/** Rows of a block near the top of a sheet, as a power of 2 */
const blockBits = 7
/** From row 2 ** 15 on, each band of rows is as long as all before it, and has as many blocks as any other. */
const firstBand = 15
const blocksInBand = 128

/**
 * The block of rows to which a row belongs. Blocks have 128 rows near the top of a sheet and more further
 * down, where less is written, so that a million rows need only 896.
 */
export function formulaBlockIndex(row: number): number {
  if (row < 2 ** firstBand) return row >> blockBits
  const band = 31 - Math.clz32(row)
  const blocksBefore = 2 ** (firstBand - blockBits) + blocksInBand * (band - firstBand)
  return blocksBefore + Math.floor((blocksInBand * (row - 2 ** band)) / 2 ** band)
}

/** References may reach beyond the last row that a sheet can have. */
export function getRowBlock(row: number): number {
  return formulaBlockIndex(Math.min(row, sheetLimits.rows - 1))
}

/** 16 columns a block */
export function getColBlock(col: number): number {
  return Math.min(col, sheetLimits.cols - 1) >> 4
}
