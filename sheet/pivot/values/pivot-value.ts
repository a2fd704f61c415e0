import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import type { LocaleHelper } from '../../model/locale/locale-helper.ts'
import { type PivotValue, pivotValueKey } from '../pivot-json.ts'

type ValueType = PivotValue['type']

interface TypeInfo {
  /** Whatever they are, values are sorted by their types first. */
  readonly rank: number
  /** what `typeof` says of its values */
  readonly kind: 'number' | 'boolean' | 'string' | 'object'
}

const types: ReadonlyMap<ValueType, TypeInfo> = new Map([
  ['number', { rank: 0, kind: 'number' }],
  ['datetime', { rank: 1, kind: 'number' }],
  ['boolean', { rank: 2, kind: 'boolean' }],
  ['string', { rank: 3, kind: 'string' }],
  ['error', { rank: 4, kind: 'string' }],
  // Its value is null.
  ['missing', { rank: 5, kind: 'object' }],
])
const typesByLetter = new Map([...types.keys()].map(type => [type[0], type]))

/** Stands where the source was empty. */
export const missingValue: PivotValue = { type: 'missing', value: null }

function demandInfo({ type, value }: PivotValue): TypeInfo {
  const info = types.get(type)
  if (info?.kind !== typeof value) throw new Error('Invalid value item')
  return info
}

/** The value alone of a record that also says other things. */
export function toPivotValue(item: PivotValue): PivotValue {
  demandInfo(item)
  return { type: item.type, value: item.value }
}

/** The key of a value where case doesn't matter */
export function foldedValueKey(value: PivotValue): string {
  return pivotValueKey(value).toLowerCase()
}

/** Reads what `pivotValueKey` writes: the first letter of the type, a colon and the value. */
export function parsePivotValueKey(key: string): PivotValue {
  const type = typesByLetter.get(key[0] ?? '') ?? 'missing'
  const text = key.slice(2)
  switch (type) {
    case 'missing':
      return missingValue
    case 'boolean':
      return { type, value: text === 'true' }
    case 'number':
    case 'datetime':
      return { type, value: Number(text) || 0 }
    default:
      return { type, value: text }
  }
}

/** One for all: the platform's own order would differ from device to device. */
const defaultCollator = new Intl.Collator('en-US')

/** Numbers first, then dates, booleans, texts, errors, and what is missing. */
export function comparePivotValues(a: PivotValue, b: PivotValue, locale?: LocaleHelper): number {
  const distance = demandInfo(a).rank - demandInfo(b).rank
  if (distance !== 0) return distance
  if (typeof a.value === 'string') {
    return (locale?.getCollator() ?? defaultCollator).compare(a.value, String(b.value))
  }
  return Number(a.value) - Number(b.value)
}

/** Without a locale, texts are equal only letter for letter. */
export function pivotValuesEqual(a: PivotValue, b: PivotValue, locale?: LocaleHelper): boolean {
  if (locale) return comparePivotValues(a, b, locale) === 0
  return a.type === b.type && a.value === b.value
}

const formatter = new NumberFormatter()

export function pivotValueText(item: PivotValue, missingText = ''): string {
  const { type, value } = item
  if (type === 'missing') return missingText
  if (type === 'boolean') return value ? 'TRUE' : 'FALSE'
  return String(type === 'datetime' ? formatter.render(pivotItemFormatCode(item), value) : value)
}

export function pivotItemFormatCode({ type, value }: PivotValue): string {
  if (type !== 'datetime') return 'General'
  return Number.isInteger(value) ? 'yyyy/mm/dd' : 'yyyy/mm/dd hh:mm:ss'
}
