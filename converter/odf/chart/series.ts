import { noLine } from '../../drawing/color/no-paint.ts'
import { makeElement, value } from '../../xml/make-element.ts'
import { childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { overlay, type Properties } from '../properties.ts'
import { makeLabels } from './data-labels.ts'
import { listPoints } from './own-points.ts'
import { makeErrorBars, makeTrend } from './series-lines.ts'
import { hasSymbol, makeAreaPaint, makeLinePaint, makeMarker } from './series-paint.ts'
import type { SeriesSource } from './series-source.ts'

interface SeriesPlace {
  /** counted from 0 */
  readonly order: number
  /** such as "c:barChart" */
  readonly group: string
  /** Its line goes around an area. */
  readonly isFilled: boolean
}

/** Writes `c:ser`. */
export function writeSeries(
  series: XmlElement,
  { order, group, isFilled }: SeriesPlace,
  source: SeriesSource,
): XmlElement {
  const { styles, cells, interpolation } = source
  const { attributes } = series
  const look = styles.propertiesOf('chart', attributes['chart:style-name'])
  const values = attributes['chart:values-cell-range-address']
  const domains = childrenNamed(series, 'chart:domain').map(
    domain => domain.attributes['table:cell-range-address'],
  )
  const isLine = group === 'c:lineChart' || group === 'c:scatterChart' || group === 'c:radarChart'
  const makeSeriesPaint = () => {
    // Charts of share prices have lines from one series to another, but none along them.
    if (group === 'c:stockChart') return [noLine]
    return isLine && !isFilled ? makeLinePaint(look, source) : makeAreaPaint(look, source)
  }
  return makeElement('c:ser', {}, [
    value('c:idx', order),
    value('c:order', order),
    cells.words('c:tx', attributes['chart:label-cell-address']) ??
      makeName(attributes['loext:label-string']),
    makeElement('c:spPr', {}, makeSeriesPaint()),
    makeExplosion(look),
    ...(isLine ? [makeMarker(look, hasSymbol(attributes['chart:style-name'], styles))] : []),
    ...makeOwnPoints(series, look, source),
    makeLabels(series, look, source),
    ...childrenNamed(series, 'chart:error-indicator').map(errors =>
      makeErrorBars(errors, look, source),
    ),
    ...childrenNamed(series, 'chart:regression-curve').map(curve => makeTrend(curve, source)),
    ...makeValues(group, values, domains, source),
    value(
      'c:smooth',
      /spline/.test(look.get('chart:interpolation') ?? interpolation ?? '') ? 1 : 0,
    ),
  ])
}

/** A name that stands in no cell. It may have quotes around it. */
function makeName(text: string | undefined): XmlElement | undefined {
  return text
    ? makeElement('c:tx', {}, [makeElement('c:v', {}, [text.replace(/^"(.*)"$/s, '$1')])])
    : undefined
}

function makeValues(
  group: string,
  values: string | undefined,
  domains: readonly (string | undefined)[],
  { cells, categories, categoryFormat, sharedDomain }: SeriesSource,
): (XmlElement | undefined)[] {
  const numbers = (name: string, range: string | undefined) => cells.numbers(name, range)
  if (group === 'c:bubbleChart') {
    // The sizes count as the values, and the heights as the first domain.
    const [up, across] = domains
    return [
      numbers('c:xVal', across ?? sharedDomain),
      numbers('c:yVal', up),
      numbers('c:bubbleSize', values),
    ]
  }
  if (group === 'c:scatterChart') {
    return [numbers('c:xVal', domains[0] ?? sharedDomain ?? categories), numbers('c:yVal', values)]
  }
  return [cells.categories(categories, categoryFormat), numbers('c:val', values)]
}

/** How far a slice, or each of a pie, is pulled out. */
function makeExplosion(look: Properties): XmlElement | undefined {
  const share = Number(look.get('chart:pie-offset') ?? 0)
  return share > 0 ? value('c:explosion', share) : undefined
}

/** Points that are painted in another way than their series, such as the slices of a pie. */
function makeOwnPoints(
  series: XmlElement,
  ofSeries: Properties,
  source: SeriesSource,
): XmlElement[] {
  return [...listPoints(series, source.styles)]
    .filter(({ look }) => look.has('draw:fill-color') || look.has('chart:pie-offset'))
    .map(({ idx, look }) => {
      const paint = makeElement('c:spPr', {}, makeAreaPaint(overlay(ofSeries, look), source))
      return makeElement('c:dPt', {}, [value('c:idx', idx), makeExplosion(look), paint])
    })
}
