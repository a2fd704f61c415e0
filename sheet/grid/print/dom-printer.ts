import type { Sheet } from '../../model/cells/sheet.ts'
import { SheetRange } from '../../model/range/sheet-range.ts'
import type { UIBridge } from '../../model/workbook/ui-bridge.ts'
import type { CanvasPainter } from '../../paint/canvas-painter.ts'
import { SheetRenderer } from '../../paint/sheet-renderer.ts'
import { yieldToEventLoop } from '../../shared/event-loop.ts'
import { CELL_DEFAULTS } from '../../shared/grid-look.ts'
import { DomPrintDrawer } from './dom-print-drawer.ts'
import { loadDrawings, type PrintedDrawing } from './print-drawings.ts'
import { PrintLayout } from './print-layout.ts'
import type { PrintOptions } from './print-options.ts'

/** px of a picture for each px of its page: paper shows more than screens do. */
const pixelRatio = 2
/** px of the page before its first cell, for the line around that */
const margin = 1

/** Writes a sheet into an element of a print frame, one page after the other. */
export class DomPrinter {
  readonly #sheet: Sheet
  readonly #wrapper: HTMLElement
  readonly #options: PrintOptions
  readonly #uiBridge: UIBridge
  readonly #layout: PrintLayout
  /** One for all pages: phones have little memory for canvases. */
  readonly #canvas = document.createElement('canvas')

  constructor(sheet: Sheet, wrapper: HTMLElement, options: PrintOptions, uiBridge: UIBridge) {
    this.#sheet = sheet
    this.#wrapper = wrapper
    this.#options = options
    this.#uiBridge = uiBridge
    this.#layout = new PrintLayout(sheet)
    // Each page is read back from it, which is slow from a graphics card.
    this.#canvas.getContext('2d', { willReadFrequently: true })
  }

  /** Without a range all that the sheet shows. Ends early when nobody wants the pages any more. */
  async print(signal: AbortSignal, wanted?: SheetRange): Promise<void> {
    const layout = this.#layout
    const end = await layout.measure(signal)
    const drawings = await loadDrawings(this.#sheet, layout, this.#uiBridge, pixelRatio)
    const range =
      wanted ??
      layout.findRange(
        end,
        drawings.map(drawing => drawing.range),
      )
    const fitRatio = layout.calcFitRatio(range, this.#options)
    const { rowsCut, colsCut } = layout.cutPage(range, this.#options, fitRatio)
    for (const rows of rowsCut) {
      for (const cols of colsCut) {
        if (signal.aborted || !this.#frame) return
        await this.#printPage(rows, cols, fitRatio, drawings)
        await yieldToEventLoop()
      }
    }
  }

  /** Null when it was taken away. */
  get #frame(): Window | null {
    return this.#wrapper.ownerDocument.defaultView
  }

  async #printPage(
    rows: readonly number[],
    cols: readonly number[],
    fitRatio: number,
    drawings: readonly PrintedDrawing[],
  ): Promise<void> {
    const sheet = this.#sheet
    const { width, height, showGrid } = this.#options
    const page = this.#wrapper.ownerDocument.createElement('div')
    page.style.cssText =
      'position: relative; overflow: hidden; break-after: page; print-color-adjust: exact; ' +
      '-webkit-print-color-adjust: exact; text-size-adjust: none; -webkit-text-size-adjust: none'
    this.#canvas.width = width * pixelRatio
    this.#canvas.height = height * pixelRatio
    const drawer = new DomPrintDrawer(page, this.#canvas, {
      fitRatio,
      pixelRatio,
      rtl: sheet.isRtl(),
    })
    const hasGrid = showGrid && !sheet.getDataModel().getGlobalInfo().hidesGrid
    const renderer = new SheetRenderer(
      { drawer },
      sheet,
      rows,
      cols,
      {
        mode: 'print',
        scaleRatio: drawer.scale,
        gridColor: hasGrid ? CELL_DEFAULTS.BORDER_COLOR : null,
        startX: margin,
        startY: margin,
      },
      this.#uiBridge,
    )
    renderer.measureGrid()
    renderer.generateRenderInfo()
    renderer.drawAll([])
    this.#drawDrawings(drawer, drawings, rows, cols)
    const image = await this.#createImage()
    if (!image) return
    image.style.cssText = `display: block; width: ${width}px; height: ${height}px`
    page.prepend(image)
    this.#wrapper.append(page)
  }

  #drawDrawings(
    drawer: CanvasPainter,
    drawings: readonly PrintedDrawing[],
    rows: readonly number[],
    cols: readonly number[],
  ): void {
    const { context } = drawer
    const shown = new SheetRange(rows[0]!, cols[0]!, rows.at(-1)!, cols.at(-1)!)
    const top = this.#layout.getRowOffset(shown.from.row) - margin
    const left = this.#layout.getColOffset(shown.from.col) - margin
    for (const { box, range, picture, isChart } of drawings) {
      if (!range.overlaps(shown)) continue
      const [x, y] = [box.left - left, box.top - top]
      const [width, height] = [box.right - box.left, box.bottom - box.top]
      drawer.withRtlRectTransform(x, width, () => {
        if (isChart) drawer.fillBound({ x, y, width, height }, '#FFFFFF')
        context.drawImage(picture, x, y, width, height)
        if (!isChart) return
        context.strokeStyle = '#000000'
        context.lineWidth = 1
        context.strokeRect(x - 0.5, y - 0.5, width, height)
      })
    }
  }

  /** What was painted. Its address ends with the frame; without one there is no picture either. */
  async #createImage(): Promise<HTMLImageElement | null> {
    const blob = await new Promise<Blob | null>(resolve => this.#canvas.toBlob(resolve))
    if (!blob) throw new Error('The picture of a page could not be made.')
    const frame = this.#frame
    if (!frame) return null
    const url = URL.createObjectURL(blob)
    frame.addEventListener('pagehide', () => URL.revokeObjectURL(url), { once: true })
    const image = frame.document.createElement('img')
    await new Promise<void>((resolve, reject) => {
      image.onload = () => resolve()
      image.onerror = () => reject(new Error('The picture of a page could not be loaded.'))
      image.src = url
    })
    return image
  }
}
