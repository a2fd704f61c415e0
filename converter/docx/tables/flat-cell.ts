import {
  childElement,
  elements,
  isElement,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import { hasOn } from '../property-values.ts'
import type { GridCell } from './table-grid.ts'

/** Whether a cell is empty and has no line for that either: the file says that the sign of its end takes no room. */
export function isFlatCell({ element, properties }: GridCell): boolean {
  const blocks = elements(element).filter(({ name }) => name !== 'w:tcPr')
  return (
    hasOn(properties, 'w:hideMark') &&
    blocks.length === 1 &&
    blocks[0]!.name === 'w:p' &&
    elements(blocks[0]!).every(showsNothing)
  )
}

/** For a part of a paragraph: properties that give it no number, or a run without text */
const showsNothing = (part: XmlElement): boolean =>
  (part.name === 'w:pPr' && !childElement(part, 'w:numPr')) ||
  (part.name === 'w:r' &&
    part.children.every(
      child => isElement(child) && (child.name === 'w:rPr' || isEmptyText(child)),
    ))

const isEmptyText = (element: XmlElement): boolean =>
  element.name === 'w:t' && ownText(element) === ''
