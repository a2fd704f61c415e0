/*
 * Feeds hand-built byte records to `trendElements` and compares the `val` attributes of what comes
 * back. The helpers lay out the bytes in the order in which they are read, and each row of the
 * table pairs records with expected values.
 */
import { expect, it } from 'vitest'
import { descendant } from '../../xml/xml-element.ts'
import { RecordReader } from '../record-reader.ts'
import { double, u16 } from '../testing/build-xls.ts'
import { type ChartRecord, ChartRecordType } from './chart-records.ts'
import { trendElements } from './trends.ts'

const stored = (type: number, ...data: number[]): ChartRecord => ({
  type,
  children: [],
  // A new reader each time, since an error record is opened once for its side and again for its
  // contents.
  open: () => new RecordReader([Uint8Array.from(data)], { charset: undefined }),
})
const trend = (kind: number, order: number, start = Number.NaN, formula = 0) =>
  stored(
    ChartRecordType.trend,
    kind,
    order,
    ...double(start),
    formula,
    0,
    ...double(2),
    ...double(0),
  )
const errors = (side: number, kind: number) =>
  stored(ChartRecordType.errors, side, kind, 1, 0, ...double(0.5), ...u16(0))

it.each([
  ['a straight line', [trend(0, 1)], { trendlineType: 'linear', forward: '2' }],
  ['a curve', [trend(0, 3)], { trendlineType: 'poly', order: '3' }],
  [
    'a line from a given start with its formula',
    [trend(0, 1, 3, 1)],
    { intercept: '3', dispEq: '1', dispRSqr: '0' },
  ],
  ['a free line', [trend(0, 1)], { intercept: undefined, dispEq: '0' }],
  ['a moving average', [trend(4, 5)], { trendlineType: 'movingAvg', period: '5' }],
  ['a bar up', [errors(3, 2)], { errBarType: 'plus', errValType: 'fixedVal', val: '0.5' }],
  [
    'the halves of a bar',
    [errors(4, 5), errors(3, 5)],
    { errBarType: 'both', errValType: 'stdErr' },
  ],
])('brings over %s', (_, records, expected) => {
  const [element, ...others] = trendElements(records.map(record => [record]))
  // In the last row the minus half comes first and gives nothing; the plus half alone stands for
  // both.
  expect(others).toEqual([])
  // A missing element gives undefined, which is how the free line shows that it has no intercept.
  const found = Object.keys(expected).map(name => [
    name,
    descendant(element, `c:${name}`)?.attributes.val,
  ])
  expect(Object.fromEntries(found)).toEqual(expected)
})
