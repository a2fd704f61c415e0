import { makeElement } from '../../xml/make-element.ts'
import { childElement, isElement, type XmlElement } from '../../xml/xml-element.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { LayoutHabits } from './layout-habits.ts'

/** These take no place in a text. */
const marks = /^text:(?:soft-page-break|(?:bookmark|change)(?:-start|-end)?)$/

/**
 * The style of letters that the number of an item takes over from its text: that of a span around the whole text. In texts
 * that came from other word processors, the style of the text's end comes first. Neither counts if an author named it.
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
  const end = numbersFollowEnds ? ofEnd.find(style => isOwn(style) && isSeen(style)) : undefined
  if (end) return end
  const ofText = styleOfWholeText(paragraph)
  return isOwn(ofText) ? ofText : undefined
}

/** An empty span at the end of a paragraph, by which older programs say how its end looks. */
function lastEmptySpan(element: XmlElement): XmlElement | undefined {
  const last = element.children.findLast(child => !isElement(child) || !marks.test(child.name))
  if (!last || !isElement(last) || last.name !== 'text:span') return undefined
  return isEmptySpan(last) ? last : lastEmptySpan(last)
}

const isEmptySpan = ({ name, children }: XmlElement): boolean =>
  name === 'text:span' && children.length === 0

/** The style of the span that holds all text of the paragraph, if there is one */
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
  // Spans within it give parts of the text another look.
  if (childElement(span, 'text:span') || childElement(span, 'text:a')) return undefined
  return span?.attributes['text:style-name']
}

/** `look` is the `w:rPr` of the text. Numbers have no line below them. */
export function withNumberLook(properties: XmlElement, look: XmlElement): XmlElement {
  const own = look.children.filter(child => !isElement(child) || child.name !== 'w:u')
  const others = properties.children.filter(child => !isElement(child) || child.name !== 'w:rPr')
  return { ...properties, children: [...others, makeElement('w:rPr', {}, own)] }
}
