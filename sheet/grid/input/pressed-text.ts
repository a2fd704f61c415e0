import { toCellRange } from '../../model/cells/merged-cell.ts'
import type { Coord } from '../../range/coord.ts'
import type { Bound } from '../geometry.ts'
import type { InputGrid } from './input-grid.ts'
import './pressed-text.css'

/** The panes over the cells: a finger on a cell hits one of these, a finger on a chart the chart. */
const cellPlaces = '.orli-o-sh-view-corner-container, .orli-o-sh-view-corner-scrollable'
const selectionBox = '.orli-o-sh-view-selection'

/**
 * The text of the cell under a finger, which lies unseen over the painted one. A finger that is
 * held on it has the system mark it and offer to copy, as anywhere else. What is copied then is
 * what the grid has selected.
 */
export class PressedText {
  readonly #grid: InputGrid
  readonly #element = document.createElement('div')
  readonly #text = document.createElement('span')
  #cell: Coord | null = null

  constructor(grid: InputGrid, signal: AbortSignal) {
    this.#grid = grid
    this.#element.className = 'orli-o-sh-pressed-text'
    this.#element.hidden = true
    this.#element.append(this.#text)
    grid.rootElement.append(this.#element)
    signal.addEventListener('abort', () => this.#element.remove())
    grid.addHook('afterScroll', () => this.hide())
    document.addEventListener('selectionchange', () => this.#selectCell(), { signal })
    // The grid has its own menu otherwise.
    const leaveMenu = (event: Event) => this.isMarked() && event.stopPropagation()
    this.#element.addEventListener('contextmenu', leaveMenu, { signal })
  }

  /** Lays the text of the cell under the finger there. Answers whether it has one. */
  put(touch: Touch): boolean {
    const target = touch.target as Element
    const isOnText = this.#element.contains(target)
    if (this.isMarked()) {
      if (isOnText) return true
      document.getSelection()!.removeAllRanges()
    }
    this.hide()
    const { sheet, view, rootElement } = this.#grid
    const isOnCells =
      isOnText ||
      target === rootElement ||
      target.matches(cellPlaces) ||
      target.closest(selectionBox)
    const place = view.getCoordFromEvent(touch)
    if (!isOnCells || place.row < 0 || place.col < 0) return false
    const range = toCellRange(sheet, place)
    const cell = range.getTopLeftCorner()
    const text = sheet?.getCellTextDesc(cell.row, cell.col)?.v
    if (!text) return false
    this.#show(text, view.getRangeBound(range))
    this.#cell = cell
    return true
  }

  #show(text: string, { x, y, width, height }: Bound): void {
    // Not the canvas: where cells run from the right, it begins behind the scrollbar.
    const root = this.#grid.rootElement.getBoundingClientRect()
    const { style } = this.#element
    style.left = `${x - root.x}px`
    style.top = `${y - root.y}px`
    style.width = `${width}px`
    style.height = `${height}px`
    this.#text.textContent = text
    this.#element.hidden = false
    // Wherever the finger is in the cell, it is on the text.
    const { offsetWidth, offsetHeight } = this.#text
    this.#text.style.transform = `scale(${width / offsetWidth}, ${height / offsetHeight})`
  }

  isMarked(): boolean {
    const selection = document.getSelection()
    return selection?.isCollapsed === false && this.#element.contains(selection.anchorNode)
  }

  /** Stays in the page: the finger may still be on it. */
  hide(): void {
    this.#element.hidden = true
    this.#cell = null
  }

  #selectCell(): void {
    const cell = this.#cell
    if (!cell || !this.isMarked()) return
    const selected = this.#grid.selections.multiSelections.getAll()
    if (selected.some(({ cellRange }) => cellRange?.includes(cell))) return
    this.#grid.selectCell(cell.row, cell.col, cell.row, cell.col, false)
  }
}
