/*
 * Checks how single pivot values are ordered, compared, turned into keys and back, and shown as
 * text.
 */
import { expect, it } from 'vitest'
import { LocaleHelper } from '../../model/locale/locale-helper.ts'
import { type PivotValue, pivotValueKey } from '../pivot-json.ts'
import {
  comparePivotValues,
  parsePivotValueKey,
  pivotValuesEqual,
  pivotValueText,
} from './pivot-value.ts'

const text = (value: string): PivotValue => ({ type: 'string', value })
const missing: PivotValue = { type: 'missing', value: null }

it('sorts values by what they are, and only then by how much', () => {
  const sorted: PivotValue[] = [
    { type: 'number', value: 5 },
    { type: 'datetime', value: 1 },
    { type: 'boolean', value: false },
    { type: 'boolean', value: true },
    text('1'),
    text('b'),
    { type: 'error', value: '#N/A' },
    missing,
  ]
  // Reversed first, so a comparison that left everything in place would fail.
  expect([...sorted].reverse().sort((a, b) => comparePivotValues(a, b))).toEqual(sorted)
  // A value has to fit its type: a number that holds a text throws instead of being sorted
  // somewhere.
  expect(() => comparePivotValues(text('a'), { type: 'number', value: 'a' })).toThrow(
    'Invalid value item',
  )
})

it('takes texts that differ in case for the same only in a locale', () => {
  expect(pivotValuesEqual(text('Apple'), text('apple'))).toBe(false)
  expect(pivotValuesEqual(text('Apple'), text('apple'), new LocaleHelper())).toBe(true)
})

// Only the first colon parts the type from the value, so a text may hold colons itself.
it.each<[string, PivotValue]>([
  ['n:0.1', { type: 'number', value: 0.1 }],
  ['b:true', { type: 'boolean', value: true }],
  ['s:a:b', text('a:b')],
  ['m:null', missing],
])('names a value %s and finds it again', (key, value) => {
  expect(pivotValueKey(value)).toBe(key)
  expect(parsePivotValueKey(key)).toEqual(value)
})

// What isn't a number becomes 0, and `TRUE` is false because only the small spelling counts as
// true.
it('reads what it can of a broken key', () => {
  expect(['n:abc', 'b:TRUE', 'm:'].map(key => parsePivotValueKey(key).value)).toEqual([
    0,
    false,
    null,
  ])
})

// The fraction of a datetime is its time of day: .5 is noon. A whole number is shown without a
// time.
it.each<[string, PivotValue]>([
  ['2020/01/01', { type: 'datetime', value: 43_831 }],
  ['2020/01/01 12:00:00', { type: 'datetime', value: 43_831.5 }],
  ['FALSE', { type: 'boolean', value: false }],
  ['(Blank)', missing],
])('shows %s', (shown, value) => {
  expect(pivotValueText(value, '(Blank)')).toBe(shown)
})
