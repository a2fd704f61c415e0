import type { Coord } from '../../range/coord.ts'
import type { InputGrid } from './input-grid.ts'
import { PressedText } from './pressed-text.ts'
import { type TouchChange, TouchGestureHandler } from './touch-gesture-handler.ts'

type Phase = 'start' | 'move' | 'end' | 'cancel'

/** A finger pulls one end of the selection; the other, `from`, stays. */
interface SelectionAdjustment {
  readonly touchId: number
  readonly from: Coord
  to: Coord
}

/**
 * The touches of a grid. Nothing behind the grid hears of them, and the browser does nothing itself but to
 * mark the text of a cell on which a finger is held.
 */
export class GridTouchHandler extends TouchGestureHandler {
  readonly #grid: InputGrid
  readonly #listening = new AbortController()
  readonly #pressedText: PressedText
  #adjustment: SelectionAdjustment | null = null

  constructor(grid: InputGrid) {
    super(grid.view, level => grid.constraintZoomLevel(level))
    this.#grid = grid
    this.#pressedText = new PressedText(grid, this.#listening.signal)
  }

  start(element: HTMLElement): void {
    const options = { passive: false, signal: this.#listening.signal }
    const listen = (phase: Phase) =>
      element.addEventListener(`touch${phase}`, event => this.#handle(phase, event), options)
    listen('start')
    listen('move')
    listen('end')
    listen('cancel')
  }

  override destroy(): void {
    this.#listening.abort()
    super.destroy()
  }

  isAdjustingSelection(): boolean {
    return this.#adjustment !== null
  }

  #handle(phase: Phase, event: TouchEvent): void {
    if (phase === 'start') this.#grid.view.updateCanvasBound()
    if (!event.defaultPrevented) {
      // A finger that has marked a text doesn't press the cell as well.
      const isMarking = phase === 'end' && this.#pressedText.isMarked()
      this.#pass(isMarking ? 'cancel' : phase, event)
    }
    event.stopPropagation()
    // The footer has fields and buttons, which need what the browser does by itself.
    const isInFooter = this.#grid.view.footer.contains(event.target as Node)
    if (!isInFooter && !this.#isPressOnText(phase, event)) event.preventDefault()
  }

  /** The browser marks a text only where the events of the finger aren't prevented. */
  #isPressOnText(phase: Phase, { touches, changedTouches }: TouchEvent): boolean {
    const text = this.#pressedText
    if (phase === 'start') return touches.length === 1 && text.put(changedTouches[0]!)
    return text.isMarked()
  }

  #pass(phase: Phase, { touches, changedTouches, timeStamp }: TouchEvent): void {
    const others = Array.from(changedTouches).filter(touch => !this.#adjust(phase, touch))
    if (others.length === 0) return
    const change: TouchChange = { touches, changedTouches: others, timeStamp }
    if (phase === 'start') this.startTouches(change)
    else if (phase === 'move') this.moveTouches(change)
    else if (phase === 'end') this.endTouches(change)
    else this.cancelTouches(change)
  }

  /** Answers whether the finger is at a handle of the selection. */
  #adjust(phase: Phase, touch: Touch): boolean {
    if (phase === 'start') return this.#startAdjustment(touch)
    const adjustment = this.#adjustment
    if (adjustment?.touchId !== touch.identifier) return false
    if (phase !== 'move') {
      this.#adjustment = null
      return true
    }
    const { from, to } = adjustment
    const cell = this.#grid.view.getCoordFromEvent(touch, false)
    if (cell.row !== to.row || cell.col !== to.col) {
      this.#grid.selectCell(from.row, from.col, cell.row, cell.col)
      adjustment.to = cell
    }
    return true
  }

  #startAdjustment({ target, identifier }: Touch): boolean {
    const { selections, selectionView } = this.#grid
    const range = selections.multiSelections.getActive()?.cellRange
    if (this.#adjustment || !range || !selectionView.isSelectionCorner(target)) return false
    const from = selectionView.isBottomRightCorner(target)
      ? range.getTopLeftCorner()
      : range.getBottomRightCorner()
    this.#adjustment = { touchId: identifier, from, to: from }
    return true
  }
}
