import { toCellRange } from '../../model/cells/merged-cell.ts'
import { findShownLine } from '../../model/cells/shown-lines.ts'
import { type Axis, axes, type Coord, offsetCoord } from '../../range/coord.ts'
import type { HighlightRange } from '../../range/highlight-range.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { GridPlugin } from '../grid-plugin.ts'
import type { SelectionStep } from '../hooks/grid-hooks.ts'

/** Selections take merged cells whole, and keys pass over them as over one cell. */
export class MergeCellGridPlugin extends GridPlugin {
  static override readonly pluginName = 'orliMergeCell'

  /** Where a key led inside a merged cell. The next key goes on in that row or column. */
  #desired: Coord | null = null

  override initHook(): void {
    const grid = this.hot
    grid.addHook('modifyTransformStart', (_, step, { highlight }) =>
      this.#moveCell(step, highlight),
    )
    grid.addHook('modifyTransformEnd', (_, step, range) => this.#moveEnd(step, range))
    grid.addHook('afterSetRangeStart', (_, range) => {
      range.highlight = toCellRange(grid.sheet, range.highlight.from)
    })
    grid.addHook('beforeSetRangeEnd', (_, range, { rows, cols }) => {
      if (!rows && !cols) this.#merged?.expandSelection(range)
    })
    grid.addHook('beforeRefreshSelections', () => this.#followMerges())
  }

  get #merged() {
    return this.getSheet()?.getMergePlugin()
  }

  #moveCell(step: SelectionStep, { from }: SheetRange): void {
    const sheet = this.getSheet()
    if (!sheet) return
    const current = this.#merged?.getMergedRange(from.row, from.col)
    if (!current?.includes(this.#desired ?? from)) this.#desired = null
    const target = { ...(this.#desired ?? from) }
    for (const axis of axes) {
      const direction = Math.sign(step[axis])
      if (direction === 0) {
        // Across the step: the first line of a merged cell may be hidden while others of it show.
        if (current) target[axis] = findShownLine(sheet, axis, target[axis], 1) ?? from[axis]
        continue
      }
      // Out of a merged cell the step leads to the first line that shows behind its edge.
      const edge = current?.[direction > 0 ? 'to' : 'from'][axis]
      target[axis] =
        edge === undefined
          ? from[axis] + step[axis]
          : (findShownLine(sheet, axis, edge + direction, direction) ?? from[axis])
    }
    const entered = this.#merged?.getMergedRange(target.row, target.col)
    if (entered) this.#desired = target
    const { row, col } = entered?.from ?? target
    // Whoever asked adds the step to the active cell, which is the first one of what is merged.
    step.row = row - from.row
    step.col = col - from.col
  }

  /** Moves the end on until the selection changes: one that ends inside a merged cell takes in all of it again. */
  #moveEnd(step: SelectionStep, range: HighlightRange): void {
    const merges = this.#merged
    const sheet = this.getSheet()
    if (!sheet || !merges) return
    const selected = String(range.toArray())
    const { from } = range.highlight
    const isStuck = (to: Coord) =>
      String(merges.expandSelection(SheetRange.fromRange({ from, to })).toArray()) === selected
    for (const axis of axes) {
      const direction = Math.sign(step[axis])
      if (direction === 0) continue
      const isInside = (to: Coord) => to[axis] >= 0 && to[axis] < sheet.countLines(axis)
      let to = offsetCoord(range.to, step)
      while (isInside(to)) {
        let line = to[axis]
        if (isStuck(to)) line = this.#findFarEdge(axis, direction, from, to)
        else if (!sheet.isHiddenLine(axis, line)) break
        to = { ...to, [axis]: line + direction }
      }
      step[axis] = isInside(to) ? to[axis] - range.to[axis] : 0
    }
  }

  /**
   * The last line that the selection from `from` to `to` takes in anyway, since merged cells reach there from the line
   * of `to`. A merged cell may have a million lines, which aren't to be tried one by one.
   */
  #findFarEdge(axis: Axis, direction: number, from: Coord, to: Coord): number {
    const end = SheetRange.fromRange({ from: { ...from, [axis]: to[axis] }, to }).normalize()
    const merged = this.#merged?.getOverlap(end) ?? []
    return merged.reduce(
      (edge, range) =>
        direction > 0 ? Math.max(edge, range.to[axis]) : Math.min(edge, range.from[axis]),
      to[axis],
    )
  }

  /** Cells may have been merged since they were selected. */
  #followMerges(): void {
    if (this.hot.isReadonly()) return
    const { multiSelections } = this.hot.selections
    for (const { cellRange } of multiSelections.getAll()) {
      if (cellRange && !cellRange.isRowType() && !cellRange.isColType()) {
        this.#merged?.expandSelection(cellRange)
      }
    }
    const active = multiSelections.getHighlightRange()
    if (active && !toCellRange(this.getSheet(), active.from).isEqual(active)) {
      multiSelections.setHighlight(active.from)
    }
  }
}
