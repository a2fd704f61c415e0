/*
 * Finds how much of a line the widest picture below an element takes, by walking down the XML
 * until it meets a picture, which is measured and not searched further.
 */
import { pxFromEmu } from '../../drawing/units.ts'
import { readVmlBox } from '../../drawing/vml/read-vml-figures.ts'
import { isOutOfLine } from '../../drawing/vml/style.ts'
import { childElement, descendant, elements, type XmlElement } from '../../xml/xml-element.ts'
import { chosenContent } from '../text/chosen-content.ts'
import { withoutText } from '../text/without-text.ts'

/** px of the widest picture in its lines */
export function widestPicture(parent: XmlElement): number {
  let widest = 0
  for (const child of elements(parent)) {
    if (withoutText.has(child.name)) continue
    const width = pictures.has(child.name)
      ? pictureWidth(child)
      : widestPicture(child.name === 'mc:AlternateContent' ? chosenContent(child) : child)
    widest = Math.max(widest, width)
  }
  return widest
}

const pictures: ReadonlySet<string> = new Set(['w:drawing', 'w:pict', 'w:object'])

/** px that it takes of its line */
export function pictureWidth(element: XmlElement): number {
  const extent = descendant(element, 'wp:inline', 'wp:extent')
  // A missing or unreadable `cx` becomes NaN, which Math.max would pass on as the result, so it
  // counts as 0.
  if (extent) return pxFromEmu(Number(extent.attributes.cx)) || 0
  const shape = childElement(element, 'v:shape')
  // A shape that is out of line leaves the line's room alone.
  return shape && !isOutOfLine(shape) ? readVmlBox(shape).width : 0
}
