import { isOutOfLine } from '../../drawing/vml/style.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { extentOf } from '../lines/paragraph-extent.ts'
import type { CellTextStyle } from '../styles/paragraph-formats.ts'

/** A drawing that doesn't stand in a line */
const isFloating = (element: XmlElement) =>
  element.name === 'wp:anchor' || (element.name.startsWith('v:') && isOutOfLine(element))

/** px of its text, each line of a table as high as its highest cell. `style` is that of the cell which it stands in. */
export function heightOfText(
  parent: XmlElement,
  width: number,
  source: DocxSource,
  style?: CellTextStyle,
): number {
  return elements(parent).reduce((height, block) => {
    if (block.name === 'w:p') {
      const extent = extentOf(withoutFloating(block), source, undefined, style)
      return height + extent.heightIn(width)
    }
    if (block.name === 'w:tr') {
      const cells = elements(block).filter(({ name }) => name === 'w:tc')
      const heights = cells.map(cell => heightOfText(cell, width / cells.length, source, style))
      return height + Math.max(0, ...heights)
    }
    return /^w:(?:tbl|sdt|sdtContent)$/.test(block.name)
      ? height + heightOfText(block, width, source, style)
      : height
  }, 0)
}

function withoutFloating(element: XmlElement): XmlElement {
  const children = element.children.flatMap(child => {
    if (typeof child === 'string') return child
    // `mc:Fallback` repeats in an older form what stands beside it.
    if (isFloating(child) || child.name === 'mc:Fallback') return []
    return withoutFloating(child)
  })
  return { ...element, children }
}
