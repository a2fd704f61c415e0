import { own } from '#common/own.ts'
import type { HighlightDirection } from '../../features/layout/next-highlight.ts'
import { findShownLine } from '../../model/cells/shown-lines.ts'
import { findUsedEnd } from '../../model/cells/used-cells.ts'
import { axes, type Coord } from '../../range/coord.ts'
import type { UserSelection } from '../selection/user-selection.ts'
import type { InputGrid } from './input-grid.ts'
import { findJumpTarget } from './jump-target.ts'

/** One cell on, as the eye sees it in a left-to-right sheet. */
const steps: Readonly<Record<HighlightDirection, Coord>> = {
  up: { row: -1, col: 0 },
  down: { row: 1, col: 0 },
  left: { row: 0, col: -1 },
  right: { row: 0, col: 1 },
}

const arrows: Readonly<Record<string, Coord>> = {
  ArrowUp: steps.up,
  ArrowDown: steps.down,
  ArrowLeft: steps.left,
  ArrowRight: steps.right,
}

/** A page that was turned; the selection follows when its rows stand. */
interface PageMove {
  /** from the first row in view */
  readonly rowOffset: number
  readonly col: number
  readonly extends: boolean
}

/** Moves the selection by keys. With Shift its end moves alone. */
export class SelectionKeys {
  readonly #grid: InputGrid
  #pageMove: PageMove | null = null

  constructor(grid: InputGrid) {
    this.#grid = grid
    grid.addHook('afterScroll', () => this.#finishPage())
  }

  /** Answers whether the key moves selections. */
  handle(event: KeyboardEvent): boolean {
    const { key, shiftKey, altKey } = event
    const isCtrl = (event.ctrlKey || event.metaKey) && !altKey
    const arrow = own(arrows, key)
    if (arrow && !altKey) return this.#onArrow(arrow, isCtrl, shiftKey)
    if (isCtrl && !shiftKey && key.toLowerCase() === 'a') return this.#selectAll()
    if (key === 'Home' || key === 'End') return this.#goToEdge(key === 'End', isCtrl, shiftKey)
    if ((key === 'PageUp' || key === 'PageDown') && !(isCtrl && shiftKey)) {
      return this.#turnPage(key === 'PageDown' ? 1 : -1, shiftKey)
    }
    if (!this.#selection.isSelected()) return false
    if (key === 'Tab') return this.onTab(shiftKey)
    if (key === 'Enter' && !isCtrl && !altKey) return this.#onEnter(shiftKey)
    return false
  }

  get #selection(): UserSelection {
    return this.#grid.selections.multiSelections
  }

  /** The cell from which a move counts. Before anything is selected, that is the first one in view. */
  #getOrigin(extendsEnd: boolean): Coord {
    const grid = this.#grid
    if (!this.#selection.isSelected()) {
      const [row, col] = [grid.getFirstVisibleRow(), grid.getFirstVisibleCol()]
      grid.selectCell(row, col, row, col, false)
    }
    const range = this.#selection.getActive()!.cellRange!
    return extendsEnd ? range.to : range.highlight.from
  }

  #onArrow(arrow: Coord, isCtrl: boolean, extendsEnd: boolean): true {
    const { sheet, view } = this.#grid
    const step = { row: arrow.row, col: view.reverseIfRtl(arrow.col) }
    const origin = this.#getOrigin(extendsEnd)
    if (isCtrl) this.#goTo(findJumpTarget(sheet!, origin, step), extendsEnd)
    else this.#move(step, extendsEnd)
    return true
  }

  onTab(isBackward: boolean): true {
    if (!isBackward && !this.isMultiple()) this.#selection.saveTabCoords()
    this.step(isBackward ? 'left' : 'right')
    return true
  }

  /** To the cell in which the latest row of Tabs began, if there is one */
  returnToTabStart(): void {
    const cell = this.#selection.getTabCoords()
    if (cell) this.#goTo({ row: cell.row, col: cell.col }, false)
  }

  #onEnter(isBackward: boolean): true {
    if (this.isMultiple()) this.step(isBackward ? 'up' : 'down')
    return true
  }

  #selectAll(): true {
    const sheet = this.#grid.sheet!
    this.#grid.selectCell(0, 0, sheet.countRows() - 1, sheet.countCols() - 1, false)
    return true
  }

  #goToEdge(isEnd: boolean, isCtrl: boolean, extendsEnd: boolean): true {
    const sheet = this.#grid.sheet!
    const axis = isCtrl ? 'row' : 'col'
    // Below the last row with something in it there may be hundreds of empty ones.
    const last = isCtrl ? findUsedEnd(sheet).row : sheet.countLines(axis) - 1
    const line = isEnd ? findShownLine(sheet, axis, last, -1) : findShownLine(sheet, axis, 0, 1)
    this.#goTo({ ...this.#getOrigin(extendsEnd), [axis]: line ?? 0 }, extendsEnd)
    return true
  }

  #turnPage(direction: 1 | -1, extendsEnd: boolean): true {
    const { view } = this.#grid
    const { scroller } = view
    const { row, col } = this.#getOrigin(extendsEnd)
    const rowOffset = Math.max(row - view.getFirstVisibleRow(), 0)
    const top = scroller.getScrollTop()
    view.scrollOffset(0, direction * scroller.getClientHeight())
    if (scroller.getScrollTop() !== top) {
      this.#pageMove = { rowOffset, col, extends: extendsEnd }
    } else if (extendsEnd) {
      const last = direction === 1 ? view.getLastVisibleRow() : view.getFirstVisibleRow()
      this.#goTo({ row: last, col }, true)
    }
    return true
  }

  #finishPage(): void {
    const move = this.#pageMove
    this.#pageMove = null
    if (!move || !this.#selection.isSelected()) return
    const { view } = this.#grid
    const row = Math.min(view.getFirstVisibleRow() + move.rowOffset, view.getLastVisibleRow())
    this.#goTo({ row, col: move.col }, move.extends)
  }

  /** Whether Tab and Enter have other cells to go to inside the selection. */
  isMultiple(): boolean {
    return this.#selection.getLength() > 1 || this.#selection.isMultiple()
  }

  /** Inside a selection of several cells, else from cell to cell. */
  step(direction: HighlightDirection): void {
    if (!this.isMultiple()) {
      this.#move(steps[direction], false)
      return
    }
    this.#selection.nextHighlight(direction)
    this.#grid.view.scrollToRange(this.#grid.getHighlightRange()!)
    this.#grid.fastRender()
  }

  #move({ row, col }: Coord, extendsEnd: boolean): void {
    if (extendsEnd) {
      this.#selection.transformEnd(row, col)
    } else {
      this.#selection.removeRedundantSel()
      this.#selection.transformStart(row, col)
    }
    this.#finish()
  }

  #goTo(cell: Coord, extendsEnd: boolean): void {
    const origin = this.#getOrigin(extendsEnd)
    for (const axis of axes) {
      if (cell[axis] < origin[axis]) this.#grid.view.scrollBackToFrozen(axis, cell[axis])
    }
    if (extendsEnd) {
      this.#selection.setRangeEnd(cell, true)
    } else {
      this.#selection.removeRedundantSel()
      this.#selection.setRange(cell, cell, true)
    }
    this.#finish()
  }

  #finish(): void {
    this.#selection.finishSelect()
    this.#grid.fastRender()
  }
}
