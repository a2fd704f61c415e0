/*
 * Corrects the steps of the selection so that they end on a line that shows, and runs the arrows
 * that headers have next to hidden lines. Hovering and pressing look for the arrow in the same
 * way, from the mouse's point within the header. Hovering only redraws it, while a press asks the
 * workbook's action to show the hidden lines. The arrow that is lit is remembered so that it can
 * be put out when the mouse moves on.
 */
import { hasHiddenBeside } from '../../features/layout/header-arrows.ts'
import { findShownLine } from '../../model/cells/shown-lines.ts'
import { arrowBoxSize } from '../../paint/header-spreader.ts'
import { type Axis, axes, type Coord } from '../../range/coord.ts'
import { RunBuilder } from '../../shared/line-runs.ts'
import { headerIndex } from '../geometry.ts'
import { GridPlugin } from '../grid-plugin.ts'
import type { SelectionStep } from '../hooks/grid-hooks.ts'
import { disableViewEvent } from '../input/view-event.ts'
import { toWholeLines } from '../selection/whole-lines.ts'

/** The arrow under the mouse: the hidden lines follow the header, or come before it. */
interface HoveredArrow {
  readonly axis: Axis
  readonly index: number
  readonly isAfter: boolean
}

/** Keys pass over hidden rows and columns, and the arrows beside these light up under the mouse. */
export class HideRowColGridPlugin extends GridPlugin {
  static override readonly pluginName = 'orliHideRowCol'

  #hovered: HoveredArrow | null = null

  override initHook(): void {
    const grid = this.hot
    // The step is changed in place. A moved start counts from the highlighted cell, a moved end
    // from the range's `to`.
    grid.addHook('modifyTransformStart', (_, step, { highlight }) =>
      this.#passHidden(step, highlight.from),
    )
    grid.addHook('modifyTransformEnd', (_, step, range) => this.#passHidden(step, range.to))
    grid.addHook('afterOnCellMouseOver', (_, event, cell) =>
      this.#hover(this.#findArrow(event, cell)),
    )
    grid.addHook('beforeOnCellMouseDown', (_, event, cell) => {
      // Not the hovered arrow: a finger hovers over nothing before it presses.
      const arrow = grid.isReadonly() ? null : this.#findArrow(event, cell)
      if (!arrow) return
      this.#show(arrow)
      this.#hovered = null
      disableViewEvent(event)
    })
  }

  /** Shows the hidden lines that the arrow points to, but not those that a filter hides. */
  #show({ axis, index, isAfter }: HoveredArrow): void {
    const sheet = this.getSheet()!
    const isRow = axis === 'row'
    const direction = isAfter ? 1 : -1
    const lines: number[] = []
    // Walks away from the header up to the first line that shows. Beside row 4, with 5 to 7 hidden
    // and 6 by a filter alone, it collects 5 and 7: row 6 is left out but doesn't end the walk.
    for (let line = index + direction; sheet.isHiddenLine(axis, line); line += direction) {
      if (!isRow || sheet.isHiddenRowExcludeFilter(line)) lines.push(line)
    }
    if (lines.length === 0) return
    // Walking backwards collects the lines in falling order, so they are sorted before runs are
    // built from them.
    const ranges = new RunBuilder(lines.sort((a, b) => a - b))
      .getResult()
      .map(span => toWholeLines(sheet, axis, span))
    const action = this.hot.getAction()
    void (isRow
      ? action?.showRows?.(sheet.sheetId, ranges)
      : action?.showCols?.(sheet.sheetId, ranges))
  }

  #passHidden(step: SelectionStep, from: Coord): void {
    const sheet = this.getSheet()
    const axis = axes.find(one => step[one] !== 0)
    if (!sheet || !axis) return
    // From row 4 with a step of 1, where 5 and 6 are hidden, the target is 7 and the step becomes
    // 3.
    const target = findShownLine(sheet, axis, from[axis] + step[axis], Math.sign(step[axis]))
    // Behind the last line that shows there is nowhere to go.
    step[axis] = target === undefined ? 0 : target - from[axis]
  }

  #findArrow(event: MouseEvent, { row, col }: Coord): HoveredArrow | null {
    const sheet = this.getSheet()
    // Exactly one of the two must be the header's index, which rules out both ordinary cells and
    // the corner.
    if (!sheet || (row === headerIndex) === (col === headerIndex)) return null
    const view = this.getView()
    const point = view.getViewPoint(event)
    const { x, y, width, height } = view.getRangeViewBound({ from: { row, col }, to: { row, col } })
    // The bounds are in px of the view, so the size of the box grows with the zoom.
    const size = arrowBoxSize * this.hot.getZoomLevel()
    const isRow = col === headerIndex
    const axis = isRow ? 'row' : 'col'
    const index = isRow ? row : col
    // A header may have one at each end.
    for (const isAfter of [true, false]) {
      // A column 80 px wide at x 100 has, with a box of 16, its later arrow from 164 to 180 and
      // its earlier one from 100 to 116.
      const left = isAfter && !isRow ? x + width - size : x
      const top = isAfter && isRow ? y + height - size : y
      const isInside =
        point.x >= left && point.x <= left + size && point.y >= top && point.y <= top + size
      if (isInside && hasHiddenBeside(sheet, axis, index, isAfter ? 1 : -1)) {
        return { axis, index, isAfter }
      }
    }
    return null
  }

  #hover(arrow: HoveredArrow | null): void {
    const former = this.#hovered
    // Compared by fields, as each search makes a new object. Two nulls count as the same, so
    // moving over plain cells redraws nothing.
    const isSame =
      former?.axis === arrow?.axis &&
      former?.index === arrow?.index &&
      former?.isAfter === arrow?.isAfter
    if (isSame) return
    this.#hovered = arrow
    if (former) this.#redraw(former, false)
    if (arrow) this.#redraw(arrow, true)
  }

  #redraw({ axis, index, isAfter }: HoveredArrow, isHovered: boolean): void {
    const { renderer } = this.getView()
    if (axis === 'row') renderer.redrawRowSpreader(index, isAfter, isHovered)
    else renderer.redrawColSpreader(index, isAfter, isHovered)
  }
}
