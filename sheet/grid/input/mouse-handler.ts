/*
 * Turns mouse events on the grid into selecting cells, dragging a selection and running hooks. A
 * press takes its meaning from where it lands: the selection's corner, an outline, the selection's
 * border or a cell. Moves then carry on the drag or the selection in progress, and a release ends
 * it. A listener that disables the event in a hook run beforehand stops the default handling that
 * would follow. Even then the press or release is reported to the shared MouseStatus, which keeps
 * the button state and pairs releases into double clicks.
 */
import { toCellRange } from '../../model/cells/merged-cell.ts'
import type { Coord } from '../../range/coord.ts'
import { isContextClick } from '../../shared/context-click.ts'
import { headerIndex, isInOutline } from '../geometry.ts'
import type { GridTouchHandler } from './grid-touch-handler.ts'
import type { InputGrid } from './input-grid.ts'
import { MouseStatus } from './mouse-status.ts'
import { isViewEventDisabled, type ViewEvent } from './view-event.ts'

type GridMouseEvent = MouseEvent & ViewEvent

/** Presses, moves and releases select cells, unless a listener of the grid's hooks takes them over. */
export class MouseHandler {
  readonly #grid: InputGrid
  readonly #touch: GridTouchHandler
  readonly #status = new MouseStatus()
  /** A finger came down on what was selected already. */
  #isTapInSelection = false

  constructor(grid: InputGrid, touch: GridTouchHandler) {
    this.#grid = grid
    this.#touch = touch
  }

  destroy(): void {
    this.#status.destroy()
  }

  move(event: GridMouseEvent): void {
    const grid = this.#grid
    const { view, selections, selectionView } = grid
    if (!view.hasRenderer()) return
    // Runs before the position is tested, so listeners hear of moves outside the view too.
    grid.runHooks('onTargetMouseOver', event, this.#status.isMouseDown())
    if (isViewEventDisabled(event)) return
    const isInView = view.isEventInView(event)
    const { copy, multiSelections } = selections
    if (copy.isDragging()) {
      // Indexes start at 0: a sheet of 100 rows and 20 columns gives row 99, col 19.
      const limit = { row: grid.sheet!.countRows() - 1, col: grid.sheet!.countCols() - 1 }
      copy.updateDragging(view.getCoordFromEvent(event), limit)
      selectionView.updateSelection(copy)
    } else if (multiSelections.isInProgress()) {
      // With a selection in progress but no button held, the selection stays as it is and no hover
      // is reported.
      if (this.#status.isMouseDown()) this.#extend(view.getCoordFromEvent(event))
    } else if (isInView) {
      const cell = view.getCoordFromEvent(event)
      const range = toCellRange(grid.sheet, cell)
      const merged = range.isSingle() ? null : range
      grid.runHooks('afterOnCellMouseOver', event, cell, merged, view.getRangeViewBound(range))
    }
  }

  press(event: GridMouseEvent): void {
    const grid = this.#grid
    const { view, selectionView } = grid
    // Cleared ahead of the early returns, so that the flag of an earlier tap cannot reach the
    // release of this press.
    this.#isTapInSelection = false
    grid.setSearchHintSelectionsDisplay(false)
    if (!view.hasRenderer() || this.#touch.isAdjustingSelection()) return
    const leavesFooter = view.footer.contains(document.activeElement) && view.isEventInView(event)
    if (leavesFooter) grid.focusInputField()
    if (selectionView.isEventOnSelectionCorner(event)) {
      // The corner is tested before `onTargetMouseDown` runs, so that hook does not hear of this
      // press. Release records the event's target here too, which lets two clicks on the corner
      // pair up.
      this.#status.mouseDown(event, event.target!)
      grid.runHooks('afterOnCellCornerMouseDown', event)
      return
    }
    grid.runHooks('onTargetMouseDown', event)
    if (isViewEventDisabled(event)) {
      // Release chooses its target by the same expression. If the two differed, they would not
      // match and `onTargetDblClick` would not run.
      this.#status.mouseDown(event, event.customTarget ?? event.target!)
      return
    }
    if (!view.isEventInView(event)) return
    event.preventDefault()
    view.updateCanvasBound()
    const cell = view.getCoordFromEvent(event)
    if (isInOutline(cell)) grid.runHooks('afterOnGroupMouseDown', event, cell)
    else if (selectionView.isEventOnSelectionMovableBorder(event)) this.#grab(event, cell)
    else this.#pressCell(event, cell)
  }

  release(event: GridMouseEvent): void {
    const grid = this.#grid
    const { view, selectionView } = grid
    if (!view.hasRenderer() || this.#touch.isAdjustingSelection()) return
    grid.runHooks('onTargetMouseUp', event)
    if (isViewEventDisabled(event)) {
      this.#status.mouseUp(event, event.customTarget ?? event.target!)
      if (this.#status.isDblClick()) grid.runHooks('onTargetDblClick', event)
      return
    }
    // Comes before the tests of position, so a drag or selection let go outside the view ends as
    // well.
    this.#finish()
    if (selectionView.isEventOnSelectionCorner(event)) {
      this.#status.mouseUp(event, event.target!)
      if (this.#status.isDblClick()) grid.runHooks('afterOnCellCornerDblClick', event)
      return
    }
    const cell = view.getCoordFromEvent(event)
    const isInView = view.isEventInView(event)
    if (isInOutline(cell)) {
      this.#status.mouseUp(event)
      if (isInView) grid.runHooks('afterOnGroupMouseUp', event, cell)
      return
    }
    // Must precede the question about a double click, as it sets that flag. Cells match by row and
    // column: a press at row 2, col 3 with a release at row 2, col 4 is no click.
    this.#status.mouseUp(event, cell)
    if (this.#status.isDblClick()) grid.runHooks('afterOnCellDblClick', event, cell)
    if (!isInView) return
    grid.runHooks('afterOnCellMouseUp', event, cell)
    if (this.#isTapInSelection) grid.runHooks('triggerContextMenu', event)
  }

  #extend(cell: Coord): void {
    const { view, selections, selectionView } = this.#grid
    const { multiSelections } = selections
    multiSelections.moveSelect(cell)
    const active = multiSelections.getActive()
    if (active) selectionView.updateSelection(active)
    view.rerenderHeader(multiSelections.getAll())
  }

  /** A selection is dragged by its edge. */
  #grab(event: GridMouseEvent, cell: Coord): void {
    const { selections, selectionView } = this.#grid
    // The element is recorded, not the cell. A release over cells passes a cell, which does not
    // match, so grabbing the border does not count towards a double click there.
    this.#status.mouseDown(event, event.target!)
    this.#grid.runHooks('afterOnSelectionBorderMouseDown', event)
    const active = selections.multiSelections.getActive()
    if (isContextClick(event) || !active?.cellRange) return
    selections.copy.startDragging(active.cellRange, cell)
    selectionView.updateSelection(active)
    selectionView.updateSelection(selections.copy)
  }

  #pressCell(event: GridMouseEvent, cell: Coord): void {
    const grid = this.#grid
    grid.runHooks('beforeOnCellMouseDown', event, cell)
    if (isViewEventDisabled(event)) {
      this.#status.mouseDown(event, event.target!)
      return
    }
    this.#status.mouseDown(event, cell)
    if (!grid.hasFocus()) grid.focusInputField()
    const { multiSelections } = grid.selections
    // A tap asks for a menu of what is selected. Where there is none, it selects.
    this.#isTapInSelection =
      this.#touch.isPressing &&
      grid.hasHook('triggerContextMenu') &&
      cell.row > headerIndex &&
      cell.col > headerIndex &&
      multiSelections.getAll().some(({ cellRange }) => cellRange?.includes(cell))
    // A tap inside the selection must leave it whole, since the menu that release asks for is
    // about all of it.
    if (!this.#isTapInSelection) multiSelections.beginSelect(event, cell)
    grid.runHooks('afterOnCellMouseDown', event, cell)
    grid.fastRender()
  }

  #finish(): void {
    const grid = this.#grid
    const { copy, multiSelections } = grid.selections
    if (copy.isDragging()) {
      const moved = copy.endDragging()
      // A selection dropped where it was picked up is no move, so listeners are not told.
      if (moved && !moved.srcRange.isEqual(moved.targetRange)) {
        grid.runHooks('onMoveSelection', moved.srcRange, moved.targetRange)
      }
      // Needed without a move too, since the drag that was drawn is over either way.
      grid.selectionView.updateSelection(copy)
    } else if (multiSelections.isInProgress()) {
      multiSelections.finishSelect()
    }
  }
}
