/*
 * Checks the header first, then copies the points row by row into the order of `ImageData`: from
 * the top, in red, green, blue and opacity. A check that fails gives undefined before an image is
 * made.
 */
import { viewOf } from '#common/view-of.ts'
import { bmpField, fileHeaderLength } from './bmp.ts'
import { usualHeader } from './bmp-header.ts'
import { bmpStart } from './image-kind.ts'

/**
 * The points of a bitmap file that has them unpacked, in true colours. Browsers take ten times as long to read it.
 * Undefined for other kinds.
 */
export function bmpPoints(file: Uint8Array): ImageData | undefined {
  const view = viewOf(file)
  // This has to come before the fields are read, as a `DataView` throws beyond its end.
  const hasHeader = file.length >= fileHeaderLength + usualHeader
  if (!hasHeader || view.getUint16(0) !== bmpStart) return undefined
  const [start, headerLength] = [
    view.getUint32(bmpField.pixels, true),
    view.getUint32(bmpField.headerLength, true),
  ]
  const [width, signedHeight] = [
    view.getInt32(bmpField.width, true),
    view.getInt32(bmpField.height, true),
  ]
  const size = view.getUint16(bmpField.bitsOfPixel, true) / 8
  const isPacked = view.getUint32(bmpField.packing, true) !== 0
  const height = Math.abs(signedHeight)
  // Rows are filled up to a multiple of four bytes: 3 points of 3 bytes are 9, stored as 12.
  const rowLength = Math.ceil((width * size) / 4) * 4
  const isKnown = headerLength === usualHeader && !isPacked && (size === 3 || size === 4)
  const hasPoints = width > 0 && height > 0 && start + rowLength * height <= file.length
  if (!isKnown || !hasPoints) return undefined
  const image = new ImageData(width, height)
  const { data } = image
  for (let row = 0, to = 0; row < height; row++) {
    // With a positive height the lowest row is stored first: of 2 rows, row 0 begins at `start +
    // rowLength`.
    let from = start + (signedHeight > 0 ? height - 1 - row : row) * rowLength
    for (let col = 0; col < width; col++, from += size, to += 4) {
      data[to] = file[from + 2]!
      data[to + 1] = file[from + 1]!
      data[to + 2] = file[from]!
      data[to + 3] = 255
    }
  }
  return image
}
