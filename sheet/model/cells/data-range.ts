import { SheetRange } from '../../range/sheet-range.ts'
import type { RangeJson } from '../workbook/snapshot.ts'
import type { SheetBase } from './sheet-base.ts'

/** A sheet that knows which of its lines are hidden. */
interface SheetWithHiddenLines extends SheetBase {
  isHiddenRow(row: number): boolean
  isHiddenCol(col: number): boolean
}

/** Cells side by side in one row or one column: [top, left, bottom, right]. */
type Strip = RangeJson

/**
 * Grows the bounds over all non-empty cells that touch them at a side. A cell at a corner joins only when
 * the block has grown beside it.
 */
export function expandDataRange(sheet: SheetBase, bounds: RangeJson): RangeJson {
  const merges = sheet.getPlugin('orliMergeCell')
  const lastRow = sheet.countRows() - 1
  const lastCol = sheet.countCols() - 1
  let block = bounds
  const strips = listNeighbours(block, null)
  // A plain loop over a growing list: new strips are probed after the old ones.
  for (const [top, left, bottom, right] of strips) {
    for (let row = Math.max(top, 0); row <= Math.min(bottom, lastRow); row++) {
      for (let col = Math.max(left, 0); col <= Math.min(right, lastCol); col++) {
        const corner = merges?.getMergedRange(row, col)?.getTopLeftCorner() ?? { row, col }
        if (includes(block, corner.row, corner.col)) continue
        if (sheet.isEmptyCell(corner.row, corner.col)) continue
        const grown = SheetRange.fromArray([...block])
        grown.expand(corner)
        const next = (merges?.expandSelection(grown) ?? grown).toArray()
        strips.push(...listNeighbours(next, block))
        block = next
      }
    }
  }
  return block
}

/** The cells around a block: above, below, left, right. Those around `known` were listed before. */
function listNeighbours(block: RangeJson, known: RangeJson | null): Strip[] {
  const [top, left, bottom, right] = block
  const [knownTop, knownLeft, knownBottom, knownRight] = known ?? block
  const strips: Strip[] = []
  const addRow = (row: number, isKnown: boolean) => {
    if (!isKnown) strips.push([row, left, row, right])
    else strips.push([row, left, row, knownLeft - 1], [row, knownRight + 1, row, right])
  }
  const addCol = (col: number, isKnown: boolean) => {
    if (!isKnown) strips.push([top, col, bottom, col])
    else strips.push([top, col, knownTop - 1, col], [knownBottom + 1, col, bottom, col])
  }
  addRow(top - 1, known !== null && top === knownTop)
  addRow(bottom + 1, known !== null && bottom === knownBottom)
  addCol(left - 1, known !== null && left === knownLeft)
  addCol(right + 1, known !== null && right === knownRight)
  return strips
}

function includes([top, left, bottom, right]: RangeJson, row: number, col: number): boolean {
  return top <= row && row <= bottom && left <= col && col <= right
}

/**
 * Cuts empty and hidden rows and columns off the edges of the range. Its first row with data is taken for
 * the header: it alone decides which columns belong to it. A single cell stands for the block of data around it. Null
 * when there is no data.
 */
export function trimDataRange(sheet: SheetWithHiddenLines, range: SheetRange): SheetRange | null {
  let [top, left, bottom, right] = range.isSingle()
    ? expandDataRange(sheet, range.toArray())
    : range.toArray()

  const hasData = (row: number) => {
    if (sheet.isHiddenRow(row)) return false
    for (let col = left; col <= right; col++) if (!sheet.isEmptyCell(row, col)) return true
    return false
  }
  const hasHeader = (col: number) => !sheet.isHiddenCol(col) && !sheet.isEmptyCell(top, col)

  while (top <= bottom && !hasData(top)) top++
  if (top > bottom) return null
  while (left <= right && !hasHeader(left)) left++
  while (left <= right && !hasHeader(right)) right--
  if (left > right) return null
  while (top <= bottom && !hasData(bottom)) bottom--
  return new SheetRange(top, left, bottom, right)
}
