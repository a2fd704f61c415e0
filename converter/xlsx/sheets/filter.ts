import { readFlag } from '../../drawing/read-values.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { readArea } from '../area.ts'
import type { FeatureJson } from '../sheet-json.ts'
import type { FormatOverlay } from '../styles/cell-format.ts'

/** The rows that it hides are hidden by themselves. */
export function readFilter(
  filter: XmlElement | undefined,
  overlays: readonly FormatOverlay[],
): FeatureJson | undefined {
  const area = readArea(filter?.attributes.ref)
  if (!filter || !area) return undefined
  const width = area.right - area.left + 1
  const filters: (FeatureJson | null)[] = []
  for (const column of childrenNamed(filter, 's:filterColumn')) {
    const index = Number(column.attributes.colId)
    if (!(index >= 0 && index < width)) continue
    while (filters.length <= index) filters.push(null)
    filters[index] = readCondition(column, overlays) ?? null
  }
  return { id: 'f1', range: [area.top, area.left, area.bottom, area.right], enabled: true, filters }
}

const operators: ReadonlyMap<string | undefined, string> = new Map([
  [undefined, 'equal'],
  ['equal', 'equal'],
  ['notEqual', 'notEqual'],
  ['lessThan', 'lessThan'],
  ['lessThanOrEqual', 'lessThanOrEqual'],
  ['greaterThan', 'greaterThan'],
  ['greaterThanOrEqual', 'greaterThanOrEqual'],
])

function readCondition(
  column: XmlElement,
  overlays: readonly FormatOverlay[],
): FeatureJson | undefined {
  const values = childElement(column, 's:filters')
  if (values) {
    // Dates are kept by year, month and day, which the engine can't hold.
    if (childElement(values, 's:dateGroupItem')) return undefined
    const texts = childrenNamed(values, 's:filter').map(({ attributes }) => attributes.val ?? '')
    return { type: 'value', value: readFlag(values.attributes.blank) ? [...texts, ''] : texts }
  }
  const custom = childElement(column, 's:customFilters')
  if (custom) {
    const conditions = childrenNamed(custom, 's:customFilter')
    return {
      type: 'custom',
      operator: conditions.map(({ attributes }) => operators.get(attributes.operator) ?? 'equal'),
      value: conditions.map(({ attributes }) => readNumberOrText(attributes.val ?? '')),
      and: readFlag(custom.attributes.and),
    }
  }
  const color = childElement(column, 's:colorFilter')
  const overlay = color && overlays[Number(color.attributes.dxfId)]
  if (!color || !overlay) return undefined
  const isText = color.attributes.cellColor === '0'
  const value = isText ? overlay.font?.c : overlay.fill
  return value ? { type: 'color', color: value, cellColor: !isText } : undefined
}

function readNumberOrText(text: string): number | string {
  const number = Number(text)
  return text.trim() === '' || Number.isNaN(number) ? text : number
}
