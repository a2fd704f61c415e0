import { pxFromPt } from '#common/css-units.ts'
import { toCanvasFont } from '#office/text/cells/cell-fonts.ts'
import type { TextBlock, TextLine } from '#office/text/cells/text-block.ts'
import type { CellBackDesc } from '../cell/cell-back-desc.ts'
import type { CellForeDesc } from '../cell/cell-fore-desc.ts'
import { pivotIndentWidth } from '../cell/pivot-indent.ts'
import type { DiagonalList } from '../model/style/part-records.ts'
import { drawDropdown, drawPivotFold } from './cell-buttons.ts'
import { drawFilledText, drawRepeatedText, type TextRoom } from './draw-filled-text.ts'
import { cutFilledText } from './filled-text.ts'
import { finalCellFont } from './final-cell-font.ts'
import { placeAcross, placeDown } from './place-text.ts'
import type { SheetBound } from './render-types.ts'
import { type DrawingSurface, type PainterOptions, SharpCanvas } from './sharp-canvas.ts'
import { drawTurnedText } from './turned-text.ts'
import { getVisualFragments } from './visual-fragments.ts'

/** px of the mark in a cell's corner */
const markSize = 6
/** px of the texts in headers */
const headerSize = 12
/** The thickness of lines through and under texts, in terms of their letters' size. */
const decorationWidth = 1 / 15
/** How far lines through texts are above the baseline, and those under texts below it, as a part of the text line. */
const [strikeRise, underlineDrop] = [0.2, 0.1]
/** Texts whose letters are lower than this many device pixels can't be seen. */
const smallestText = 2

/** Paints cells and headers. Printing replaces how texts are drawn. */
export class CanvasDrawer extends SharpCanvas {
  constructor(canvas: DrawingSurface, options?: PainterOptions) {
    super(canvas, options)
    this.#alignTexts()
  }

  drawCellBackground(back: CellBackDesc, bound: SheetBound): void {
    this.fillBound(bound, back.fill)
  }

  /** Of a cell that `clip` cuts off above or on the left, the lines there aren't drawn. */
  drawCellBorder(back: CellBackDesc, bound: SheetBound, clip?: SheetBound | null): void {
    const { borderTopColor, borderLeftColor, borderRightColor, borderBottomColor } = back
    if (!borderTopColor && !borderLeftColor && !borderRightColor && !borderBottomColor) return
    const { x, y, width, height } = bound
    const left = clip ? Math.max(x, clip.x) : x
    const top = clip ? Math.max(y, clip.y) : y
    const right = x + width
    const bottom = y + height
    if (borderTopColor && top === y) {
      // Both lines lie outside the cell, and so does the corner where they meet.
      const corner = borderLeftColor && left === x ? this.snapWidth(1) : 0
      this.drawAxisLine(left - corner, y, right, y, borderTopColor)
    }
    if (borderLeftColor && left === x) this.drawAxisLine(x, top, x, bottom, borderLeftColor)
    // In the colour of the fill it only says that a text runs across, and `coverGridLine` has painted it.
    if (borderRightColor && borderRightColor !== back.fill) {
      this.drawAxisLine(right, top, right, bottom, borderRightColor)
    }
    if (borderBottomColor) this.drawAxisLine(left, bottom, right, bottom, borderBottomColor)
  }

  /** Paints over the grid line at the cell's right side, up to the line below, where a text runs across it. */
  coverGridLine(
    { borderRightColor, fill }: CellBackDesc,
    { x, y, width, height }: SheetBound,
    clip?: SheetBound,
  ): void {
    if (borderRightColor !== fill) return
    const top = clip ? Math.max(y, clip.y) : y
    this.drawAxisLine(x + width, top, x + width, y + height - this.snapWidth(1), fill)
  }

  drawDiagonals(
    [down, up]: DiagonalList,
    { x, y, width, height }: SheetBound,
    clip: SheetBound,
  ): void {
    const { context } = this
    const drawLine = (color: string, startY: number, endY: number) => {
      context.strokeStyle = color
      context.beginPath()
      context.moveTo(x, startY)
      context.lineTo(x + width, endY)
      context.stroke()
    }
    this.withClip(clip, () =>
      this.withRtlRectTransform(x, width, () => {
        context.lineWidth = this.snapWidth(1)
        if (down) drawLine(down, y, y + height)
        if (up) drawLine(up, y + height, y)
      }),
    )
  }

  /** The fill is that of the cell, for buttons to stand on. */
  drawCellForeground(
    fore: CellForeDesc,
    cellBound: SheetBound,
    textBound: SheetBound,
    fill: string,
    clip?: SheetBound | null,
  ): void {
    if (fore.text) this.drawCellText(fore, clip ?? cellBound, textBound)
    if (fore.notify) {
      this.drawCellNotify(cellBound.x + cellBound.width, cellBound.y, fore.notify, clip)
    }
    if (fore.dropdown) drawDropdown(this, cellBound, textBound, fore.dropdown, fill, clip)
    if (fore.fold) drawPivotFold(this, fore, textBound, fill, clip ?? cellBound)
  }

  drawCellText(fore: CellForeDesc, clip: SheetBound, textBound: SheetBound): void {
    const { text } = fore
    if (!text) return
    const padding = fore.rightPadding
    const indent = pivotIndentWidth(fore)
    const x = textBound.x + indent
    const width = textBound.width - padding - indent
    const clipWidth = clip.width - padding
    if (fore.rotation || fore.shrinks) {
      const room = { ...textBound, x, width }
      this.#drawTurnedText(fore, text, room, { ...clip, width: clipWidth })
      return
    }

    // Clipping is slow, and most texts fit in without it.
    const top = placeDown(fore.valign, text.getHeight(), textBound)
    const textWidth = text.getWidth() * fore.squeeze
    const ownLeft = placeAcross(fore.halign, textWidth, x, width)
    const left = this.rtl ? 2 * x + width - ownLeft - textWidth : ownLeft
    const fitsIn =
      left >= clip.x &&
      left + textWidth <= clip.x + clipWidth &&
      top >= clip.y &&
      top + text.getHeight() <= clip.y + clip.height
    this.withClip(fitsIn ? null : { ...clip, width: clipWidth }, () =>
      this.withRtlRectTransform(x, width, () => this.#drawTextLines(fore, text, { x, width, top })),
    )
  }

  #drawTurnedText(fore: CellForeDesc, text: TextBlock, room: SheetBound, clip: SheetBound): void {
    this.withClip(clip, () =>
      this.withRtlRectTransform(room.x, room.width, () =>
        drawTurnedText(this.context, fore, text, room, (left, top, line) =>
          this._drawTextLine(left, top, line, fore),
        ),
      ),
    )
  }

  #drawTextLines(fore: CellForeDesc, text: TextBlock, room: TextRoom): void {
    const filled = fore.fill && cutFilledText(text, fore.fill)
    if (filled) {
      drawFilledText(this, fore, filled, room)
      return
    }
    if (fore.repeats) {
      drawRepeatedText(this, fore, text, room)
      return
    }
    const { x, width, top } = room
    let lineTop = top
    for (const line of text) {
      const left = placeAcross(fore.halign, line.width * fore.squeeze, x, width)
      this._drawTextLine(left, lineTop, line, fore)
      lineTop += line.lineHeight
    }
  }

  _drawTextLine(x: number, top: number, line: TextLine, fore: CellForeDesc): void {
    const { context } = this
    const { squeeze } = fore
    const baseline = top + line.baselineOffset
    let left = x
    for (const fragment of getVisualFragments(line)) {
      const font = finalCellFont(fore, fragment)
      const right = left + fragment.getWidth() * squeeze
      if (pxFromPt(font.size) * this.scale >= smallestText) {
        context.fillStyle = font.color
        context.font = toCanvasFont(font)
        context.direction = fragment.getRtl() ? 'rtl' : 'ltr'
        const raised = baseline - pxFromPt(font.rise)
        if (squeeze < 1) context.fillText(fragment.getText(), left, raised, right - left)
        else context.fillText(fragment.getText(), left, raised)
        if (font.strike) this.#strikeOut(raised, left, right, line, font)
        if (font.underline) {
          const y = baseline + Math.max(Math.round(underlineDrop * line.lineHeight), 1)
          this.drawDecoration(y, left, right, font.color, font.size)
        }
      }
      left = right
    }
  }

  /** A line through the text before the gap alone would look like a minus sign of the number behind it. */
  strikeGap(left: number, right: number, top: number, line: TextLine, fore: CellForeDesc): void {
    const [fragment] = line.fragments
    const font = fragment && finalCellFont(fore, fragment)
    if (!font?.strike || right <= left) return
    const baseline = top + line.baselineOffset - pxFromPt(font.rise)
    this.#strikeOut(baseline, left, right, line, font)
  }

  #strikeOut(
    baseline: number,
    left: number,
    right: number,
    { lineHeight }: TextLine,
    { color, size }: ReturnType<typeof finalCellFont>,
  ): void {
    this.drawDecoration(baseline - Math.round(strikeRise * lineHeight), left, right, color, size)
  }

  /** A line through or under a text, whose lower edge is at y. The size is that of the font, in points. */
  drawDecoration(y: number, x1: number, x2: number, color: string, size: number): void {
    const width = Math.max(Math.round(decorationWidth * pxFromPt(size)), 1)
    this.drawHorizontalLine(y - width / 2, x1, x2, color, width)
  }

  drawHeaderText(text: string, bound: SheetBound, clip: SheetBound, color: string): void {
    const { context } = this
    context.font = `${headerSize}px Roboto, sans-serif`
    // Headers that show as a whole have one record for both bounds.
    const isWhole = clip === bound
    const fitsIn =
      isWhole && context.measureText(text).width <= bound.width && headerSize <= bound.height
    const paint = () => {
      context.textAlign = 'center'
      context.textBaseline = 'middle'
      context.fillStyle = color
      context.fillText(text, bound.x + bound.width / 2, bound.y + bound.height / 2)
      this.#alignTexts()
    }
    this.withClip(fitsIn ? null : clip, () =>
      this.withRtlRectTransform(bound.x, bound.width, paint),
    )
  }

  /** As the texts of cells are drawn. */
  #alignTexts(): void {
    this.context.textAlign = 'left'
    this.context.textBaseline = 'alphabetic'
  }

  /** The mark in the upper right corner of a cell, which is at x and y. */
  drawCellNotify(x: number, y: number, color: string, clip?: SheetBound | null): void {
    this.withClip(clip, () => this.fillPolygon(color, [x - markSize, y], [x, y], [x, y + markSize]))
  }
}
