import { sheetLimits } from '#sheet/model/cells/sheet-limits.ts'
import type { SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'
import { usualRowHeight } from '../sheets/sheet-size.ts'
import type { SheetDrawing } from './anchored-source.ts'

/** px of rows and columns that have no size of their own */
const usualSize = { row: usualRowHeight, col: 64 } as const

/** A sheet with its drawings, and with so many rows and columns that they lie on it. */
export function addDrawings(
  snapshot: SheetSnapshot,
  drawing: readonly SheetDrawing[],
): SheetSnapshot {
  if (!drawing.length) return snapshot
  const endOf = (axis: 'row' | 'col', limit: number) =>
    Math.min(
      limit,
      drawing.reduce((end, { pos }) => Math.max(end, findEnd(pos, axis)), 0),
    )
  return {
    ...snapshot,
    rowCount: Math.max(snapshot.rowCount ?? 0, endOf('row', sheetLimits.rows)),
    colCount: Math.max(snapshot.colCount ?? 0, endOf('col', sheetLimits.cols)),
    drawing,
  }
}

/** How many rows or columns a drawing needs. They count from 0, so one is added, and another one to spare. */
function findEnd(pos: SheetDrawing['pos'], axis: 'row' | 'col'): number {
  if ('to' in pos) return pos.to[axis] + 2
  const size = axis === 'row' ? pos.height : pos.width
  const offset = 'from' in pos ? 0 : pos[axis === 'row' ? 'top' : 'left']
  const first = 'from' in pos ? pos.from[axis] : 0
  return first + Math.ceil((offset + size) / usualSize[axis]) + 2
}
