import { makeElement, value } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { type ChartRecord, ChartRecordType, findFirst } from './chart-records.ts'
import { lineElement } from './look.ts'

/** By their numbers; a polynomial of the first order is a straight line. */
const trendKinds = ['poly', 'exp', 'log', 'power', 'movingAvg']
/** By their numbers, from 1 on. Number 4 takes the lengths of the bars from cells, and isn't written. */
const errorKinds = [undefined, 'percentage', 'fixedVal', 'stdDev', undefined, 'stdErr']
/** By their numbers, from 1 on. Bars of the numbers 1 and 2 lie on their side, and aren't written. */
const errorSides = [undefined, undefined, undefined, 'plus', 'minus']

/** The place of the series that a trend line or an error bar belongs to: each is stored as a series of its own. */
export function parentOf(records: readonly ChartRecord[]): number | undefined {
  const parent = findFirst(records, ChartRecordType.parentSeries)
  return parent && parent.open().u16() - 1
}

/** The trend lines (`c:trendline`) and error bars (`c:errBars`) of one series, each with its records. */
export function trendElements(members: readonly (readonly ChartRecord[])[]): XmlElement[] {
  const sides = members.map(sideOf)
  return members.flatMap((records, at) => {
    const side = sides[at]
    // The halves of a bar are stored apart.
    const other = side === 'plus' ? 'minus' : 'plus'
    const isWhole = side !== undefined && sides.includes(other)
    if (isWhole && side === 'minus') return []
    return trendLine(records) ?? errorBars(records, isWhole ? 'both' : side) ?? []
  })
}

function sideOf(records: readonly ChartRecord[]): string | undefined {
  const errors = findFirst(records, ChartRecordType.errors)?.open()
  return errors && errorSides[errors.u8()]
}

function lookElement(records: readonly ChartRecord[]): XmlElement {
  const format = findFirst(records, ChartRecordType.pointFormat)
  const line = findFirst(format?.children, ChartRecordType.line)
  return makeElement('c:spPr', {}, [lineElement(line, '000000')])
}

function trendLine(records: readonly ChartRecord[]): XmlElement | undefined {
  const trend = findFirst(records, ChartRecordType.trend)?.open()
  if (!trend) return undefined
  const kind = trendKinds[trend.u8()]
  const order = trend.u8()
  const start = trend.f64()
  const [showsFormula, showsFitness] = [trend.u8(), trend.u8()]
  return makeElement('c:trendline', {}, [
    lookElement(records),
    value('c:trendlineType', kind === 'poly' && order < 2 ? 'linear' : (kind ?? 'linear')),
    value(kind === 'movingAvg' ? 'c:period' : 'c:order', order),
    value('c:forward', trend.f64()),
    value('c:backward', trend.f64()),
    // Not a number where the line may cross the axis anywhere.
    Number.isNaN(start) ? undefined : value('c:intercept', start),
    value('c:dispRSqr', showsFitness),
    value('c:dispEq', showsFormula),
  ])
}

function errorBars(
  records: readonly ChartRecord[],
  side: string | undefined,
): XmlElement | undefined {
  const errors = findFirst(records, ChartRecordType.errors)?.open()
  // the side
  errors?.skip(1)
  const kind = errors && errorKinds[errors.u8()]
  if (!side || !kind) return undefined
  const hasEnds = errors.u8() !== 0
  // unused
  errors.skip(1)
  return makeElement('c:errBars', {}, [
    value('c:errDir', 'y'),
    value('c:errBarType', side),
    value('c:errValType', kind),
    value('c:noEndCap', hasEnds ? 0 : 1),
    value('c:val', errors.f64()),
    lookElement(records),
  ])
}
