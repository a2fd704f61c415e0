import { escapeXml } from '#common/markup/escape-xml.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../../xml/xml-element.ts'
import { plainRanges } from './conditional-formats.ts'

const operators: ReadonlyMap<string, string> = new Map([
  ['!=', 'notEqual'],
  ['<', 'lessThan'],
  ['<=', 'lessThanOrEqual'],
  ['>', 'greaterThan'],
  ['>=', 'greaterThanOrEqual'],
])
/** Where a text may stand, as modern files write it: "*" is any text. */
const patterns: ReadonlyMap<string, (text: string) => string> = new Map([
  ['contains', text => `*${text}*`],
  ['begins-with', text => `${text}*`],
  ['ends-with', text => `*${text}`],
])

/** Writes the filter of a sheet, which the book lists among its ranges. */
export function writeFilter(book: XmlElement, sheet: string): string {
  const ranges = childrenNamed(childElement(book, 'table:database-ranges'), 'table:database-range')
  const found = ranges.find(({ attributes }) => {
    const address = attributes['table:target-range-address'] ?? ''
    return attributes['table:display-filter-buttons'] === 'true' && sheetOf(address) === sheet
  })
  if (!found) return ''
  const columns = new Map<number, XmlElement[]>()
  for (const condition of findConditions(childElement(found, 'table:filter'))) {
    const column = Number(condition.attributes['table:field-number']) || 0
    columns.set(column, [...(columns.get(column) ?? []), condition])
  }
  const range = plainRanges(found.attributes['table:target-range-address'])
  const content = [...columns].map(
    ([column, conditions]) =>
      `<filterColumn colId="${column}">${writeConditions(conditions)}</filterColumn>`,
  )
  return `<autoFilter ref="${range}">${content.join('')}</autoFilter>`
}

function sheetOf(address: string): string {
  const [, quoted, plain] = /^\$?(?:'((?:[^']|'')*)'|([^.']*))\./.exec(address) ?? []
  return quoted?.replaceAll("''", "'") ?? plain ?? ''
}

/** They stand in groups, of which all or one must hold. */
function findConditions(parent: XmlElement | undefined, depth = 0): XmlElement[] {
  if (!parent || depth > 4) return []
  return elements(parent).flatMap(child =>
    child.name === 'table:filter-condition' ? [child] : findConditions(child, depth + 1),
  )
}

function writeConditions(conditions: readonly XmlElement[]): string {
  const values = conditions
    .filter(({ attributes }) => attributes['table:operator'] === '=')
    .flatMap(condition => {
      const set = childrenNamed(condition, 'table:filter-set-item')
      return (set.length > 0 ? set : [condition]).map(
        ({ attributes }) => attributes['table:value'] ?? '',
      )
    })
  if (values.length > 0) {
    const list = values.map(value => `<filter val="${escapeXml(value)}"/>`)
    return `<filters>${list.join('')}</filters>`
  }
  const others = conditions.flatMap(({ attributes }) => {
    const [name = '', value = ''] = [attributes['table:operator'], attributes['table:value']]
    const operator = operators.get(name) ?? (patterns.has(name) ? 'equal' : undefined)
    const text = patterns.get(name)?.(value) ?? value
    return operator ? `<customFilter operator="${operator}" val="${escapeXml(text)}"/>` : []
  })
  return others.length > 0 ? `<customFilters and="1">${others.join('')}</customFilters>` : ''
}
