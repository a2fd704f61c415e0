import { elements, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { withoutText } from './without-text.ts'

/** The words of a paragraph, before it is read. Those in drawings aren't in its lines. */
export function textIn(element: XmlElement): string {
  if (element.name === 'w:t' || element.name === 'm:t') return ownText(element)
  if (element.name === 'w:tab' || element.name === 'w:br') return ' '
  return withoutText.has(element.name) || element.name === 'w:txbxContent'
    ? ''
    : elements(element).map(textIn).join('')
}
