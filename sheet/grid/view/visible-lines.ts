import type { Sheet } from '../../model/cells/sheet.ts'
import type { Axis } from '../../model/range/coord.ts'
import { SheetRange } from '../../model/range/sheet-range.ts'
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

/** The cells of the four panes, of which some may be empty. */
export function listPaneRanges(rows: VisibleLines, cols: VisibleLines): SheetRange[] {
  const [rowParts, colParts] = [splitLines(rows), splitLines(cols)]
  const ranges: SheetRange[] = []
  for (const row of [rowParts.scrolled, rowParts.frozen]) {
    for (const col of [colParts.scrolled, colParts.frozen]) {
      if (row && col) ranges.push(new SheetRange(row[0], col[0], row[1], col[1]))
    }
  }
  return ranges
}

type Ends = readonly [first: number, last: number]

function splitLines({ indices, fixedIndex }: VisibleLines): { frozen?: Ends; scrolled?: Ends } {
  const count = fixedIndex === false ? 0 : fixedIndex + 1
  const endsOf = (lines: readonly number[]): Ends | undefined =>
    lines.length ? [lines[0]!, lines.at(-1)!] : undefined
  const frozen = endsOf(indices.slice(0, count))
  const scrolled = endsOf(indices.slice(count))
  return { ...(frozen && { frozen: [0, frozen[1]] as const }), ...(scrolled && { scrolled }) }
}
