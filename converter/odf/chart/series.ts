import { noLine } from '../../drawing/color/no-paint.ts'
import { solidFill } from '../../drawing/color/solid-fill.ts'
import { makeElement, value } from '../../xml/make-element.ts'
import { childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { makeFill } from '../drawing/paint/fill.ts'
import { makeLine } from '../drawing/paint/line.ts'
import { readColor, readPt } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import { overlay, type Properties } from '../properties.ts'
import { blackLines } from './chart-look.ts'
import { makeLabels } from './data-labels.ts'
import { listPoints } from './own-points.ts'
import { makeErrorBars, makeTrend } from './series-lines.ts'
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

/** Without a colour of its own a series has that of its place; pictures can't fill it. */
function makeAreaPaint(look: Properties, { styles, parts }: SeriesSource): XmlElement[] {
  const hasFill =
    look.get('draw:fill') !== 'bitmap' && (look.has('draw:fill-color') || look.has('draw:fill'))
  const border = makeLine(overlay(blackLines, look), styles, 'shape')
  return [...(hasFill ? [makeFill(withoutHatch(look), styles, parts, 'shape')] : []), border]
}

/** Like `makeAreaPaint`, for a series that is drawn as a line. */
function makeLinePaint(look: Properties, { styles }: SeriesSource): XmlElement[] {
  const hasLine = look.has('svg:stroke-color') || look.get('draw:stroke') === 'none'
  return hasLine ? [makeLine(look, styles, 'shape')] : []
}

/** Charts show hatches as a plain colour: that of the ground looks more alike than that of the thin lines on it. */
function withoutHatch(look: Properties): Properties {
  const hasGround =
    look.get('draw:fill') === 'hatch' && look.get('draw:fill-hatch-solid') === 'true'
  return hasGround ? overlay(look, new Map([['draw:fill', 'solid']])) : look
}

/** How far a slice, or each of a pie, is pulled out. */
function makeExplosion(look: Properties): XmlElement | undefined {
  const share = Number(look.get('chart:pie-offset') ?? 0)
  return share > 0 ? value('c:explosion', share) : undefined
}

/** Marks that are to be pictures aren't drawn where the file has none. */
function hasSymbol(style: string | undefined, styles: OdfStyles): boolean {
  const kind = styles.propertiesOf('chart', style).get('chart:symbol-type') ?? 'none'
  const picture = styles.findIn('chart', style, ['style:chart-properties', 'chart:symbol-image'])
  return kind === 'image' ? picture !== undefined : kind !== 'none'
}

function makeMarker(look: Properties, isShown: boolean): XmlElement {
  const name = /square|diamond/.exec(look.get('chart:symbol-name') ?? '')?.[0]
  const symbol = isShown ? (name ?? 'circle') : 'none'
  const size = Math.round(readPt(look.get('chart:symbol-width')) ?? 0)
  // Where the line isn't seen, they still have its colour.
  const color = readColor(look.get('svg:stroke-color'))
  return makeElement('c:marker', {}, [
    value('c:symbol', symbol),
    size > 0 ? value('c:size', size) : undefined,
    color ? makeElement('c:spPr', {}, [solidFill(color)]) : undefined,
  ])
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
