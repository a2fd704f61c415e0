import { PDFDocument } from '@cantoo/pdf-lib'
import type { Size } from '#common/size.ts'
import { createCanvasOfSize } from '#om/framework/canvas.ts'
import type { Watermark } from '#om/shell/types/item-config.ts'
import { makeWatermarkTile, paintWatermark } from './watermark-tile.ts'

/**
 * Writes the watermark into every page. A file with a password keeps it. One that can't be changed is given
 * back as it is.
 */
export async function stampPdfWatermark(
  file: Blob,
  watermark: Watermark,
  password = '',
): Promise<Blob> {
  try {
    const document = await PDFDocument.load(await file.arrayBuffer(), { password })
    const pages = document.getPages()
    // One picture serves all pages, in the size of the first: one for each would make the file much larger.
    const stamp = pages[0] && (await drawStamp(watermark, pages[0].getSize()))
    if (!stamp) return file

    const image = await document.embedPng(await stamp.arrayBuffer())
    for (const page of pages) {
      const { x, y, width, height } = page.getMediaBox()
      page.drawImage(image, {
        x: x + width / 2 - image.width / 2,
        y: y + height / 2 - image.height / 2,
      })
    }
    // Opened, it would be saved for everybody to read.
    if (password) document.encrypt({ userPassword: password, ownerPassword: password })
    // A copy, because the library's type leaves open what kind of memory the bytes are in.
    return new Blob([new Uint8Array(await document.save())], { type: 'application/pdf' })
  } catch (error) {
    console.warn('The watermark could not be written into the PDF file.', error)
    return file
  }
}

async function drawStamp(watermark: Watermark, { width, height }: Size): Promise<Blob | null> {
  const tile = await makeWatermarkTile(watermark, width, height)
  return tile && paintWatermark(createCanvasOfSize(width, height), tile)
}
