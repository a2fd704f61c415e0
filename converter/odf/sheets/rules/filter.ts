import { escapeXml } from '#common/markup/escape-xml.ts'
import { pushTo } from '#common/push-to.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../../xml/xml-element.ts'
import { operators } from './condition.ts'
import { plainRanges } from './conditional-formats.ts'

type TextComparison = readonly [operator: string, before: string, after: string]

/** Filters that modern files write as comparisons with a text and what is put around it: "*" is any text. */
const textComparisons: ReadonlyMap<string, TextComparison> = new Map<string, TextComparison>([
  ['contains', ['equal', '*', '*']],
  ['does-not-contain', ['notEqual', '*', '*']],
  ['begins-with', ['equal', '', '*']],
  ['does-not-begin-with', ['notEqual', '', '*']],
  ['ends-with', ['equal', '*', '']],
  ['does-not-end-with', ['notEqual', '*', '']],
  ['empty', ['equal', '', '']],
  // A single space stands for nothing there.
  ['!empty', ['notEqual', ' ', '']],
])

/** Filters by the values that may stay, which modern files list. An empty cell has the empty one. */
const valueOperators = ['=', 'empty']

/** Writes the filter of a sheet, which the book lists among its ranges. */
export function writeFilter(book: XmlElement, sheet: string): string {
  const ranges = childrenNamed(childElement(book, 'table:database-ranges'), 'table:database-range')
  const found = ranges.find(({ attributes }) => {
    const address = attributes['table:target-range-address'] ?? ''
    return attributes['table:display-filter-buttons'] === 'true' && sheetOf(address) === sheet
  })
  if (!found) return ''
  const columns = new Map<number, Condition[]>()
  for (const condition of findConditions(childElement(found, 'table:filter'))) {
    pushTo(columns, Number(condition.attributes['table:field-number']) || 0, condition)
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

interface Condition {
  readonly attributes: XmlElement['attributes']
  /** the values that it allows */
  readonly values: readonly string[]
  /** whether it is enough that this one of its group holds */
  readonly isChoice: boolean
}

const deepestGroup = 4

function findConditions(group: XmlElement | undefined, depth = 0): Condition[] {
  if (!group || depth > deepestGroup) return []
  return elements(group).flatMap(child => {
    if (child.name !== 'table:filter-condition') return findConditions(child, depth + 1)
    const set = childrenNamed(child, 'table:filter-set-item')
    const allowed = set.length > 0 ? set : [child]
    return {
      attributes: child.attributes,
      values: allowed.map(({ attributes }) => attributes['table:value'] ?? ''),
      isChoice: group.name === 'table:filter-or',
    }
  })
}

function writeConditions(conditions: readonly Condition[]): string {
  if (
    conditions.every(({ attributes }) => valueOperators.includes(attributes['table:operator']!))
  ) {
    const list = conditions.flatMap(({ values }) => values)
    return `<filters>${list.map(value => `<filter val="${escapeXml(value)}"/>`).join('')}</filters>`
  }
  const comparisons = conditions.flatMap(({ attributes, values }) => {
    const name = attributes['table:operator'] ?? ''
    const [operator, before, after] = textComparisons.get(name) ?? [operators.get(name), '', '']
    if (!operator) return []
    return values.map(
      value => `<customFilter operator="${operator}" val="${escapeXml(before + value + after)}"/>`,
    )
  })
  // Without any, as for the greatest values, the column still counts as filtered.
  const mustAllHold = conditions.some(({ isChoice }) => !isChoice)
  return `<customFilters and="${mustAllHold ? 1 : 0}">${comparisons.join('')}</customFilters>`
}
