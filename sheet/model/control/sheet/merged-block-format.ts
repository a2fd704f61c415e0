import type { SheetRange } from '../../../range/sheet-range.ts'
import { isOneCell } from '../../cells/merged-cell.ts'
import type { Sheet } from '../../cells/sheet.ts'
import type {
  CopiedFormat,
  FillDirection,
  MergedFormatChanges,
} from '../../plugin/editing-plugins.ts'
import { applyBorderPattern, type BorderChange } from '../../style/border-patterns.ts'

/**
 * What becomes of merged cells when the data is pasted or filled into the range. One merged cell that goes into another
 * leaves its outline there; anything else brings its merges along.
 */
export function getMergedCellFormatChanges(
  sheet: Sheet,
  range: SheetRange,
  { format }: { readonly format?: CopiedFormat | undefined },
  fillDirection?: FillDirection,
): MergedFormatChanges {
  const mergeCells = format?.mergeCells
  if (!format || !mergeCells?.length) return {}
  const isOneMerge = !range.isSingle() && isOneCell(sheet, range)
  if (isOneMerge && isMergedBlock(mergeCells)) {
    return { mergedBorders: modifyByMerged(sheet, range, format) }
  }
  return {
    mergeRangeChanges: sheet
      .getPlugin('orliAutofill')
      ?.getMappingMergeRanges(
        range.getTopLeftCorner(),
        range.getBottomRightCorner(),
        mergeCells,
        fillDirection ?? 'down',
        fillDirection && 'autofill',
      ),
  }
}

/** Takes the borders out of the format: only the outline of the whole block is drawn. */
export function modifyByMerged(
  sheet: Sheet,
  range: SheetRange,
  { border }: CopiedFormat,
): BorderChange[] | undefined {
  if (!border) return undefined
  const [top = null, , , left = null] = border[0]?.[0]?.b ?? []
  const [, right = null, bottom = null] = border.at(-1)?.at(-1)?.b ?? []
  for (const row of border) row.fill(null)
  return applyBorderPattern(
    sheet.countRows(),
    sheet.countCols(),
    range,
    'OUTER',
    [top, right, bottom, left],
    (row, col) => sheet.getComputedCellStyle(row, col).getBorder().b,
  )
}

/** Whether a single cell was copied, or one merged cell and nothing beside it. */
function isMergedBlock(mergeCells: NonNullable<CopiedFormat['mergeCells']>): boolean {
  const [first = []] = mergeCells
  if (mergeCells.length === 1 && first.length === 1) return true
  const [rows, cols] = first[0] ?? []
  return rows === mergeCells.length && cols === first.length
}
