import { toCanvasFont } from '#office/text/cells/cell-fonts.ts'
import type { TextLine } from '#office/text/cells/text-block.ts'
import type { CellForeDesc } from '../../cell/cell-fore-desc.ts'
import { pivotIndentWidth } from '../../cell/pivot-indent.ts'
import { CanvasDrawer } from '../../paint/canvas-drawer.ts'
import { finalCellFont } from '../../paint/final-cell-font.ts'
import type { SheetBound } from '../../paint/render-types.ts'

interface PageScale {
  /** px of the page for each sheet pixel */
  readonly fitRatio: number
  /** px of the canvas for each px of the page */
  readonly pixelRatio: number
  readonly rtl: boolean
}

/** The element of the cell whose text is being written. */
interface CellBox {
  readonly element: HTMLElement
  /** Its upper left corner in sheet px, as `_drawTextLine` is told the places of lines. */
  readonly x: number
  readonly y: number
}

/** Paints cells on a canvas, but writes their texts as elements over it: these stay sharp on paper. */
export class DomPrintDrawer extends CanvasDrawer {
  readonly #page: HTMLElement
  readonly #fitRatio: number
  readonly #pageWidth: number
  #currentCell: CellBox | null = null

  constructor(
    page: HTMLElement,
    canvas: HTMLCanvasElement,
    { fitRatio, pixelRatio, rtl }: PageScale,
  ) {
    super(canvas, { scale: fitRatio * pixelRatio, rtl })
    this.#page = page
    this.#fitRatio = fitRatio
    this.#pageWidth = canvas.width / pixelRatio
  }

  override drawCellText(fore: CellForeDesc, clip: SheetBound, textBound: SheetBound): void {
    if (!fore.text) return
    if (fore.rotation || fore.shrinks) {
      super.drawCellText(fore, clip, textBound)
      return
    }
    const { x, y, width, height } = clip
    const element = this.#page.ownerDocument.createElement('div')
    const start = this.rtl ? this.#pageWidth - (x + width) * this.#fitRatio : x * this.#fitRatio
    Object.assign(element.style, {
      position: 'absolute',
      top: '0',
      left: '0',
      width: `${width}px`,
      height: `${height}px`,
      overflow: 'hidden',
      transformOrigin: '0 0',
      transform: `translate(${start}px, ${y * this.#fitRatio}px) scale(${this.#fitRatio})`,
    })
    this.#page.append(element)
    // A right-to-left sheet is painted mirrored, and each of its texts mirrored again about the text's own middle, to be
    // legible. That puts the cell's right edge where lines of the text expect the left one.
    const indent = pivotIndentWidth(fore)
    const textWidth = textBound.width - fore.rightPadding - indent
    const left = this.rtl ? 2 * (textBound.x + indent) + textWidth - x - width : x
    this.#currentCell = { element, x: left, y }
    super.drawCellText(fore, clip, textBound)
    this.#currentCell = null
  }

  override _drawTextLine(x: number, top: number, line: TextLine, fore: CellForeDesc): void {
    const cell = this.#currentCell
    if (!cell) {
      // Texts that are turned or made smaller are painted.
      super._drawTextLine(x, top, line, fore)
      return
    }
    const { ownerDocument } = this.#page
    const element = ownerDocument.createElement('div')
    element.dir = fore.text!.getDirection()
    for (const fragment of line) {
      const font = finalCellFont(fore, fragment)
      const span = ownerDocument.createElement('span')
      span.textContent = fragment.getText()
      span.style.font = toCanvasFont(font)
      span.style.color = font.color
      if (font.rise) span.style.verticalAlign = `${font.rise}pt`
      const lines = [font.strike && 'line-through', font.underline && 'underline'].filter(Boolean)
      if (lines.length > 0) span.style.textDecoration = `${lines.join(' ')} ${font.color}`
      // The line is as high as its texts, not as the page's own font.
      if (!element.style.font) element.style.font = span.style.font
      element.append(span)
    }
    Object.assign(element.style, {
      position: 'absolute',
      top: `${top - cell.y}px`,
      left: `${x - cell.x}px`,
      whiteSpace: 'pre',
      ...(fore.squeeze < 1 && { transformOrigin: '0 0', transform: `scaleX(${fore.squeeze})` }),
    })
    cell.element.append(element)
  }
}
