import type { RangeAddress } from '../../syntax/range-address.ts'

/** Ranges of one sheet that stand in rows and columns, as a table with gaps does. */
export interface RangeGrid {
  readonly sheetId: string
  readonly blocks: readonly (readonly RangeAddress[])[]
}

/** Undefined for ranges that make no grid. */
export function findRangeGrid(ranges: readonly RangeAddress[]): RangeGrid | undefined {
  const sheetId = ranges[0]?.sheetInfo?.sheetId
  if (!sheetId || ranges.some(range => range.sheetInfo?.sheetId !== sheetId)) return undefined
  const blocks: RangeAddress[][] = []
  for (const range of ranges) {
    const former = blocks.at(-1)?.at(-1)
    const isBeside = former?.from.row === range.from.row && former.to.row === range.to.row
    if (isBeside) blocks.at(-1)!.push(range)
    else blocks.push([range])
  }
  const [first] = blocks
  const isRegular = blocks.every(
    row =>
      row.length === first!.length &&
      row.every(({ from, to }, at) => {
        const above = first![at]!
        return from.col === above.from.col && to.col === above.to.col
      }),
  )
  return isRegular ? { sheetId, blocks } : undefined
}
