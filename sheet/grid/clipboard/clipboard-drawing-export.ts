import { escapeHtml } from '#common/markup/html-escape.ts'
import type { Size } from '#common/size.ts'
import type { ChartInfo } from '../../features/charts/chart-info.ts'
import type { DrawingPosition } from '../../model/plugin/drawing-position.ts'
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
    return writeChart(chart.infoHandler.getInfo(), size, position.type, origin)
  }
  const image = drawings.model.getImageById(id)
  const url = image && uiBridge.getImageExternalURLSync(image.path)
  if (!url) return undefined
  const position = image.getPosition()
  const size = drawingPositions.toAbsolutePosition(position)
  return writeImage(url, size, { 'data-orli-pos-type': position.type })
}

/** Where a copied chart comes from: there it can be pasted as a chart again. */
export interface ChartOrigin {
  readonly objectId: string | undefined
  readonly sheetId: string
  readonly chartId: string
}

/** A chart as a framed picture, with what it was made of. The chart library has to be loaded. */
function writeChart(
  info: ChartInfo,
  inner: Size,
  positionType: DrawingPosition['type'],
  origin: ChartOrigin,
): string {
  const size = {
    width: inner.width + 2 * frameWidth,
    height: inner.height + 2 * frameWidth,
  }
  return writeImage(paintFramed(info, size), size, {
    'data-orli-pos-type': positionType,
    'data-orli-chart-info': JSON.stringify({ ...origin, chartObj: info.getChartCfg() }),
  })
}

/** Gives the address of the picture. */
function paintFramed(info: ChartInfo, size: Size): string {
  const painter = new SheetChartPainter(document.createElement('div'), undefined, size)
  try {
    painter.draw(info)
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
