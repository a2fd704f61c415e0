/*
 * Lets selected rows or columns be dragged to another place by their headers. The end of a
 * selection puts grabs over the headers if whole lines are selected; a press on a grab starts the
 * drag, mouse moves update how far the lines go, and the release asks the action to move them. The
 * lines on offer and the running drag are the shared state, and a drag exists only while there are
 * lines.
 */
import { GridPlugin } from '../../grid/grid-plugin.ts'
import { disableViewEvent } from '../../grid/input/view-event.ts'
import type { RangeJson } from '../../model/workbook/snapshot.ts'
import { type Axis, otherAxis } from '../../range/coord.ts'
import { isContextClick } from '../../shared/context-click.ts'
import { type HeaderSpan, LineMarks } from './line-marks.ts'
import { whenDone } from './when-done.ts'
import './manual-move-plugin.css'

/** Class of the grid's root while lines are dragged */
const moving = 'manual-moving'

/** Whole rows or columns that are selected, and may be taken at their headers */
interface GrabbedLines extends HeaderSpan {
  readonly axis: Axis
  readonly from: number
  readonly to: number
}

interface Drag {
  /** px of the page along the axis, where the mouse went down */
  readonly origin: number
  /** Where the block that shows the lines stood in the view when the mouse went down */
  readonly blockOffset: number
  /** By how many lines they move: before `from`, or behind `to` */
  delta: number
}

/** Moves whole rows or columns by dragging their headers. */
export class ManualMovePlugin extends GridPlugin {
  static override readonly pluginName = 'orliManualMove'

  #marks!: Readonly<Record<Axis, LineMarks>>
  #lines: GrabbedLines | null = null
  #drag: Drag | null = null

  override initHook(): void {
    const grid = this.hot
    this.#marks = { row: new LineMarks(grid, 'row'), col: new LineMarks(grid, 'col') }
    grid.addHook('afterSelectionEnd', () => this.#offer())
    grid.addHook('afterSelection', () => this.reset())
    grid.addHook('afterDeselect', () => this.reset())
    grid.addHook('beforeHideSheet', () => this.reset())
    // A zoom, or another size of a line, has moved the headers.
    grid.addHook('afterRender', () => {
      // During a drag the grabs must stay hidden, and showing them again would also replace the
      // lines the drag works with.
      if (!this.#lines || this.#drag) return
      const { axis, from, to } = this.#lines
      this.#showGrabs(axis, from, to)
    })
    const follow = (axis: Axis) => (_: unknown, sheetId: string, index: number) => {
      // A change behind the lines doesn't shift them: with rows 3 to 5 on offer, one created at 6
      // is ignored, while one at 1 or 4 takes the offer back.
      const isMoved = this.#lines?.axis === axis && index <= this.#lines.to
      if (isMoved && sheetId === grid.sheetId) this.reset()
    }
    grid.addHook('afterCreateRow', follow('row'))
    grid.addHook('afterRemoveRow', follow('row'))
    grid.addHook('afterCreateCol', follow('col'))
    grid.addHook('afterRemoveCol', follow('col'))
    grid.addHook('onTargetMouseDown', (_, event) => this.#press(event))
    grid.addHook('onTargetMouseOver', (_, event) => this.#move(event))
    grid.addHook('onTargetMouseUp', () => void this.#release())
  }

  /**
   * Ends offer and drag together. The axis has to be read from the lines before they are cleared,
   * as it tells whose marks to hide.
   */
  reset(): void {
    if (!this.#lines) return
    this.#marks[this.#lines.axis].hide()
    this.hot.rootElement.classList.remove(moving)
    this.#lines = null
    this.#drag = null
  }

  override destroy(): void {
    for (const marks of Object.values(this.#marks)) marks.remove()
  }

  /** Lets whole lines be taken that were selected by their headers. */
  #offer(): void {
    this.reset()
    const sheet = this.getSheet()
    const [range, ...others] = this.hot.getMultiSelectedRange()
    const { rows, cols } = this.hot.selections.multiSelections.selectedHeader
    // Equal flags mean that no header was used, or those of both axes, so there is no single axis
    // to move along.
    if (!sheet || !range || others.length > 0 || rows === cols || this.hot.isReadonly()) return
    const axis = rows ? 'row' : 'col'
    const across = otherAxis(axis)
    const [first, last] = [range.getTopLeftCorner(), range.getBottomRightCorner()]
    const isWhole = last[across] - first[across] + 1 === sheet.countLines(across)
    // If all lines of the axis are selected, there is no place left to move them to.
    const isAll = last[axis] - first[axis] + 1 === sheet.countLines(axis)
    if (!isWhole || isAll) return
    this.#showGrabs(axis, first[axis], last[axis])
  }

  #showGrabs(axis: Axis, from: number, to: number): void {
    this.#lines = { axis, from, to, ...this.#marks[axis].showGrabs(from, to) }
  }

  #press(event: MouseEvent): void {
    const lines = this.#lines
    if (!lines || event.button !== 0 || isContextClick(event)) return
    const marks = this.#marks[lines.axis]
    if (!marks.isGrab(event.target)) return
    const blockOffset = marks.beginDrag(lines)
    this.#drag = { origin: pointOf(event, lines.axis), blockOffset, delta: 0 }
    this.hot.rootElement.classList.add(moving)
    this.hot.runHooks('afterManualMoveSetup', lines.axis)
    // Comes last, once the press is known to be on a grab, so other presses go on to the grid
    // unchanged.
    disableViewEvent(event)
  }

  #move(event: MouseEvent): void {
    const [lines, drag] = [this.#lines, this.#drag]
    if (!lines || !drag) return
    const { axis, from, to } = lines
    const view = this.getView()
    const moved = pointOf(event, axis) - drag.origin
    const distance = axis === 'col' ? view.reverseIfRtl(moved) : moved
    const line = Math.max(view.getCoordFromEvent(event)[axis], 0)
    drag.delta = line < from ? line - from : line > to ? line - to : 0
    const target = drag.delta < 0 ? line : drag.delta > 0 ? line + 1 : from
    this.#marks[axis].drag(drag.blockOffset + distance, target)
  }

  async #release(): Promise<void> {
    const [lines, drag] = [this.#lines, this.#drag]
    const sheet = this.getSheet()
    if (!lines || !drag || !sheet) return
    const { axis, from, to } = lines
    const { delta } = drag
    const isBackward = delta < 0
    const count = to - from + 1
    const [start, amount1, amount2] = isBackward
      ? [from + delta, -delta, count]
      : [from, count, delta]
    // Clears the state before the wait, so that mouse moves in the meantime drag nothing. What is
    // needed further on was copied above.
    this.reset()
    const action = this.hot.getAction()
    const move = axis === 'row' ? action?.moveRow : action?.moveCol
    const isDone =
      delta !== 0 &&
      (await whenDone(
        this.hot,
        move?.call(action, sheet.sheetId, start, amount1, amount2, isBackward),
      ))
    // After a move the selection follows the lines to their new place. Otherwise the reset above
    // has taken the grabs away, and they are offered again for the unchanged selection.
    if (isDone) this.#select(axis, from + delta, to + delta)
    else this.#offer()
    this.hot.focusInputField()
  }

  #select(axis: Axis, from: number, to: number): void {
    const { from: first, to: last } = this.getSheet()!.getLineRange(axis, from, to)
    const cells: RangeJson = [first.row, first.col, last.row, last.col]
    this.hot.selectRanges([cells])
  }
}

/** px of the page along the axis */
const pointOf = ({ pageX, pageY }: MouseEvent, axis: Axis) => (axis === 'row' ? pageY : pageX)
