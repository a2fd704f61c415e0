import { makeElement } from '../../xml/make-element.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import { type ColumnText, makeColumns } from './text-columns.ts'

/** What a section of the text has of its own on the pages that it shares with others. */
export interface SectionColumns {
  readonly columns: ColumnText
  /** twips between the margins of the pages and the columns */
  readonly left: number
  readonly right: number
}

/** A part of the pages that `section` describes. `goesOn`: it begins below another part, on the same page. */
export function partOfSection(
  section: XmlElement,
  columns: SectionColumns | undefined,
  goesOn: boolean,
): XmlElement {
  const { runsLeft } = columns?.columns ?? {}
  const parts = elements(section).flatMap(child => {
    if (runsLeft !== undefined && child.name === 'w:bidi') return []
    if (columns && child.name === 'w:pgMar') return [widened(child, columns)]
    if (columns && child.name === 'w:cols') {
      const { element, isBalanced } = columns.columns
      const made = makeColumns(element, widthOf(section, columns), isBalanced)
      return runsLeft ? [made, makeElement('w:bidi')] : [made]
    }
    if (!goesOn) return [child]
    // On a page that has begun, there is no title, and page numbers go on.
    if (child.name === 'w:titlePg') return []
    if (child.name === 'w:type') return [makeElement('w:type', { 'w:val': 'continuous' })]
    const { 'w:start': _start, ...others } = child.attributes
    return [child.name === 'w:pgNumType' ? makeElement(child.name, others) : child]
  })
  return makeElement(section.name, section.attributes, parts)
}

const widened = ({ name, attributes }: XmlElement, { left, right }: SectionColumns): XmlElement =>
  makeElement(name, {
    ...attributes,
    'w:left': Number(attributes['w:left']) + left,
    'w:right': Number(attributes['w:right']) + right,
  })

/** Twips */
function widthOf(section: XmlElement, { left, right }: SectionColumns): number {
  const margins = childElement(section, 'w:pgMar')?.attributes
  const page = Number(childElement(section, 'w:pgSz')?.attributes['w:w'])
  return page - Number(margins?.['w:left']) - Number(margins?.['w:right']) - left - right
}
