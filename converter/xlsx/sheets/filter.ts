import { toOfficeDay } from '#common/days.ts'
import type { FeatureJson } from '#sheet/model/workbook/snapshot.ts'
import { readFlag } from '../../drawing/read-values.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import { readArea } from '../area.ts'
import { numberOrText } from '../cells/number-or-text.ts'
import type { FormatOverlay } from '../styles/cell-format.ts'

/**
 * Stands for a condition that the engine doesn't know, such as one on icons. It would hide every row, but
 * only those count that the file hides.
 */
const otherCondition: FeatureJson = { type: 'custom', operator: [], value: [] }

/** The filter with its conditions. The rows that it hides are stored as hidden ones. */
export function readFilter(
  filter: XmlElement | undefined,
  overlays: readonly FormatOverlay[],
): FeatureJson | undefined {
  const area = readArea(filter?.attributes.ref)
  if (!filter || !area) return undefined
  const width = area.right - area.left + 1
  // By the columns of the area; null for a column without a condition
  const filters: (FeatureJson | null)[] = []
  for (const column of childrenNamed(filter, 's:filterColumn')) {
    const index = Number(column.attributes.colId)
    if (!(index >= 0 && index < width)) continue
    while (filters.length <= index) filters.push(null)
    const condition = readCondition(column, overlays)
    filters[index] = condition ?? (elements(column).length ? otherCondition : null)
  }
  return { id: 'f1', range: [area.top, area.left, area.bottom, area.right], enabled: true, filters }
}

/** How files and the engine name comparisons. "equal" isn't here, as any other name is taken for it. */
const operators: ReadonlySet<string> = new Set([
  'notEqual',
  'lessThan',
  'lessThanOrEqual',
  'greaterThan',
  'greaterThanOrEqual',
])

function readCondition(
  column: XmlElement,
  overlays: readonly FormatOverlay[],
): FeatureJson | undefined {
  const values = childElement(column, 's:filters')
  if (values) return readValues(values)
  const custom = childElement(column, 's:customFilters')
  if (custom) return readComparisons(custom)
  const top = childElement(column, 's:top10')?.attributes
  if (top) {
    const isTop = readFlag(top.top ?? '1')
    return compareWith([isTop ? 'greaterThanOrEqual' : 'lessThanOrEqual', top.filterVal])
  }
  const dynamic = childElement(column, 's:dynamicFilter')?.attributes
  if (dynamic) {
    const { type, val, maxVal } = dynamic
    if (type === 'aboveAverage') return compareWith(['greaterThan', val])
    if (type === 'belowAverage') return compareWith(['lessThan', val])
    return compareWith(['greaterThanOrEqual', val], ['lessThan', maxVal])
  }
  const color = childElement(column, 's:colorFilter')
  const overlay = color && overlays[Number(color.attributes.dxfId)]
  if (!color || !overlay) return undefined
  const isText = color.attributes.cellColor === '0'
  const value = isText ? overlay.font?.c : overlay.fill
  return value ? { type: 'color', color: value, cellColor: !isText } : undefined
}

function readValues(values: XmlElement): FeatureJson | undefined {
  const texts = childrenNamed(values, 's:filter').map(({ attributes }) => attributes.val ?? '')
  const dates = childrenNamed(values, 's:dateGroupItem')
  if (!dates.length) {
    return { type: 'value', value: readFlag(values.attributes.blank) ? [...texts, ''] : texts }
  }
  // Days and texts together are more than one condition can say.
  return texts.length || readFlag(values.attributes.blank) ? undefined : compareDates(dates)
}

/** In days. The end isn't part of the period. */
type Period = [start: number, end: number]

/** Undefined for several periods that aren't made of whole days, or have too many of them. */
function compareDates(groups: readonly XmlElement[]): FeatureJson | undefined {
  const periods: Period[] = []
  for (const period of groups.map(readPeriod).sort((a, b) => a[0] - b[0])) {
    const last = periods.at(-1)
    if (last && period[0] <= last[1]) last[1] = Math.max(last[1], period[1])
    else periods.push(period)
  }
  const [first] = periods
  if (periods.length === 1) {
    const [start, end] = first!
    return compareWith(['greaterThanOrEqual', String(start)], ['lessThan', String(end)])
  }
  if (periods.length > mostDays) return undefined
  const days = periods.flatMap(([start, end]) =>
    Array.from({ length: Math.min(end - start, mostDays) }, (_, at) => start + at),
  )
  const isWhole = days.length <= mostDays && periods.flat().every(Number.isInteger)
  return isWhole ? { type: 'custom', operator: days.map(() => 'equal'), value: days } : undefined
}

/** A year: each cell is compared with all of them. */
const mostDays = 366

/** A year, a month, a day or a shorter time, as long as the last part that is given. */
function readPeriod({ attributes }: XmlElement): Period {
  const parts = ['year', 'month', 'day', 'hour', 'minute', 'second'].map(name => attributes[name])
  const missing = parts.indexOf(undefined)
  const count = missing === -1 ? parts.length : missing
  const toDays = (extra: number): number => {
    const [year = 1900, month = 1, day = 1, hour = 0, minute = 0, second = 0] = parts
      .slice(0, count)
      .map((part, at) => Number(part) + (at === count - 1 ? extra : 0))
    return toOfficeDay(Date.UTC(year, month - 1, day, hour, minute, second))
  }
  return [toDays(0), toDays(1)]
}

function readComparisons(custom: XmlElement): FeatureJson {
  const conditions = childrenNamed(custom, 's:customFilter').map(
    ({ attributes: { operator = 'equal', val = '' } }) => ({
      operator: operators.has(operator) ? operator : 'equal',
      value: numberOrText(val),
    }),
  )
  const [only] = conditions
  const text = conditions.length === 1 ? readPattern(only!) : undefined
  if (text) return text
  return {
    type: 'custom',
    operator: conditions.map(({ operator }) => operator),
    value: conditions.map(({ value }) => value),
    and: readFlag(custom.attributes.and),
  }
}

/** "*" at an end stands for any text. */
function readPattern({
  operator,
  value,
}: {
  readonly operator: string
  readonly value: number | string
}): FeatureJson | undefined {
  const [, start, text, end] = /^(\*?)([^*?~]+)(\*?)$/.exec(String(value)) ?? []
  if (text === undefined || !(start || end)) return undefined
  const name = start && end ? 'containsText' : start ? 'endsWith' : 'beginsWith'
  if (operator === 'equal') return { type: 'text', operator: [name], value: [text] }
  const isOpposite = operator === 'notEqual' && name === 'containsText'
  return isOpposite ? { type: 'text', operator: ['notContainsText'], value: [text] } : undefined
}

/** All must hold. Undefined where the file lacks a number. */
function compareWith(
  ...comparisons: readonly (readonly [operator: string, value: string | undefined])[]
): FeatureJson | undefined {
  const value = comparisons.map(([, text]) => Number(text))
  if (!value.every(Number.isFinite)) return undefined
  return { type: 'custom', operator: comparisons.map(([operator]) => operator), value, and: true }
}
