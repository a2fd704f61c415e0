import { elements, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { withoutText } from './without-text.ts'

/** Tabs and line ends */
const betweenWords: ReadonlySet<string> = new Set(['w:tab', 'w:ptab', 'w:br', 'w:cr'])

/** The words of a paragraph, before it is read. Those in drawings aren't in its lines. */
export function textIn(element: XmlElement): string {
  if (element.name === 'w:t' || element.name === 'm:t') return ownText(element)
  if (betweenWords.has(element.name)) return ' '
  return withoutText.has(element.name) || element.name === 'w:txbxContent'
    ? ''
    : elements(element).map(textIn).join('')
}
