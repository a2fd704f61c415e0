import { escapeXml } from '#common/markup/escape-xml.ts'
import { pushTo } from '#common/push-to.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../../xml/xml-element.ts'
import { operators } from './condition.ts'
import { plainRanges } from './plain-ranges.ts'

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
  // In modern files, a single space means an empty cell here.
  ['!empty', ['notEqual', ' ', '']],
])

/** Filters that name the values to be shown, which modern files list. Empty cells have the value "". */
const valueOperators = ['=', 'empty']

/** Writes the filter of a sheet, which the book lists among its ranges. */
export function writeFilter(book: XmlElement, sheet: string): string {
  const ranges = childrenNamed(childElement(book, 'table:database-ranges'), 'table:database-range')
  const found = ranges.find(({ attributes }) => {
    const address = attributes['table:target-range-address'] ?? ''
    return attributes['table:display-filter-buttons'] === 'true' && sheetOf(address) === sheet
  })
  if (!found) return ''
  const columns = new Map<number, FilterCondition[]>()
  for (const condition of findConditions(childElement(found, 'table:filter'))) {
    pushTo(columns, condition.column, condition)
  }
  const range = plainRanges(found.attributes['table:target-range-address'])
  const content = [...columns].map(
    ([column, conditions]) =>
      `<filterColumn colId="${column}">${writeConditions(conditions)}</filterColumn>`,
  )
  return `<autoFilter ref="${escapeXml(range)}">${content.join('')}</autoFilter>`
}

function sheetOf(address: string): string {
  const [, quoted, plain] = /^\$?(?:'((?:[^']|'')*)'|([^.']*))\./.exec(address) ?? []
  return quoted?.replaceAll("''", "'") ?? plain ?? ''
}

interface FilterCondition {
  /** counted from the first of the filtered range */
  readonly column: number
  readonly operator: string
  /** those to compare with: one, or several of which a cell may have any */
  readonly values: readonly string[]
  /** whether it is enough that this one of its group holds */
  readonly isChoice: boolean
}

/** Groups hold others where some conditions are choices. Only damaged files go deeper than this. */
const deepestGroup = 4

function findConditions(group: XmlElement | undefined, depth = 0): FilterCondition[] {
  if (!group || depth > deepestGroup) return []
  return elements(group).flatMap(child => {
    if (child.name !== 'table:filter-condition') return findConditions(child, depth + 1)
    const { attributes } = child
    const set = childrenNamed(child, 'table:filter-set-item')
    const allowed = set.length > 0 ? set : [child]
    return {
      column: Number(attributes['table:field-number']) || 0,
      operator: attributes['table:operator'] ?? '',
      values: allowed.map(item => item.attributes['table:value'] ?? ''),
      isChoice: group.name === 'table:filter-or',
    }
  })
}

function writeConditions(conditions: readonly FilterCondition[]): string {
  if (conditions.every(({ operator }) => valueOperators.includes(operator))) {
    const list = conditions.flatMap(({ values }) => values)
    return `<filters>${list.map(value => `<filter val="${escapeXml(value)}"/>`).join('')}</filters>`
  }
  const comparisons = conditions.flatMap(({ operator: name, values }) => {
    const [operator, before, after] = textComparisons.get(name) ?? [operators.get(name), '', '']
    if (!operator) return []
    return values.map(
      value => `<customFilter operator="${operator}" val="${escapeXml(before + value + after)}"/>`,
    )
  })
  const mustAllHold = conditions.some(({ isChoice }) => !isChoice)
  // Filters that modern files lack, such as that for the greatest values, leave the list empty: the column still counts
  // as filtered.
  return `<customFilters and="${mustAllHold ? 1 : 0}">${comparisons.join('')}</customFilters>`
}
