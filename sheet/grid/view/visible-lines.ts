import type { Sheet } from '../../model/cells/sheet.ts'
import type { Axis } from '../../range/coord.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { Span } from '../../range/span.ts'
import { RunBuilder } from '../../shared/line-runs.ts'
import type { LayoutPx, SheetPx } from '../geometry.ts'
import type { Viewport } from './viewport.ts'

/** The rows, or columns, that are drawn: the frozen ones first. */
export interface VisibleLines {
  readonly indices: number[]
  /** Place of the last frozen line in the list; -1 when all of them are hidden, false when no line is frozen. */
  readonly fixedIndex: number | false
  /** How far the first scrolled line lies under what stands before it: 0 or negative. */
  readonly firstOffset: SheetPx
}

/** px that frozen lines leave to the others: a column, or a few rows */
const leastScrolled: LayoutPx = 80

/** The share of the view that frozen lines leave to the others: people came for what scrolls. */
const scrolledShare = 0.5

export function listVisibleLines(
  viewport: Viewport,
  sheet: Sheet,
  axis: Axis,
  view: { readonly size: LayoutPx; readonly scroll: LayoutPx },
): VisibleLines {
  const frozen = getFrozenCount(viewport, sheet, axis)
  const indices = viewport.listVisibleLines(axis, 0, frozen - 1)
  const fixedIndex = frozen === 0 ? false : indices.length - 1
  if (frozen >= sheet.countLines(axis)) return { indices, fixedIndex, firstOffset: 0 }
  const start = viewport.getLineOffset(axis, frozen)!
  const first = viewport.getLineAt(axis, view.scroll + start)
  const last = viewport.getLineAt(axis, view.scroll + view.size)
  indices.push(...viewport.listVisibleLines(axis, first, last))
  const hidden = viewport.getLineOffset(axis, first)! - view.scroll - start
  return { indices, fixedIndex, firstOffset: hidden / viewport.getZoomLevel() }
}

/**
 * How many lines stand still. Where they would take most of the view, as on a phone, these are the
 * first ones that leave half of it to the others. The very first, which mostly has the names of the
 * others, also stays with less.
 */
export function getFrozenCount(viewport: Viewport, sheet: Sheet, axis: Axis): number {
  const plugin = sheet.getFreezePlugin()
  const wanted = (axis === 'row' ? plugin?.fixedRowsTop : plugin?.fixedColumnsLeft) ?? 0
  if (wanted === 0) return 0
  const count = sheet.countLines(axis)
  const frozen = Math.min(wanted, count)
  const { scroller } = viewport
  const size = axis === 'row' ? scroller.getViewHeight() : scroller.getViewWidth()
  const edge = viewport.getLineOffset(axis, frozen) ?? 0
  const rest = (viewport.getLineOffset(axis, count) ?? 0) - edge
  const scrolled = Math.max(leastScrolled, scrolledShare * size)
  if (edge + Math.min(scrolled, rest) <= size) return frozen
  // The line at the limit is cut off by it.
  const fitting = Math.min(frozen, Math.max(0, viewport.getLineAt(axis, size - scrolled)))
  const hasRoomForOne = (viewport.getLineOffset(axis, 1) ?? 0) + leastScrolled <= size
  return Math.max(fitting, hasRoomForOne ? 1 : 0)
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
