import {
  childElement,
  elements,
  isElement,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import { hasOn } from '../property-values.ts'
import type { GridCell } from './table-grid.ts'

/** Whether a cell is empty, and the sign of its end takes no line either. */
export function isFlatCell({ element, properties }: GridCell): boolean {
  const blocks = elements(element).filter(({ name }) => name !== 'w:tcPr')
  return (
    hasOn(properties, 'w:hideMark') &&
    blocks.length === 1 &&
    blocks[0]!.name === 'w:p' &&
    elements(blocks[0]!).every(isEmptyRun)
  )
}

const isEmptyRun = (run: XmlElement): boolean =>
  (run.name === 'w:pPr' && !childElement(run, 'w:numPr')) ||
  (run.name === 'w:r' &&
    run.children.every(child => isElement(child) && (child.name === 'w:rPr' || isEmptyText(child))))

const isEmptyText = (element: XmlElement): boolean =>
  element.name === 'w:t' && ownText(element) === ''
