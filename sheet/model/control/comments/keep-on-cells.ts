import { type Axis, axes } from '../../../range/coord.ts'
import type { MoveSections } from '../../../range/move-sections.ts'
import type { SheetRange } from '../../../range/sheet-range.ts'
import type { Sheet } from '../../cells/sheet.ts'
import { getLineHook } from '../../plugin/line-hooks.ts'
import type { Workbook } from '../../workbook/workbook.ts'

/** Rows or columns that are about to be removed */
interface RemovedLines {
  readonly sheetId: string
  readonly axis: Axis
  /** of the first */
  readonly index: number
  readonly amount: number
}

/**
 * Has comments move with their cells from now on. Those whose lines are about to go are handed to `clear`, so that an undo
 * is told of them.
 */
export function keepCommentsOnCells(
  workbook: Workbook,
  clear: (lines: RemovedLines) => void,
): void {
  const { hooks } = workbook
  for (const axis of axes) {
    hooks.add(
      getLineHook('afterCreate', axis),
      ({ sheetId }: Sheet, index: number, amount: number) =>
        workbook.getCommentStore()?.createRowCol(sheetId, axis, index, amount),
    )
    hooks.add(
      getLineHook('beforeRemove', axis),
      ({ sheetId }: Sheet, index: number, amount: number) =>
        clear({ sheetId, axis, index, amount }),
    )
    hooks.add(
      getLineHook('afterRemove', axis),
      ({ sheetId }: Sheet, index: number, amount: number) =>
        workbook.getCommentStore()?.removeRowCol(sheetId, axis, index, amount),
    )
    hooks.add(getLineHook('afterMove', axis), ({ sheetId }: Sheet, sections: MoveSections) =>
      workbook.getCommentStore()?.[axis === 'row' ? 'moveRow' : 'moveCol'](sheetId, sections),
    )
  }
  hooks.add('afterSort', (sheet: Sheet, order: readonly number[], range: SheetRange) =>
    workbook.getCommentStore()?.sort(sheet.sheetId, order, range),
  )
}
