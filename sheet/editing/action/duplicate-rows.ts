import type { Sheet } from '../../model/cells/sheet.ts'
import { Message } from '../../model/workbook/message.ts'
import type { BlockSize, RangeJson } from '../../model/workbook/snapshot.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { demand } from './refusal.ts'

export interface DuplicateRows {
  readonly dataRange: SheetRange
  /** Places of the records that stay, counted from the first */
  readonly remainRows: readonly number[]
  readonly remainCount: number
  readonly deletedCount: number
  /** Records, up to the last one that holds anything; all where none does */
  readonly dataCount: number
  /** How many of these stay */
  readonly remainDataCount: number
  readonly cellHeight: number
  readonly cellWidth: number
}

/**
 * What each record of the data takes: more than one cell where cells are merged alike. Nothing
 * where merged cells differ in size, or stand across the records.
 */
function findBlockSize(sheet: Sheet, range: SheetRange): BlockSize | undefined {
  const merges = sheet.getMergePlugin()
  const [first] = merges?.getOverlap(range) ?? []
  if (!first) return { height: 1, width: 1 }
  const [height, width] = [first.getHeight(), first.getWidth()]
  const [top, left, bottom, right] = range.toArray()
  for (let row = top; row <= bottom; row += height) {
    for (let col = left; col <= right; col += width) {
      const merged = merges?.getMergedRange(row, col) ?? new SheetRange(row, col, row, col)
      const wanted = new SheetRange(row, col, row + height - 1, col + width - 1)
      if (!merged.isEqual(wanted)) return undefined
    }
  }
  return { height, width }
}

/**
 * The range to compare: what is selected or, where that is empty or a single record, the data around it, which `select`
 * shows to the person. `suggestRange` is that data where only a column of it is selected.
 */
export function findComparedRange(
  sheet: Sheet | null | undefined,
  selected: readonly RangeJson[],
  select: (range: SheetRange) => void,
): { readonly range: SheetRange; readonly suggestRange?: SheetRange } {
  const [only, ...others] = selected
  demand(others.length === 0, Message.REMOVE_DUP_MULTI_RANGE)
  demand(sheet && only, Message.REMOVE_DUP_NO_DATA)
  let range = SheetRange.fromArray([...only]).normalize()
  for (;;) {
    const size = findBlockSize(sheet, range)
    demand(size, Message.REMOVE_DUP_NOT_ALIGNED)
    const region = SheetRange.fromArray([...sheet.getNonEmptyNeighborRange(range.toArray())])
    const isWhole = region.isEqual(range)
    const isEmpty = sheet
      .getRangeTexts(range)
      .flat()
      .every(text => !text)
    if (!isEmpty && range.getHeight() > size.height) {
      const isNarrow = range.getWidth() <= size.width && !isWhole
      return isNarrow ? { range, suggestRange: region } : { range }
    }
    demand(!isWhole, isEmpty ? Message.REMOVE_DUP_NO_DATA : Message.REMOVE_DUP_ONE_ROW)
    select(region)
    range = region
  }
}

/**
 * Of records that are alike in the flagged columns, the first stays. Undefined where merged cells are in the way, or
 * there is nothing below the header.
 */
export function findDuplicateRows(
  sheet: Sheet,
  range: SheetRange,
  columns: readonly boolean[],
  hasHeader = false,
): DuplicateRows | undefined {
  const dataRange = range.clone().normalize()
  if (hasHeader) {
    const [row, left, , right] = dataRange.toArray()
    const header = new SheetRange(row, left, row, right)
    sheet.getMergePlugin()?.expandSelection(header)
    dataRange.from.row = header.to.row + 1
  }
  if (dataRange.from.row > dataRange.to.row) return undefined
  const size = findBlockSize(sheet, dataRange)
  if (!size) return undefined
  const { height: cellHeight, width: cellWidth } = size
  const texts = sheet.getRangeTexts(dataRange, { rowStep: cellHeight, colStep: cellWidth })
  const flags = columns.filter((_, col) => col % cellWidth === 0)
  const seen = new Set<string>()
  const remainRows = texts.flatMap((row, place) => {
    const key = JSON.stringify(row.filter((_, col) => flags[col]))
    if (seen.has(key)) return []
    seen.add(key)
    return place
  })
  const last = texts.findLastIndex(row => row.some(Boolean))
  const dataCount = last < 0 ? texts.length : last + 1
  return {
    dataRange,
    remainRows,
    remainCount: remainRows.length,
    deletedCount: texts.length - remainRows.length,
    dataCount,
    remainDataCount: remainRows.filter(place => place < dataCount).length,
    cellHeight,
    cellWidth,
  }
}
