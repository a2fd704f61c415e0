/*
 * Writes the lines that accompany a series: its trend line and its error bars. Each function reads
 * the style named by its own element and lays it over `blackLines`, so a line without a stroke of
 * its own still has a look. A trend line is written for whatever curve is given, while error bars
 * may come out as undefined, which callers must expect.
 */
import { makeElement, value } from '../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { makeLine } from '../drawing/paint/line.ts'
import { overlay, type Properties } from '../properties.ts'
import { blackLines } from './chart-look.ts'
import type { SeriesSource } from './series-source.ts'

/** By `chart:regression-type`. */
const trendTypes: ReadonlyMap<string | undefined, string> = new Map([
  ['exponential', 'exp'],
  ['logarithmic', 'log'],
  ['moving-average', 'movingAvg'],
  ['polynomial', 'poly'],
  ['power', 'power'],
])

export function makeTrend(curve: XmlElement, { styles }: SeriesSource): XmlElement {
  const look = styles.propertiesOf('chart', curve.attributes['chart:style-name'])
  // Without an equation element, both display flags below become 0.
  const equation = childElement(curve, 'chart:equation')?.attributes ?? {}
  // Programs had these as additions of their own before the format did.
  const get = (key: string) =>
    look.get(`chart:regression-${key}`) ?? look.get(`loext:regression-${key}`)
  const name = get('name')
  const show = (element: string, key: string) =>
    value(element, equation[`chart:display-${key}`] === 'true' ? 1 : 0)
  // A missing or unlisted type counts as linear. Order and period are written for every type,
  // though only `poly` uses the one and `movingAvg` the other. An intercept is written only when
  // it is forced, and is then 0 if no value is given.
  return makeElement('c:trendline', {}, [
    name ? makeElement('c:name', {}, [name]) : undefined,
    makeElement('c:spPr', {}, [makeLine(overlay(blackLines, look), styles, 'shape')]),
    value('c:trendlineType', trendTypes.get(get('type')) ?? 'linear'),
    value('c:order', get('max-degree') ?? 2),
    value('c:period', get('period') ?? 2),
    value('c:forward', get('extrapolate-forward') ?? 0),
    value('c:backward', get('extrapolate-backward') ?? 0),
    get('force-intercept') === 'true'
      ? value('c:intercept', get('intercept-value') ?? 0)
      : undefined,
    show('c:dispRSqr', 'r-square'),
    show('c:dispEq', 'equation'),
  ])
}

/** What error bars stand for, by `chart:error-category`. */
const errorKinds: ReadonlyMap<string | undefined, string> = new Map([
  ['percentage', 'percentage'],
  ['constant', 'fixedVal'],
  ['standard-error', 'stdErr'],
  ['standard-deviation', 'stdDev'],
  ['cell-range', 'cust'],
])

/** Lines that tell how exact the values are. */
export function makeErrorBars(
  errors: XmlElement,
  ofSeries: Properties,
  { styles, cells }: SeriesSource,
): XmlElement | undefined {
  // Kept apart from the merged look below: sizes may come from the series, but the stroke must
  // not, or the bars would be drawn like the series itself.
  const own = styles.propertiesOf('chart', errors.attributes['chart:style-name'])
  // Some programs tell their size in the style of the series.
  const look = overlay(ofSeries, own)
  const get = (key: string) => look.get(`chart:error-${key}`)
  const kind = errorKinds.get(get('category'))
  const [hasUpper, hasLower] = [
    get('upper-indicator') === 'true',
    get('lower-indicator') === 'true',
  ]
  // An unknown or missing category, or no side switched on, means no error bars. An indicator
  // counts as on only if it says `true`.
  if (!kind || !(hasUpper || hasLower)) return undefined
  // `c:val` holds one number for both sides, so the upper limit goes first: limits of 3 above and
  // 5 below give 3. With no size at all, 1 is written.
  const size =
    kind === 'percentage' ? get('percentage') : (get('upper-limit') ?? get('lower-limit'))
  // Any dimension but `x`, even a missing one, gives bars along `y`.
  return makeElement('c:errBars', {}, [
    value('c:errDir', errors.attributes['chart:dimension'] === 'x' ? 'x' : 'y'),
    value('c:errBarType', hasUpper && hasLower ? 'both' : hasUpper ? 'plus' : 'minus'),
    value('c:errValType', kind),
    cells.numbers('c:plus', get('upper-range')),
    cells.numbers('c:minus', get('lower-range')),
    value('c:val', size ?? 1),
    makeElement('c:spPr', {}, [makeLine(overlay(blackLines, own), styles, 'shape')]),
  ])
}
