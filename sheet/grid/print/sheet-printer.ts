import { yieldToEventLoop } from '#common/waiting/event-loop.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { UIBridge } from '../../model/workbook/ui-bridge.ts'
import type { CanvasDrawer } from '../../paint/canvas-drawer.ts'
import { SheetRenderer } from '../../paint/sheet-renderer.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { CELL_DEFAULTS } from '../../shared/grid-look.ts'
import { loadDrawings, type PrintedDrawing } from './print-drawings.ts'
import { PrintLayout } from './print-layout.ts'
import type { PrintOptions } from './print-options.ts'

/** px of a picture for each px of its page: paper shows more than screens do. */
export const pixelRatio = 2

/** The cells of one page, and what lies over them */
export interface PageContent {
  readonly rows: readonly number[]
  readonly cols: readonly number[]
  /** px of the page for each px of the sheet */
  readonly fitRatio: number
  readonly drawings: readonly PrintedDrawing[]
}

/** Cuts a sheet into pages. Subclasses say where these are drawn. */
export abstract class SheetPrinter<Options extends PrintOptions = PrintOptions> {
  protected readonly sheet: Sheet
  protected readonly options: Options
  protected readonly layout: PrintLayout
  readonly #uiBridge: UIBridge

  constructor(sheet: Sheet, options: Options, uiBridge: UIBridge) {
    this.sheet = sheet
    this.options = options
    this.#uiBridge = uiBridge
    this.layout = new PrintLayout(sheet)
  }

  /** Without a range all that the sheet shows. Ends early when nobody wants the pages any more. */
  async print(signal: AbortSignal, wanted?: SheetRange): Promise<void> {
    const { layout } = this
    const isOver = () => signal.aborted || !this.isWanted()
    const end = await layout.measure(signal)
    if (isOver()) return
    const drawings = await loadDrawings(this.sheet, layout, this.#uiBridge, pixelRatio)
    const range =
      wanted ??
      layout.findRange(
        end,
        drawings.map(drawing => drawing.range),
      )
    const fitRatio = layout.calcFitRatio(range, this.options)
    const { rowsCut, colsCut } = layout.cutPage(range, this.options, fitRatio)
    for (const rows of rowsCut) {
      for (const cols of colsCut) {
        if (isOver()) return
        await this.printPage({ rows, cols, fitRatio, drawings })
        await yieldToEventLoop()
      }
    }
  }

  protected abstract printPage(page: PageContent): Promise<void> | void

  protected isWanted(): boolean {
    return true
  }

  /** `start`: px of the sheet before the first cell */
  protected drawPage(drawer: CanvasDrawer, page: PageContent, start: number): void {
    const { sheet } = this
    const hasGrid = this.options.showGrid && !sheet.getDataModel().getGlobalInfo().hidesGrid
    const options = {
      mode: 'print',
      gridColor: hasGrid ? CELL_DEFAULTS.BORDER_COLOR : null,
      startX: start,
      startY: start,
    } as const
    const renderer = new SheetRenderer(drawer, sheet, page.rows, page.cols, options, this.#uiBridge)
    renderer.measureGrid()
    renderer.generateRenderInfo()
    renderer.drawAll([])
    this.#drawDrawings(drawer, page, start)
  }

  #drawDrawings(drawer: CanvasDrawer, { drawings, rows, cols }: PageContent, start: number): void {
    const { context } = drawer
    const shown = new SheetRange(rows[0]!, cols[0]!, rows.at(-1)!, cols.at(-1)!)
    const top = this.layout.getRowOffset(shown.from.row) - start
    const left = this.layout.getColOffset(shown.from.col) - start
    for (const { box, range, picture, isChart } of drawings) {
      if (!range.overlaps(shown)) continue
      const [x, y] = [box.left - left, box.top - top]
      const [width, height] = [box.right - box.left, box.bottom - box.top]
      drawer.withRtlRectTransform(x, width, () => {
        // Cells would show through a chart that has no ground of its own.
        if (isChart) drawer.fillBound({ x, y, width, height }, '#FFFFFF')
        context.drawImage(picture, x, y, width, height)
        if (!isChart) return
        // By convention, the frame is darker on paper than in the grid.
        context.strokeStyle = '#000000'
        context.lineWidth = 1
        context.strokeRect(x - 0.5, y - 0.5, width, height)
      })
    }
  }
}
