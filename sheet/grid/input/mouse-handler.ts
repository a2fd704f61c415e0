import type { Coord } from '../../range/coord.ts'
import { isContextClick } from '../../shared/context-click.ts'
import { headerIndex } from '../geometry.ts'
import { toCellRange } from '../selection/merged-cell.ts'
import type { GridTouchHandler } from './grid-touch-handler.ts'
import type { InputGrid } from './input-grid.ts'
import { MouseStatus } from './mouse-status.ts'
import { isViewEventDisabled, type ViewEvent } from './view-event.ts'

type GridMouseEvent = MouseEvent & ViewEvent

/** Presses, moves and releases select cells, unless a listener of the grid's hooks takes them over. */
export class MouseHandler {
  readonly #hot: InputGrid
  readonly #touch: GridTouchHandler
  readonly #status = new MouseStatus()
  /** A finger came down on what was selected already. */
  #isTapInSelection = false

  constructor(hot: InputGrid, touch: GridTouchHandler) {
    this.#hot = hot
    this.#touch = touch
  }

  destroy(): void {
    this.#status.destroy()
  }

  move(event: GridMouseEvent): void {
    const hot = this.#hot
    const { view, selections, selectionView } = hot
    if (!view.hasRenderer()) return
    hot.runHooks('onTargetMouseOver', event, this.#status.isMouseDown())
    if (isViewEventDisabled(event)) return
    const isInView = view.isEventInView(event)
    const { copy, multiSelections } = selections
    if (copy.isDragging()) {
      const limit = { row: hot.sheet!.countRows() - 1, col: hot.sheet!.countCols() - 1 }
      copy.updateDragging(view.getCoordFromEvent(event), limit)
      selectionView.updateSelection(copy)
    } else if (multiSelections.isInProgress()) {
      if (this.#status.isMouseDown()) this.#extend(view.getCoordFromEvent(event))
    } else if (isInView) {
      const cell = view.getCoordFromEvent(event)
      const range = toCellRange(hot.sheet, cell)
      const merged = range.isSingle() ? null : range
      hot.runHooks('afterOnCellMouseOver', event, cell, merged, view.getRangeViewBound(range))
    }
  }

  press(event: GridMouseEvent): void {
    const hot = this.#hot
    const { view, selectionView } = hot
    this.#isTapInSelection = false
    hot.setSearchHintSelectionsDisplay(false)
    if (!view.hasRenderer() || this.#touch.isAdjustingSelection()) return
    const leavesFooter = view.footer.contains(document.activeElement) && view.isEventInView(event)
    if (leavesFooter) hot.focusInputField()
    if (selectionView.isEventOnSelectionCorner(event)) {
      this.#status.mouseDown(event, event.target!)
      hot.runHooks('afterOnCellCornerMouseDown', event)
      return
    }
    hot.runHooks('onTargetMouseDown', event)
    if (isViewEventDisabled(event)) {
      this.#status.mouseDown(event, event.customTarget ?? event.target!)
      return
    }
    if (!view.isEventInView(event)) return
    event.preventDefault()
    view.updateCanvasBound()
    const cell = view.getCoordFromEvent(event)
    if (isInOutline(cell)) hot.runHooks('afterOnGroupMouseDown', event, cell)
    else if (selectionView.isEventOnSelectionMovableBorder(event)) this.#grab(event, cell)
    else this.#pressCell(event, cell)
  }

  release(event: GridMouseEvent): void {
    const hot = this.#hot
    const { view, selectionView } = hot
    if (!view.hasRenderer() || this.#touch.isAdjustingSelection()) return
    hot.runHooks('onTargetMouseUp', event)
    if (isViewEventDisabled(event)) {
      this.#status.mouseUp(event, event.customTarget ?? event.target!)
      if (this.#status.isDblClick()) hot.runHooks('onTargetDblClick', event)
      return
    }
    this.#finish()
    if (selectionView.isEventOnSelectionCorner(event)) {
      this.#status.mouseUp(event, event.target!)
      if (this.#status.isDblClick()) hot.runHooks('afterOnCellCornerDblClick', event)
      return
    }
    const cell = view.getCoordFromEvent(event)
    const isInView = view.isEventInView(event)
    if (isInOutline(cell)) {
      this.#status.mouseUp(event)
      if (isInView) hot.runHooks('afterOnGroupMouseUp', event, cell)
      return
    }
    this.#status.mouseUp(event, cell)
    if (this.#status.isDblClick()) hot.runHooks('afterOnCellDblClick', event, cell)
    if (!isInView) return
    hot.runHooks('afterOnCellMouseUp', event, cell)
    if (this.#isTapInSelection) hot.runHooks('triggerContextMenu', event)
  }

  #extend(cell: Coord): void {
    const { view, selections, selectionView } = this.#hot
    const { multiSelections } = selections
    multiSelections.moveSelect(cell)
    const active = multiSelections.getActive()
    if (active) selectionView.updateSelection(active)
    view.rerenderHeader(multiSelections.getAll())
  }

  /** A selection is dragged by its edge. */
  #grab(event: GridMouseEvent, cell: Coord): void {
    const { selections, selectionView } = this.#hot
    this.#status.mouseDown(event, event.target!)
    this.#hot.runHooks('afterOnSelectionBorderMouseDown', event)
    const active = selections.multiSelections.getActive()
    if (isContextClick(event) || !active?.cellRange) return
    selections.copy.startDragging(active.cellRange, cell)
    selectionView.updateSelection(active)
    selectionView.updateSelection(selections.copy)
  }

  #pressCell(event: GridMouseEvent, cell: Coord): void {
    const hot = this.#hot
    hot.runHooks('beforeOnCellMouseDown', event, cell)
    if (isViewEventDisabled(event)) {
      this.#status.mouseDown(event, event.target!)
      return
    }
    this.#status.mouseDown(event, cell)
    if (!hot.hasFocus()) hot.focusInputField()
    const { multiSelections } = hot.selections
    // A tap asks for a menu of what is selected. Where there is none, it selects.
    this.#isTapInSelection =
      this.#touch.isPressing &&
      hot.hasHook('triggerContextMenu') &&
      cell.row > headerIndex &&
      cell.col > headerIndex &&
      multiSelections.getAll().some(({ cellRange }) => cellRange?.includes(cell))
    if (!this.#isTapInSelection) multiSelections.beginSelect(event, cell)
    hot.runHooks('afterOnCellMouseDown', event, cell)
    hot.fastRender()
  }

  #finish(): void {
    const hot = this.#hot
    const { copy, multiSelections } = hot.selections
    if (copy.isDragging()) {
      const moved = copy.endDragging()
      if (moved && !moved.srcRange.isEqual(moved.targetRange)) {
        hot.runHooks('onMoveSelection', moved.srcRange, moved.targetRange)
      }
      hot.selectionView.updateSelection(copy)
    } else if (multiSelections.isInProgress()) {
      multiSelections.finishSelect()
    }
  }
}

function isInOutline({ row, col }: Coord): boolean {
  return row < headerIndex || col < headerIndex
}
