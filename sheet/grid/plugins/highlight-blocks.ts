import { toCellRange } from '../../model/cells/merged-cell.ts'
import type { Coord } from '../../range/coord.ts'
import { createDiv } from '../../shared/create-div.ts'
import type { Bound, ViewPx } from '../geometry.ts'
import type { GridInstance } from '../grid-instance.ts'
import './highlight-blocks.css'

interface BlockLook {
  readonly className?: string | undefined
  /** A CSS colour, for blocks without a class. */
  readonly color?: string | undefined
  /** Over the selections, not under them. */
  readonly topMost?: boolean
}

/** Coloured rectangles over the grid. They don't scroll along: show them anew after each render. */
export class HighlightBlock {
  protected readonly _hot: GridInstance
  readonly #look: BlockLook
  /** Kept and hidden when fewer places are marked, to be used again for later ones. */
  readonly #divs: HTMLElement[] = []

  constructor(grid: GridInstance, look: BlockLook) {
    this._hot = grid
    this.#look = look
  }

  /** Marks these places and no others. */
  showDivBlocks(bounds: readonly Bound<ViewPx>[]): void {
    // What is out of view has no size, and of a cell that shows 1 px only its grid line is seen.
    const shown = bounds.filter(({ width, height }) => width > 1 && height > 1)
    for (const [at, { x, y, width, height }] of shown.entries()) {
      this.#divs[at] ??= this.#createDiv()
      const div = this.#divs[at]
      this._hot.view.setViewPosition(div, y, x)
      div.style.width = `${width}px`
      div.style.height = `${height}px`
      div.hidden = false
    }
    for (const div of this.#divs.slice(shown.length)) div.hidden = true
  }

  hideAllBlock(): void {
    this.showDivBlocks([])
  }

  destroy(): void {
    for (const div of this.#divs.splice(0)) div.remove()
  }

  #createDiv(): HTMLElement {
    const { className, color, topMost = false } = this.#look
    const layer = topMost ? 'cover-highlight' : 'content-highlight'
    const div = createDiv(`orli-o-sh-cell-highlight ${layer}`)
    if (className) div.className += ` ${className}`
    else if (color) div.style.backgroundColor = color
    this._hot.rootElement.append(div)
    return div
  }
}

/** Marks cells of the sheet that is shown, as far as they are in view. */
export class HighlightCellBlocks extends HighlightBlock {
  showBlocks(cells: readonly Coord[]): void {
    const { sheet, view } = this._hot
    if (!sheet) return
    const bounds: Bound<ViewPx>[] = []
    for (const cell of cells) {
      if (cell.row >= sheet.countRows() || cell.col >= sheet.countCols()) continue
      const range = toCellRange(sheet, cell)
      // Of cells that are merged only the first one can be marked, which then marks all of them.
      if (range.from.row !== cell.row || range.from.col !== cell.col) continue
      bounds.push(view.getRangeViewBound(range, true))
    }
    this.showDivBlocks(bounds)
  }
}
