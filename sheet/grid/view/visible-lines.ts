import type { Sheet } from '../../model/cells/sheet.ts'
import type { Axis } from '../../model/range/coord.ts'
import { SheetRange } from '../../model/range/sheet-range.ts'
import type { Span } from '../../model/range/span.ts'
import { RunBuilder } from '../../shared/line-runs.ts'
import type { LayoutPx, SheetPx } from '../geometry.ts'
import type { Viewport } from './viewport.ts'

/** The rows, or columns, that are drawn: the frozen ones first. */
export interface VisibleLines {
  readonly indices: number[]
  /** Place of the last frozen line in the list; -1 when all are hidden, false when none scrolls past. */
  readonly fixedIndex: number | false
  /** How far the first scrolled line lies under what stands before it: 0 or negative. */
  readonly firstOffset: SheetPx
}

export function listVisibleLines(
  viewport: Viewport,
  sheet: Sheet,
  axis: Axis,
  view: { readonly size: LayoutPx; readonly scroll: LayoutPx },
): VisibleLines {
  const frozen = getFrozenCount(sheet, axis)
  const lastFrozen = Math.min(viewport.getLineAt(axis, view.size), frozen - 1)
  const indices = viewport.listVisibleLines(axis, 0, lastFrozen)
  const fixedIndex = frozen === 0 ? false : indices.length - 1
  if (frozen >= sheet.countLines(axis)) return { indices, fixedIndex, firstOffset: 0 }
  const start = viewport.getLineOffset(axis, lastFrozen + 1)!
  // They fill the view, and are drawn like any others.
  if (start >= view.size) return { indices, fixedIndex: false, firstOffset: 0 }
  const first = viewport.getLineAt(axis, view.scroll + start)
  const last = viewport.getLineAt(axis, view.scroll + view.size)
  indices.push(...viewport.listVisibleLines(axis, first, last))
  const hidden = viewport.getLineOffset(axis, first)! - view.scroll - start
  return { indices, fixedIndex, firstOffset: hidden / viewport.getZoomLevel() }
}

export function getFrozenCount(sheet: Sheet, axis: Axis): number {
  const frozen = sheet.getFreezePlugin()
  return (axis === 'row' ? frozen?.fixedRowsTop : frozen?.fixedColumnsLeft) ?? 0
}

/** The visible cells of all panes. What lies between them, perhaps a whole filtered table, costs nothing. */
export function listPaneRanges(rows: VisibleLines, cols: VisibleLines): SheetRange[] {
  const [rowRuns, colRuns] = [listRuns(rows), listRuns(cols)]
  return rowRuns.flatMap(row =>
    colRuns.map(col => new SheetRange(row.from, col.from, row.to, col.to)),
  )
}

function listRuns({ indices }: VisibleLines): readonly Span[] {
  return new RunBuilder(indices).getResult()
}
