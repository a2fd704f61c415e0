import type { LocalDataBridge } from '../bridge/local-data-bridge.ts'
import type { Sheet } from '../model/cells/sheet.ts'
import type { UIBridge } from '../model/workbook/ui-bridge.ts'
import { HighlightRange } from '../range/highlight-range.ts'
import type { HookRunner } from './hooks/grid-hooks.ts'
import type { SelectionView } from './selection/selection-view.ts'
import { type GridSelections, listAreas } from './selection/selections.ts'
import type { SheetView } from './view/sheet-view.ts'

/** What the schedule asks of the grid that it draws. */
interface DrawnGrid extends HookRunner {
  readonly sheet: Sheet | null
  /** Of the sheet that is shown. */
  readonly sheetId: string | undefined
  readonly view: SheetView
  readonly selections: GridSelections
  readonly selectionView: SelectionView
  getDataBridge(): LocalDataBridge | undefined
  getUIBridge(): UIBridge
}

/** Undefined draws at once. "delay" joins requests that come together, and false leaves the drawing to the next one. */
export type RenderRequest = 'delay' | false | undefined

/** ms in which "delay" joins requests */
const renderDelay = 1

/** Draws the shown sheet when somebody asks for it, and no more of it than has changed. */
export class RenderSchedule {
  readonly #grid: DrawnGrid
  #timer: ReturnType<typeof setTimeout> | undefined
  #needsCells = false

  constructor(grid: DrawnGrid) {
    this.#grid = grid
  }

  /** Draws all anew. */
  render(request?: RenderRequest): void {
    this.#needsCells = true
    this.fastRender(request)
  }

  /** Draws only what changes with the selection, unless more is due. */
  fastRender(request?: RenderRequest): void {
    if (this.#grid.sheetId === undefined || request === false) return
    if (request === 'delay') {
      this.#timer ??= setTimeout(() => this.#draw(), renderDelay)
      return
    }
    this.#draw()
  }

  /** Draws what lies over the cells. These are left as they are, unless they are due. */
  renderOverlays(): void {
    const grid = this.#grid
    const { sheet } = grid
    const workbook = grid.getDataBridge()?.getWorkbook()
    const isDrawn = sheet?.sheetId === grid.sheetId && grid.view.hasRenderer()
    if (!sheet || !workbook || !isDrawn || this.#needsCells) {
      this.fastRender('delay')
      return
    }
    // Where cells are drawn, too, `SheetView.fullRender` runs this hook.
    workbook.drawFrame(() => grid.runHooks('afterRender'))
    this.#finish(sheet)
  }

  cancel(): void {
    clearTimeout(this.#timer)
    this.#timer = undefined
  }

  #draw(): void {
    this.cancel()
    const grid = this.#grid
    const { sheet, view } = grid
    const bridge = grid.getDataBridge()
    if (!sheet || !bridge || sheet.sheetId !== grid.sheetId) return
    // Not shown yet, or no longer: it is drawn when it gets a size.
    if (!view.hasRoom()) return
    const selected = grid.selections.multiSelections.listShown()
    if (this.#needsCells) {
      this.#needsCells = false
      const uiBridge = grid.getUIBridge()
      bridge.getWorkbook().drawFrame(() => view.fullRender(bridge, selected, uiBridge))
    } else {
      view.rerenderHeader(selected)
    }
    this.#finish(sheet)
  }

  #finish(sheet: Sheet): void {
    const grid = this.#grid
    grid.runHooks('afterRenderComplete')
    grid.runHooks('beforeRefreshSelections')
    this.#markArrayFormula(sheet)
    grid.selectionView.refreshSelections(listAreas(grid.selections))
  }

  /** Around all cells that the formula of the active cell fills. */
  #markArrayFormula(sheet: Sheet): void {
    const { multiSelections, arrayFormula } = this.#grid.selections
    const cell = multiSelections.getHighlightCoord()
    const range = cell && sheet.getSpillRange(cell.row, cell.col)
    arrayFormula.cellRange =
      range && new HighlightRange(range.from.row, range.from.col, range.to.row, range.to.col)
  }
}
