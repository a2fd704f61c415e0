import type { TextBlock, TextLine } from '#office/text/cells/text-block.ts'
import type { CellForeDesc } from '../cell/cell-fore-desc.ts'
import type { FilledText } from './filled-text.ts'
import { placeAcross } from './place-text.ts'

/** The sides of a cell between which its text stands, and where the text begins below its top, in sheet px */
export interface TextRoom {
  readonly x: number
  readonly width: number
  readonly top: number
}

/** Draws single lines of text. */
interface LinePainter {
  readonly rtl: boolean
  /** px of the canvas */
  readonly width: number
  _drawTextLine(x: number, top: number, line: TextLine, fore: CellForeDesc): void
  /** Strikes out the room between two lines where the font of the second one says so. */
  strikeGap(left: number, right: number, top: number, line: TextLine, fore: CellForeDesc): void
}

/** From the left, as often as all of it fits in. */
export function drawRepeatedText(
  painter: LinePainter,
  fore: CellForeDesc,
  text: TextBlock,
  { x, width, top }: TextRoom,
): void {
  const step = Math.max(1, text.getWidth())
  const start = placeAcross('left', 0, x, width)
  const last = Math.max(start, placeAcross('right', step, x, width))
  const [from, to] = findShown(painter, x, width)
  const skipped = Math.max(0, Math.floor((from - start) / step))
  for (let left = start + skipped * step; left <= Math.min(last, to); left += step) {
    let lineTop = top
    for (const line of text) {
      painter._drawTextLine(left, lineTop, line, fore)
      lineTop += line.lineHeight
    }
  }
}

/** Its head at the left, its tail at the right, and what its format repeats between them. */
export function drawFilledText(
  painter: LinePainter,
  fore: CellForeDesc,
  { head, tail, filler }: FilledText,
  { x, width, top }: TextRoom,
): void {
  const { squeeze } = fore
  const end = placeAcross('right', tail.width * squeeze, x, width)
  // Where the cell is too narrow for both, the head begins before it rather than lie on the number.
  const start = Math.min(placeAcross('left', 0, x, width), end - head.width * squeeze)
  const gapStart = start + head.width * squeeze
  painter._drawTextLine(start, top, head, fore)
  painter._drawTextLine(end, top, tail, fore)
  painter.strikeGap(gapStart, end, top, tail, fore)
  if (!filler?.width) return
  const step = filler.width * squeeze
  const [from, to] = findShown(painter, x, width)
  const skipped = Math.max(0, Math.floor((end - to) / step))
  const last = Math.max(gapStart, from - step)
  for (let at = end - (skipped + 1) * step; at >= last; at -= step) {
    painter._drawTextLine(at, top, filler, fore)
  }
}

/**
 * From where to where the canvas reaches, for what `withRtlRectTransform` paints with the same `x` and `width`. A
 * merged cell may be as wide as the sheet: what is repeated in it is only painted there.
 */
function findShown(
  { rtl, width: canvasWidth }: LinePainter,
  x: number,
  width: number,
): readonly [from: number, to: number] {
  if (!rtl) return [0, canvasWidth]
  const mirrored = 2 * x + width
  return [mirrored - canvasWidth, mirrored]
}
