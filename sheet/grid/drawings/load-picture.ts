import { blobAddress } from '#common/pictures/blob-address.ts'
import { drawingUrl } from '#common/pictures/data-address.ts'
import type { Size } from '#common/size.ts'
import { loadChartLibrary } from '#office/drawing/chart/chart-painter.ts'
import type { ChartInfo } from '../../features/charts/chart-info.ts'
import type { ChartInfoHandler } from '../../features/charts/chart-info-handler.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { ChartRecord, type DrawingRecord, ImageRecord } from '../../model/plugin/drawing-record.ts'
import type { UIBridge } from '../../model/workbook/ui-bridge.ts'
import { isPictureURL } from './image-view.ts'
import { SheetChartPainter } from './sheet-chart-painter.ts'

export type DrawingPicture = HTMLImageElement | HTMLCanvasElement

/** Where the host shows the picture that the workbook names. */
export type PictureFinder = (path: string) => Promise<string | undefined>

export const findPicturesOf =
  (sheet: Sheet, uiBridge: UIBridge): PictureFinder =>
  path =>
    uiBridge.getImageDisplayURL(path, sheet.getWorkbook().getVersion())

/**
 * A picture or chart outside of the grid. Null for one that doesn't load or can't be drawn: the
 * others are printed and copied all the same.
 */
export async function loadPicture(
  drawing: DrawingRecord,
  size: Size,
  findPicture: PictureFinder,
  pixelRatio: number,
): Promise<DrawingPicture | null> {
  if (drawing instanceof ImageRecord) {
    return loadImage(await findPicture(drawing.path), size)
  }
  if (!(drawing instanceof ChartRecord)) return null
  const info = (drawing as ChartRecord<ChartInfoHandler>).infoHandler.getInfo()
  if (!info.isDrawable()) return null
  await loadChartLibrary()
  return drawChart(info, size, pixelRatio)
}

async function loadImage(url: string | undefined, size: Size): Promise<HTMLImageElement | null> {
  if (!isPictureURL(url)) return null
  // The page may have given up the blob by now.
  const source = url.startsWith('blob:') ? await readBlob(url, size).catch(() => null) : url
  if (source === null) return null
  return new Promise(resolve => {
    const image = new Image()
    // Without it, a canvas with a picture of another site couldn't be read any more.
    image.crossOrigin = 'anonymous'
    image.onload = () => resolve(image)
    image.onerror = () => resolve(null)
    image.src = source
  })
}

/**
 * Gives a `data:` address. Browsers don't let a canvas be read any more, and so printed or copied, once it has an SVG with
 * HTML in it that came from a `blob:` address.
 */
async function readBlob(url: string, { width, height }: Size): Promise<string> {
  const blob = await (await fetch(url)).blob()
  if (!blob.type.startsWith('image/svg')) return blobAddress(blob)
  // Without a size of its own, a drawing is laid out in that of the canvas.
  const sized = `<svg width="${width}" height="${height}"`
  return drawingUrl((await blob.text()).replace(/^\s*<svg(?![^>]*\swidth=)/, sized))
}

function drawChart(info: ChartInfo, size: Size, pixelRatio: number): HTMLCanvasElement | null {
  const painter = new SheetChartPainter(document.createElement('div'), pixelRatio, size)
  try {
    painter.draw(info)
    return copyCanvas(painter.getCanvas()!)
  } catch (error) {
    console.warn("A chart can't be drawn.", error)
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
