import type { Size } from '#common/size.ts'
import { loadChartLibrary } from '#office/drawing/chart/chart-painter.ts'
import type { ChartInfo } from '../../features/charts/chart-info.ts'
import type { ChartExpiryDrawingPlugin } from '../../features/drawings/chart-expiry-drawing-plugin.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { DrawingRecord } from '../../model/plugin/drawing-record.ts'
import type { UIBridge } from '../../model/workbook/ui-bridge.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { isPictureURL } from '../drawings/image-view.ts'
import { SheetChartPainter } from '../drawings/sheet-chart-painter.ts'
import { type DrawingBox, DrawingPositionConverter } from '../view/drawing-positions.ts'
import type { PrintLayout } from './print-layout.ts'

/** A picture or chart, ready to be painted. */
export interface PrintedDrawing {
  readonly box: DrawingBox
  /** The cells that it lies over. */
  readonly range: SheetRange
  readonly picture: CanvasImageSource
  readonly isChart: boolean
}

/** All of a sheet, charts over pictures. What can't be drawn is left out. */
export async function loadDrawings(
  sheet: Sheet,
  layout: PrintLayout,
  uiBridge: UIBridge,
  pixelRatio: number,
): Promise<PrintedDrawing[]> {
  const plugin = sheet.getDrawingPlugin() as ChartExpiryDrawingPlugin | undefined
  if (!plugin) return []
  const converter = new DrawingPositionConverter(layout)
  const place = (drawing: DrawingRecord, picture: CanvasImageSource, isChart: boolean) => {
    const box = converter.drawingPositionToBBox(drawing.getPosition())
    const range = new SheetRange(
      layout.getRowByOffset(box.top),
      layout.getColByOffset(box.left),
      layout.getRowByOffset(box.bottom - 1),
      layout.getColByOffset(box.right - 1),
    )
    return { box, range, picture, isChart }
  }

  const images = await Promise.all(
    plugin.getImages().map(async image => {
      const picture = await loadPicture(await uiBridge.getImageDisplayURL(image.path))
      return picture ? place(image, picture, false) : null
    }),
  )
  const drawable = plugin.getCharts().filter(chart => chart.infoHandler.getInfo().isDrawable())
  if (drawable.length > 0) await loadChartLibrary()
  const charts = drawable.flatMap(chart => {
    const { top, left, bottom, right } = converter.drawingPositionToBBox(chart.getPosition())
    const size = { width: Math.max(right - left, 1), height: Math.max(bottom - top, 1) }
    const picture = drawChart(chart.infoHandler.getInfo(), size, pixelRatio)
    return picture ? [place(chart, picture, true)] : []
  })
  return [...images.filter(image => image !== null), ...charts]
}

/** Null for a picture that doesn't load: the page is printed all the same. */
function loadPicture(url: string | undefined): Promise<HTMLImageElement | null> {
  if (!isPictureURL(url)) return Promise.resolve(null)
  return new Promise(resolve => {
    const image = new Image()
    // A canvas with a picture that another site doesn't hand out can't be printed at all.
    image.crossOrigin = 'anonymous'
    image.onload = () => resolve(image)
    image.onerror = () => resolve(null)
    image.src = url
  })
}

function drawChart(info: ChartInfo, size: Size, pixelRatio: number): HTMLCanvasElement | null {
  const painter = new SheetChartPainter(document.createElement('div'), pixelRatio, size)
  try {
    painter.draw(info)
    return copyCanvas(painter.getCanvas()!)
  } catch (error) {
    console.warn("A chart can't be printed.", error)
    return null
  } finally {
    painter.destroy()
  }
}

function copyCanvas(source: HTMLCanvasElement): HTMLCanvasElement {
  const copy = document.createElement('canvas')
  copy.width = source.width
  copy.height = source.height
  copy.getContext('2d')!.drawImage(source, 0, 0)
  return copy
}
