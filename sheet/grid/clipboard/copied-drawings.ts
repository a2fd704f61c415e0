import { createCopiedCanvas } from '#common/copying/copied-canvas.ts'
import { mostCopied } from '#common/copying/most-copied.ts'
import { canvasAddress } from '#common/pictures/blob-address.ts'
import { drawInTiles } from '#common/pictures/draw-in-tiles.ts'
import type { DrawingPlugin } from '../../features/drawings/drawing-plugin.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { ChartRecord } from '../../model/plugin/drawing-record.ts'
import type { UIBridge } from '../../model/workbook/ui-bridge.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import {
  type DrawingPicture,
  findPicturesOf,
  loadPicture,
  type PictureFinder,
} from '../drawings/load-picture.ts'
import type { Bound } from '../geometry.ts'
import { sizeOfBox } from '../view/drawing-positions.ts'
import { frameColor, writeImage } from './clipboard-drawing-export.ts'
import { type DrawingGroup, groupDrawings } from './drawing-groups.ts'
import type { CopiedDrawing } from './drawing-places.ts'

/** The drawings in the range, from the top. Beyond what the clipboard takes, they are left out. */
export async function copyDrawings(
  sheet: Sheet,
  range: SheetRange,
  uiBridge: UIBridge,
): Promise<CopiedDrawing[]> {
  const plugin = sheet.getDrawingPlugin() as DrawingPlugin | undefined
  const copied: CopiedDrawing[] = []
  let letters = 0
  const findPicture = findPicturesOf(sheet, uiBridge)
  // One after the other: all at once might be too much for the memory.
  for (const group of groupDrawings(sheet, plugin?.listStacked() ?? [], range)) {
    const url = await drawGroup(group, sheet.isRtl(), findPicture).catch(error => {
      console.warn("A drawing can't be copied.", error)
      return null
    })
    letters += url?.length ?? 0
    if (letters > mostCopied.pictures) break
    const { range: cells, box } = group
    if (!url) continue
    // Several in one line begin at the same height.
    const markup = writeImage(url, sizeOfBox(box), {}, ' vertical-align: top;')
    copied.push({ range: cells, box, markup })
  }
  return copied
}

/** Gives the address of its picture, or null where nothing in it can be drawn. */
async function drawGroup(
  { drawings, box }: DrawingGroup,
  isMirrored: boolean,
  findPicture: PictureFinder,
): Promise<string | null> {
  const size = sizeOfBox(box)
  const { canvas, scale } = createCopiedCanvas(size)
  const context = canvas.getContext('2d')!
  context.scale(scale, scale)
  let isEmpty = true
  for (const { drawing, box: part } of drawings) {
    const { width, height } = sizeOfBox(part)
    const picture = await loadPicture(drawing, { width, height }, findPicture, scale)
    if (!picture) continue
    // Its own file is smaller than a picture of it.
    if (
      drawings.length === 1 &&
      picture instanceof HTMLImageElement &&
      isPhotoAddress(picture.src)
    ) {
      return picture.src
    }
    isEmpty = false
    const place = {
      x: isMirrored ? box.right - part.right : part.left - box.left,
      y: part.top - box.top,
      width,
      height,
    }
    if (drawing instanceof ChartRecord) drawFramed(context, picture, place)
    else await drawImage(context, picture, place, scale)
  }
  return isEmpty ? null : canvasAddress(canvas)
}

/** Draws a chart on white, as it may have no background, and with the frame that `drawings.css` gives it in the sheet. */
function drawFramed(
  context: CanvasRenderingContext2D,
  picture: DrawingPicture,
  { x, y, width, height }: Bound,
): void {
  context.fillStyle = '#ffffff'
  context.fillRect(x, y, width, height)
  context.drawImage(picture, x, y, width, height)
  context.strokeStyle = frameColor
  context.strokeRect(x + 0.5, y + 0.5, width - 1, height - 1)
}

async function drawImage(
  context: CanvasRenderingContext2D,
  picture: DrawingPicture,
  { x, y, width, height }: Bound,
  scale: number,
): Promise<void> {
  if (!(picture instanceof HTMLImageElement) || isPhotoAddress(picture.src)) {
    context.drawImage(picture, x, y, width, height)
    return
  }
  const pixels = { x: x * scale, y: y * scale, width: width * scale, height: height * scale }
  await drawInTiles(context, picture, pixels)
}

/**
 * Whether a picture is a photo, as far as its address tells: what a web address leads to is taken for one. Other programs
 * can load a photo by its address, and few of them take drawings in SVG.
 */
const isPhotoAddress = (url: string): boolean => /^(?:data:image\/(?!svg)|https?:)/.test(url)
