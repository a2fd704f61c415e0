import { childElement, descendant, elements, type XmlElement } from '../../xml/xml-element.ts'
import type { BoundTexts } from '../fields/bound-texts.ts'
import { hasOn } from '../property-values.ts'
import { blockWrappers } from '../sections/sections.ts'

export interface GridSource {
  readonly boundTexts: BoundTexts
}

/** Rows and cells may stand in content controls. */
export function listCells(table: XmlElement, source: GridSource): XmlElement[][] {
  return listRows(table, source).map(row => cellsIn(row, source))
}

/** Deleted ones are gone, as deleted rows are. */
export const cellsIn = (row: XmlElement, source: GridSource): XmlElement[] =>
  elementsNamed(row, 'w:tc', source).filter(
    cell => !childElement(childElement(cell, 'w:tcPr'), 'w:cellDel'),
  )

/** Without those that somebody has deleted or hidden. */
export function listRows(table: XmlElement, source: GridSource): XmlElement[] {
  return elementsNamed(table, 'w:tr', source).filter(row => {
    const properties = childElement(row, 'w:trPr')
    return !childElement(properties, 'w:del') && !(hasOn(properties, 'w:hidden') && isHidden(row))
  })
}

/** The row itself only says so of its end: all text in it has to be hidden, too. */
function isHidden(element: XmlElement): boolean {
  if (element.name === 'w:r') return hasOn(childElement(element, 'w:rPr'), 'w:vanish')
  const end = element.name === 'w:p' && descendant(element, 'w:pPr', 'w:rPr')
  return (end === false || hasOn(end, 'w:vanish')) && elements(element).every(isHidden)
}

function elementsNamed(parent: XmlElement, name: string, source: GridSource): XmlElement[] {
  return elements(parent).flatMap(child => {
    if (child.name === name) return [child]
    if (!blockWrappers.has(child.name)) return []
    return elementsNamed(source.boundTexts.fill(child), name, source)
  })
}
