import { pxFromPt } from '#common/css-units.ts'
import { toCanvasFont } from '#office/text/cells/cell-fonts.ts'
import type { TextBlock, TextFragment, TextLine } from '#office/text/cells/text-block.ts'
import type { CellBackDesc } from '../cell/cell-back-desc.ts'
import type { CellForeDesc } from '../cell/cell-fore-desc.ts'
import { pivotIndentWidth } from '../cell/pivot-cell-meta.ts'
import type { DiagonalList } from '../model/style/part-records.ts'
import { drawDropdown, drawPivotFold } from './cell-buttons.ts'
import { cutFilledText, type FilledText } from './filled-text.ts'
import { finalCellFont } from './final-cell-font.ts'
import { placeAcross, placeDown } from './place-text.ts'
import type { SheetBound } from './render-types.ts'
import { drawTurnedText } from './turned-text.ts'

const markSize = 6
/** px of the texts in headers */
const headerSize = 12
/** Texts whose letters are lower than this many device pixels can't be seen. */
const smallestText = 2

export interface PainterOptions {
  /** device pixels for each sheet pixel */
  readonly scale?: number
  /** The sheet runs from right to left. */
  readonly rtl?: boolean
}

/** A canvas, or what draws like one */
export interface DrawingSurface {
  readonly width: number
  readonly height: number
  getContext(kind: '2d'): CanvasRenderingContext2D | null
}

/**
 * A canvas on which cells and headers are painted in sheet pixels, mirrored where the sheet runs from right to
 * left. Fills, lines and clips keep to whole device pixels, so that they are sharp and neighbours leave no gap,
 * whatever the screen and the zoom are. Printing replaces how texts are drawn.
 *
 * Whoever draws sets colours and fonts and leaves them so; clips, transforms and opacity are taken back.
 */
export class CanvasDrawer {
  readonly canvas: DrawingSurface
  readonly context: CanvasRenderingContext2D
  readonly scale: number
  readonly rtl: boolean

  /** Comes on top of the transform that the context has. */
  constructor(canvas: DrawingSurface, { scale = 1, rtl = false }: PainterOptions = {}) {
    this.canvas = canvas
    this.context = canvas.getContext('2d')!
    this.scale = scale
    this.rtl = rtl
    if (rtl) this.context.transform(-scale, 0, 0, scale, canvas.width, 0)
    else if (scale !== 1) this.context.scale(scale, scale)
    this.#alignTexts()
  }

  /** In sheet pixels. */
  get width(): number {
    return this.canvas.width / this.scale
  }

  get height(): number {
    return this.canvas.height / this.scale
  }

  drawCanvasBackground(color: string): void {
    this.context.fillStyle = color
    this.context.fillRect(0, 0, this.width, this.height)
  }

  clear(): void {
    this.context.clearRect(0, 0, this.width, this.height)
  }

  /** The nearest edge of device pixels. */
  snap(position: number): number {
    return Math.round(position * this.scale) / this.scale
  }

  /** At least one device pixel. */
  snapWidth(width: number): number {
    return Math.max(Math.round(width * this.scale), 1) / this.scale
  }

  fillBound(bound: SheetBound, color: string): void {
    const x = this.snap(bound.x)
    const y = this.snap(bound.y)
    const { context } = this
    context.fillStyle = color
    context.fillRect(
      x,
      y,
      this.snap(bound.x + bound.width) - x,
      this.snap(bound.y + bound.height) - y,
    )
  }

  /** A box that stands out. */
  fillWithShadow(bound: SheetBound, color: string): void {
    const { context, scale } = this
    context.save()
    // Shadows don't follow the transform.
    context.shadowOffsetY = 4 * scale
    context.shadowBlur = 16 * scale
    context.shadowColor = 'rgba(0, 0, 0, 0.25)'
    this.fillBound(bound, color)
    context.restore()
  }

  /**
   * A line of one pixel along the edge of cells, in the last pixel before the edge: the lower line of a
   * cell is the upper line of the next one.
   */
  drawAxisLine(x1: number, y1: number, x2: number, y2: number, color: string): void {
    const width = this.snapWidth(1)
    const left = this.snap(x1)
    const top = this.snap(y1)
    this.context.fillStyle = color
    if (x1 === x2) this.context.fillRect(left - width, top, width, this.snap(y2) - top)
    else this.context.fillRect(left, top - width, this.snap(x2) - left, width)
  }

  /** The position is the middle of the line. */
  drawHorizontalLine(y: number, x1: number, x2: number, color: string, width = 1): void {
    const left = this.snap(x1)
    this.context.fillStyle = color
    this.context.fillRect(
      left,
      this.snap(y - width / 2),
      this.snap(x2) - left,
      this.snapWidth(width),
    )
  }

  drawVerticalLine(x: number, y1: number, y2: number, color: string, width = 1): void {
    const top = this.snap(y1)
    this.context.fillStyle = color
    this.context.fillRect(this.snap(x - width / 2), top, this.snapWidth(width), this.snap(y2) - top)
  }

  /** Paints inside the bound alone, or everywhere without one. */
  withClip(bound: SheetBound | null | undefined, paint: () => void): void {
    if (!bound) {
      paint()
      return
    }
    this.context.save()
    this.clipBound(bound)
    paint()
    this.context.restore()
  }

  withOpacity(opacity: number, paint: () => void): void {
    const { globalAlpha } = this.context
    this.context.globalAlpha = opacity
    paint()
    this.context.globalAlpha = globalAlpha
  }

  clipBound(bound: SheetBound): void {
    const x = this.snap(bound.x)
    const y = this.snap(bound.y)
    const { context } = this
    context.beginPath()
    context.rect(x, y, this.snap(bound.x + bound.width) - x, this.snap(bound.y + bound.height) - y)
    context.clip()
  }

  /** In a mirrored sheet, mirrors back what is painted between x and x + width, so that it can be read. */
  withRtlRectTransform(x: number, width: number, paint: () => void): void {
    this.#mirrorIfRtl(x, width)
    paint()
    // Mirrored twice, all is as before: faster than to save and restore the context.
    this.#mirrorIfRtl(x, width)
  }

  #mirrorIfRtl(x: number, width: number): void {
    if (this.rtl) this.context.transform(-1, 0, 0, 1, 2 * x + width, 0)
  }

  fillPolygon(color: string, ...points: readonly (readonly [x: number, y: number])[]): void {
    const { context } = this
    context.fillStyle = color
    context.beginPath()
    for (const [x, y] of points) context.lineTo(x, y)
    context.fill()
  }

  fillRoundRect({ x, y, width, height }: SheetBound, radius: number, color: string): void {
    const { context } = this
    const right = x + width
    const bottom = y + height
    context.fillStyle = color
    // Web views older than Chrome 99 have no `roundRect`.
    context.beginPath()
    context.moveTo(x + radius, y)
    context.lineTo(right - radius, y)
    context.quadraticCurveTo(right, y, right, y + radius)
    context.lineTo(right, bottom - radius)
    context.quadraticCurveTo(right, bottom, right - radius, bottom)
    context.lineTo(x + radius, bottom)
    context.quadraticCurveTo(x, bottom, x, bottom - radius)
    context.lineTo(x, y + radius)
    context.quadraticCurveTo(x, y, x + radius, y)
    context.fill()
  }

  drawCellBackground(back: CellBackDesc, bound: SheetBound): void {
    this.fillBound(bound, back.fill)
  }

  /** The lines belong to the clip where they are at its upper and left edge, too. */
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
    if (borderRightColor) {
      // Where a text runs over the line between two cells it is painted over, up to the line below.
      const end = borderRightColor === back.fill ? bottom - this.snapWidth(1) : bottom
      this.drawAxisLine(right, top, right, end, borderRightColor)
    }
    if (borderBottomColor) this.drawAxisLine(left, bottom, right, bottom, borderBottomColor)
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
    const padding = fore.dropdownPadding
    const indent = pivotIndentWidth(fore)
    const x = textBound.x + indent
    const width = textBound.width - padding - indent
    if (fore.rotation || fore.shrinks) {
      const room = { ...textBound, x, width }
      const inner = { ...clip, width: clip.width - padding }
      this.withClip(inner, () =>
        this.withRtlRectTransform(x, width, () => drawTurnedText(this, fore, text, room)),
      )
      return
    }
    const top = placeDown(fore.valign, text.getHeight(), textBound)

    const paint = () =>
      this.withRtlRectTransform(x, width, () => this.#drawTextLines(fore, text, x, width, top))

    // Clips are dear, and most texts don't need one.
    const textWidth = text.getWidth() * fore.squeeze
    const ownLeft = placeAcross(fore.halign, textWidth, x, width)
    const left = this.rtl ? 2 * x + width - ownLeft - textWidth : ownLeft
    const fitsIn =
      left >= clip.x &&
      left + textWidth <= clip.x + clip.width - padding &&
      top >= clip.y &&
      top + text.getHeight() <= clip.y + clip.height
    this.withClip(fitsIn ? null : { ...clip, width: clip.width - padding }, paint)
  }

  #drawTextLines(fore: CellForeDesc, text: TextBlock, x: number, width: number, top: number): void {
    const filled = fore.fill && cutFilledText(text, fore.fill)
    if (filled) {
      this.#drawFilledText(fore, filled, x, width, top)
      return
    }
    if (fore.repeats) {
      this.#drawRepeatedText(fore, text, x, width, top)
      return
    }
    let lineTop = top
    for (const line of text) {
      const left = placeAcross(fore.halign, line.width * fore.squeeze, x, width)
      this._drawTextLine(left, lineTop, line, fore)
      lineTop += line.lineHeight
    }
  }

  /** From the left, as often as all of it fits in. */
  #drawRepeatedText(
    fore: CellForeDesc,
    text: TextBlock,
    x: number,
    width: number,
    top: number,
  ): void {
    const step = Math.max(1, text.getWidth())
    const start = placeAcross('left', 0, x, width)
    const last = placeAcross('right', step, x, width)
    let left = start
    do {
      for (const line of text) this._drawTextLine(left, top, line, fore)
      left += step
    } while (left <= last)
  }

  #drawFilledText(
    fore: CellForeDesc,
    { head, tail, filler }: FilledText,
    x: number,
    width: number,
    top: number,
  ): void {
    const { squeeze } = fore
    const end = placeAcross('right', tail.width * squeeze, x, width)
    // In a narrow cell it takes the free room before it rather than to lie on the number.
    const start = Math.min(placeAcross('left', 0, x, width), end - head.width * squeeze)
    this._drawTextLine(start, top, head, fore)
    this._drawTextLine(end, top, tail, fore)
    if (!filler?.width) return
    const step = filler.width
    for (let at = end - step; at >= start + head.width; at -= step) {
      this._drawTextLine(at, top, filler, fore)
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
        if (font.strike) {
          const y = raised - Math.round(0.2 * line.lineHeight)
          this.drawDecoration(y, left, right, font.color, font.size)
        }
        if (font.underline) {
          const y = baseline + Math.max(Math.round(0.1 * line.lineHeight), 1)
          this.drawDecoration(y, left, right, font.color, font.size)
        }
      }
      left = right
    }
  }

  /** A line through or under a text, whose lower edge is at y. The size is that of the font, in points. */
  drawDecoration(y: number, x1: number, x2: number, color: string, size: number): void {
    const width = Math.max(Math.round((4 * size) / 45), 1)
    this.drawHorizontalLine(y - width / 2, x1, x2, color, width)
  }

  drawHeaderText(text: string, bound: SheetBound, clip: SheetBound, color: string): void {
    const { context } = this
    context.font = `${headerSize}px Roboto, sans-serif`
    const fitsIn =
      context.measureText(text).width <= bound.width && headerSize <= bound.height && clip === bound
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

/**
 * The fragments as they stand from left to right: from the highest level down, each run of fragments on
 * that level or above is turned.
 */
export function getVisualFragments(line: TextLine): readonly TextFragment[] {
  if (line.fragments.length < 2) return line.fragments
  const fragments = [...line]
  let highest = 0
  for (const fragment of fragments) highest = Math.max(highest, fragment.getLevel())
  for (let level = highest; level > 0; level--) {
    for (let from = 0; from < fragments.length; from++) {
      let to = from
      while (to < fragments.length && fragments[to]!.getLevel() >= level) to++
      if (to - from > 1) fragments.splice(from, to - from, ...fragments.slice(from, to).reverse())
      from = to
    }
  }
  return fragments
}
