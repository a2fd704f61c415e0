import { elements, isElement, type XmlElement } from '../xml/xml-element.ts'

/**
 * Equal rows, columns and cells are written once with a count, which for empty ones may reach to the end of a sheet. No
 * text, chart or frame needs more of them than this.
 */
const mostRepeated = 200

/** The element of a cell that joined cells hide */
export const coveredCell = 'table:covered-table-cell'

/** Rows and columns may stand in groups and headers. */
export function listTableParts(parent: XmlElement, name: string): XmlElement[] {
  return elements(parent).flatMap(child => {
    if (child.name === name) return repeated(child)
    const isGroup = child.name.startsWith(`${name}s`) || /header|group/.test(child.name)
    return isGroup ? listTableParts(child, name) : []
  })
}

/** A row, column or cell as often as its count says. */
export function repeated(element: XmlElement): XmlElement[] {
  const { attributes } = element
  const count =
    attributes['table:number-columns-repeated'] ?? attributes['table:number-rows-repeated'] ?? 1
  return Array.from({ length: Math.min(Number(count) || 1, mostRepeated) }, () => element)
}

/** Whether a row or column is hidden, by hand or by a filter. */
export function isCollapsed(attributes: XmlElement['attributes']): boolean {
  const visibility = attributes['table:visibility']
  return visibility === 'collapse' || visibility === 'filter'
}

/** Programs name the tables in shapes apart, as older ones expect none there. */
export function asTable(element: XmlElement): XmlElement {
  if (!element.name.startsWith('loext:table')) return element
  const children = element.children.map(child => (isElement(child) ? asTable(child) : child))
  return { ...element, name: element.name.replace('loext:', 'table:'), children }
}
