import { makeElement } from '../../xml/make-element.ts'
import { childElement, isElement, type XmlElement } from '../../xml/xml-element.ts'
import type { OdfStyles } from '../odf-styles.ts'

/** These take no place in a text. */
const marks = /^text:(?:soft-page-break|(?:bookmark|change)(?:-start|-end)?)$/

/**
 * What an author did to the letters of a whole item also changes its number: the style of the one span around all of its text.
 * Named styles of letters don't.
 */
export function styleOfWholeText(paragraph: XmlElement, styles: OdfStyles): string | undefined {
  let span: XmlElement | undefined
  for (const child of paragraph.children) {
    if (!isElement(child)) {
      if (span || child.trim() !== '') return undefined
    } else if (!marks.test(child.name)) {
      if (span || child.name !== 'text:span') return undefined
      span = child
    }
  }
  if (!span || span.children.length === 0) return undefined
  // Others within part it.
  if (childElement(span, 'text:span') || childElement(span, 'text:a')) return undefined
  const style = span.attributes['text:style-name']
  return style && styles.isAutomatic('text', style) ? style : undefined
}

/** `look` is the `w:rPr` of the text. Numbers have no line below them. */
export function withNumberLook(properties: XmlElement, look: XmlElement): XmlElement {
  const own = look.children.filter(child => !isElement(child) || child.name !== 'w:u')
  const others = properties.children.filter(child => !isElement(child) || child.name !== 'w:rPr')
  return { ...properties, children: [...others, makeElement('w:rPr', {}, own)] }
}
