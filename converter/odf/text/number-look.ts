import { makeElement } from '../../xml/make-element.ts'
import { childElement, isElement, type XmlElement } from '../../xml/xml-element.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { LayoutHabits } from './layout-habits.ts'

/** These take no place in a text. */
const marks = /^text:(?:soft-page-break|(?:bookmark|change)(?:-start|-end)?)$/

/**
 * What an author did to the letters of a whole item also changes its number. In texts that came from other word processors,
 * what was done to its end does so first. Named styles of letters don't.
 */
export function numberStyle(
  paragraph: XmlElement,
  styles: OdfStyles,
  { numbersFollowEnds }: Pick<LayoutHabits, 'numbersFollowEnds'>,
): string | undefined {
  const isOwn = (style: string | undefined) =>
    style !== undefined && styles.isAutomatic('text', style)
  // A hidden end hides no number.
  const isSeen = (style: string | undefined) =>
    styles.changesOf('text', style).get('text:display') !== 'none'
  const { 'loext:marker-style-name': named } = paragraph.attributes
  const ofEnd = [named, lastEmptySpan(paragraph)?.attributes['text:style-name']]
  const end = numbersFollowEnds && ofEnd.find(style => isOwn(style) && isSeen(style))
  return end || [styleOfWholeText(paragraph)].find(isOwn)
}

/** Older programs have no other way to say how the end of a paragraph looks. */
function lastEmptySpan(element: XmlElement): XmlElement | undefined {
  const last = element.children.findLast(child => !isElement(child) || !marks.test(child.name))
  if (!last || !isElement(last) || last.name !== 'text:span') return undefined
  return isEmptySpan(last) ? last : lastEmptySpan(last)
}

const isEmptySpan = ({ name, children }: XmlElement): boolean =>
  name === 'text:span' && children.length === 0

/** That of the one span around it */
function styleOfWholeText(paragraph: XmlElement): string | undefined {
  let span: XmlElement | undefined
  for (const child of paragraph.children) {
    if (!isElement(child)) {
      if (span || child.trim() !== '') return undefined
    } else if (!marks.test(child.name) && !isEmptySpan(child)) {
      if (span || child.name !== 'text:span') return undefined
      span = child
    }
  }
  // Others within part it.
  if (childElement(span, 'text:span') || childElement(span, 'text:a')) return undefined
  return span?.attributes['text:style-name']
}

/** `look` is the `w:rPr` of the text. Numbers have no line below them. */
export function withNumberLook(properties: XmlElement, look: XmlElement): XmlElement {
  const own = look.children.filter(child => !isElement(child) || child.name !== 'w:u')
  const others = properties.children.filter(child => !isElement(child) || child.name !== 'w:rPr')
  return { ...properties, children: [...others, makeElement('w:rPr', {}, own)] }
}
