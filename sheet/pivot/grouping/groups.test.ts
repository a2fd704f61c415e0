/*
 * Checks how numbers and dates fall into groups, by flattening each built group to its label and
 * the values in it and comparing the texts. Other cases expect null where no groups can be made,
 * and the last reads groups through a whole cache.
 */
import { expect, it } from 'vitest'
import { PivotCache } from '../cache/pivot-cache.ts'
import { PivotCacheField } from '../cache/pivot-cache-field.ts'
import type { PivotValue, RangeGrouping } from '../pivot-json.ts'
import { buildDatetimeGroupItems } from './datetime-groups.ts'
import { buildNumberGroupItems } from './number-groups.ts'

/**
 * A null becomes a missing item, which `list` prints as an empty text: hence the bare space at the
 * end of some expected groups.
 */
function createField(type: 'number' | 'datetime', values: readonly (number | null)[]) {
  const field = new PivotCacheField({ id: 'f' })
  for (const value of values) {
    field.createSharedItem(value === null ? { type: 'missing', value } : { type, value })
  }
  return field
}

const auto = { autoStart: true, autoEnd: true }
/** Each group with the values in it */
const list = (built: ReturnType<typeof buildNumberGroupItems>) =>
  built?.items.map(({ value, contains }) => [value, ...contains.map(item => item.value)].join(' '))

// Ranges run on until the highest value has a place: 3 to 47 by 10 gives five, the last 43-52, and
// the label after it is >53. Labels of whole numbers don't touch, as 3-12 and 13-22. Those of
// fractions share the border, and 0.4 goes to the upper range. A fixed end belongs to the last
// range, as 100 to 50-100.
it.each<[string, (number | null)[], RangeGrouping, string[]]>([
  [
    'whole numbers',
    [3, 12, 13, 47],
    { ...auto, interval: 10 },
    ['<3', '3-12 3 12', '13-22 13', '23-32', '33-42', '43-52 47', '>53'],
  ],
  [
    'numbers beyond the bounds',
    [-1, 0, 99, 100, 101],
    { start: 0, end: 100, interval: 50 },
    ['<0 -1', '0-49 0', '50-100 99 100', '>100 101'],
  ],
  [
    'fractions',
    [0.1, 0.4, 0.9],
    { ...auto, interval: 0.3 },
    ['<0.1', '0.1-0.4 0.1', '0.4-0.7 0.4', '0.7-1 0.9', '>1'],
  ],
  ['gaps alone', [3, null, 5], { ...auto, interval: 5 }, ['(Blank) ', '3-7 3 5', '>8']],
  [
    'gaps and small numbers',
    [1, 3, null, 5],
    { autoEnd: true, start: 3, interval: 5 },
    ['<3 or (Blank) 1 ', '3-7 3 5', '>8'],
  ],
])('groups %s', (_, values, grouping, groups) => {
  expect(list(buildNumberGroupItems(createField('number', values), grouping))).toEqual(groups)
})

it('refuses what has no groups, or would have endless ones', () => {
  const build = (values: number[], grouping: RangeGrouping) =>
    buildNumberGroupItems(createField('number', values), { ...auto, ...grouping })
  // Equal values leave no span between the automatic bounds.
  expect(build([4, 4], { interval: 1 })).toBeNull()
  expect(build([1, 9], { interval: 0 })).toBeNull()
  // Steps of 1 up to 1e12 would need about a million million groups.
  expect(build([1, 9], { autoEnd: false, end: 1e12, interval: 1 })).toBeNull()
  // The step is lost in the last digits of the start.
  expect(build([1e20, 2e20], { interval: 1 })).toBeNull()
  const mixed = createField('number', [1, 2])
  mixed.createSharedItem({ type: 'string', value: 'x' })
  expect(buildNumberGroupItems(mixed, { ...auto, interval: 1 })).toBeNull()
})

// 1 January 2020 and 2021, and half a day after the first
const [newYear, noon, nextYear] = [43_831, 43_831.5, 44_197]

// For the interval of 300 days, 43831 + 300 is 44131, 27 October 2020, where the second range
// begins, so 44197 falls into it.
it.each<[string | number, string[]]>([
  ['years', [`2020 ${newYear} ${noon}`, `2021 ${nextYear}`]],
  ['months', [`Month 1 ${newYear} ${noon} ${nextYear}`]],
  ['quarters', [`Quarter 1 ${newYear} ${noon} ${nextYear}`]],
  ['days', [`1/1 ${newYear} ${noon} ${nextYear}`]],
  ['hours', [`Hour 0 ${newYear} ${nextYear}`, `Hour 12 ${noon}`]],
  [300, [`2020/1/1-2020/10/26 ${newYear} ${noon}`, `2020/10/27-2021/8/22 ${nextYear}`]],
])('groups dates by %s', (interval, groups) => {
  const field = createField('datetime', [newYear, noon, nextYear])
  const filled = list(buildDatetimeGroupItems(field, { ...auto, interval }))
  // Keeps the groups with a serial number behind the label, so that empty ones drop out.
  expect(filled?.filter(group => / 4\d{4}/.test(group))).toEqual(groups)
})

it('makes no groups of dates within one second', () => {
  const second = 1 / 86_400
  // Dates count to the second, so both bounds are the same moment.
  const field = createField('datetime', [newYear, newYear + 0.4 * second])
  expect(buildDatetimeGroupItems(field, { ...auto, interval: 'days' })).toBe(null)
})

it('takes the groups of a stored column from its rule where they are missing', () => {
  const items: PivotValue[] = [3, 47].map(value => ({ type: 'number', value }))
  // The group has a rule but no items; one range of 100 from 3 on holds both values.
  const group = { base: 'f', type: 'number' as const, grouping: { ...auto, interval: 100 } }
  const cache = new PivotCache({ id: 'c', fields: [{ id: 'f', sharedItems: { items }, group }] })
  expect(
    cache
      .getField('f')!
      .getItemsForPivotField()
      .map(({ value }) => value),
  ).toEqual(['<3', '3-102', '>103'])
})
