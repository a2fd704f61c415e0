import { escapeHtml } from '#common/markup/html-escape.ts'
import type { Size } from '#common/size.ts'
import type { ChartInfo } from '../../features/charts/chart-info.ts'
import type { DrawingPosition } from '../../model/plugin/drawing-record.ts'
import { SheetChartPainter } from '../drawings/sheet-chart-painter.ts'
import type { GridInstance } from '../grid-instance.ts'

/** Of the line around a copied chart, as the sheet has it (`drawings.css`) */
export const frameColor = '#929496'
/** px that the frame adds on each side */
const frameWidth = 1

/** The selected picture or chart as markup; undefined without one, or where others can't have it. */
export function exportActiveDrawing(grid: GridInstance): string | undefined {
  const drawings = grid.getPlugin('orliDrawingController')
  const id = (drawings?.getActiveImage() ?? drawings?.getActiveChart())?.id
  if (!drawings?.model || id === undefined) return undefined
  const { drawingPositions } = grid.view.viewport
  const uiBridge = grid.getUIBridge()
  const chart = drawings.model.getChartById(id)
  if (chart) {
    const position = chart.getPosition()
    const size = drawingPositions.toAbsolutePosition(position)
    const origin = { objectId: uiBridge.getObjectId(), sheetId: grid.sheetId!, chartId: id }
    return new ClipboardChartExport(chart.infoHandler.getInfo(), position, size, origin).output()
  }
  const image = drawings.model.getImageById(id)
  const url = image && uiBridge.getImageExternalURLSync(image.path)
  if (!url) return undefined
  const position = image.getPosition()
  return new ClipboardImageExport(
    url,
    position,
    drawingPositions.toAbsolutePosition(position),
  ).output()
}

/** A picture as other programs take it. */
class ClipboardImageExport {
  readonly #url: string
  readonly #position: DrawingPosition
  readonly #size: Size

  constructor(url: string, position: DrawingPosition, size: Size) {
    this.#url = url
    this.#position = position
    this.#size = size
  }

  output(): string {
    return writeImage(this.#url, this.#size, { 'data-orli-pos-type': this.#position.type })
  }
}

/** Where a copied chart comes from: there it can be pasted as a chart again. */
export interface ChartOrigin {
  readonly objectId: string | undefined
  readonly sheetId: string
  readonly chartId: string
}

/** A chart as a framed picture. The chart library has to be loaded. */
class ClipboardChartExport {
  readonly #info: ChartInfo
  readonly #position: DrawingPosition
  readonly #size: Size
  readonly #origin: ChartOrigin

  constructor(info: ChartInfo, position: DrawingPosition, size: Size, origin: ChartOrigin) {
    this.#info = info
    this.#position = position
    this.#size = size
    this.#origin = origin
  }

  output(): string {
    const width = this.#size.width + 2 * frameWidth
    const height = this.#size.height + 2 * frameWidth
    const chart = { ...this.#origin, chartObj: this.#info.getChartCfg() }
    return writeImage(
      this.#paint({ width, height }),
      { width, height },
      { 'data-orli-pos-type': this.#position.type, 'data-orli-chart-info': JSON.stringify(chart) },
    )
  }

  #paint(size: Size): string {
    const painter = new SheetChartPainter(document.createElement('div'), undefined, size)
    try {
      painter.draw(this.#info)
      const canvas = painter.getCanvas()!
      const context = canvas.getContext('2d')!
      context.resetTransform()
      context.strokeStyle = frameColor
      // Its outer half lies outside the picture.
      context.lineWidth = (2 * frameWidth * canvas.width) / size.width
      context.strokeRect(0, 0, canvas.width, canvas.height)
      return canvas.toDataURL('image/png')
    } finally {
      painter.destroy()
    }
  }
}

export function writeImage(
  url: string,
  { width, height }: Size,
  marks: Readonly<Record<string, string | number>> = {},
  css = '',
): string {
  const written = Object.entries(marks).map(
    ([name, value]) => ` ${name}="${escapeHtml(String(value))}"`,
  )
  const style = `width: ${width}px; height: ${height}px;${css}`
  return `<img src="${escapeHtml(url)}" style="${style}"${written.join('')}>`
}
