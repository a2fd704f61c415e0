import { makeElement } from '../../xml/make-element.ts'
import { childElement, elements, isElement, type XmlElement } from '../../xml/xml-element.ts'
import { isDrawing } from '../drawing/shape-writer.ts'
import { twipsFromPt } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { leastLine, thinLine } from './empty-room.ts'
import { singleLineHeight } from './line-room.ts'

/**
 * The properties of a paragraph (`w:pPr`) that holds nothing but a picture with text above and below it. Below the picture
 * is the paragraph's empty line, which needs no room at the end of a page. In modern files every line needs room there, and
 * only space doesn't: so the line becomes a thin one with space below it.
 */
export function withSpaceForLine(
  properties: XmlElement,
  paragraph: XmlElement,
  look: Properties,
  styles: OdfStyles,
): XmlElement {
  const spacing = childElement(properties, 'w:spacing')
  if (!spacing || !holdsOnlyPicture(paragraph, styles)) return properties
  const line = twipsFromPt(singleLineHeight(look, styles))
  const after = Number(spacing.attributes['w:after'] ?? 0) + line - thinLine
  const thin = { 'w:after': after, ...leastLine }
  return {
    ...properties,
    children: properties.children.map(child =>
      child === spacing ? makeElement('w:spacing', { ...spacing.attributes, ...thin }) : child,
    ),
  }
}

function holdsOnlyPicture({ children }: XmlElement, styles: OdfStyles): boolean {
  const [drawing, ...others] = children
  if (!drawing || others.length > 0 || !isElement(drawing) || !isDrawing(drawing)) return false
  const { attributes } = drawing
  const isBesideText = /^(?:paragraph|char)$/.test(attributes['text:anchor-type'] ?? '')
  const look = styles.propertiesOf('graphic', attributes['draw:style-name'])
  const hasPicture = elements(drawing).some(({ name }) => name === 'draw:image')
  return isBesideText && hasPicture && look.get('style:wrap') === 'none'
}
