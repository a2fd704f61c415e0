import { pxFromPt } from '#common/css-units.ts'
import { pictStart } from '../image-kind.ts'
import { runPictCommand } from './pict-commands.ts'
import { PictPainter } from './pict-painter.ts'
import { PictReader } from './pict-reader.ts'
import type { FinishedDrawing } from './svg-drawing.ts'

const endOfPicture = 0xff

/** Draws the second version of the format, which all programs of the last 30 years write. */
export function pictToSvg(bytes: Uint8Array): FinishedDrawing {
  const reader = new PictReader(bytes.subarray(pictStart(bytes)))
  reader.u16() // the length, as far as it fits
  const frame = reader.box()
  const picture = new PictPainter(frame)
  try {
    drawAll(picture, reader)
  } catch (error) {
    // What stands before the damage can still be seen.
    if (!(error instanceof RangeError)) throw error
  }
  return picture.painter.drawing.finish(picture.space, {
    width: pxFromPt(frame.right - frame.left),
    height: pxFromPt(frame.bottom - frame.top),
  })
}

function drawAll(picture: PictPainter, reader: PictReader): void {
  while (!reader.isAtEnd) {
    const command = reader.u16()
    if (command === endOfPicture) return
    runPictCommand(picture, reader, command)
    // Commands begin at even places.
    reader.at += reader.at & 1
  }
}
