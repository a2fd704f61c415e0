import { mostOwnLooks } from '../../drawing/chart/chart-limits.ts'
import { makeElement, value } from '../../xml/make-element.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import type { DrawingParts } from '../drawing/drawing-parts.ts'
import { solidFill } from '../drawing/paint/color.ts'
import { makeFill } from '../drawing/paint/fill.ts'
import { makeLine } from '../drawing/paint/line.ts'
import { readColor, readPt } from '../lengths.ts'
import { type OdfStyles, overlay, type Properties } from '../odf-styles.ts'
import { plainText } from '../plain-text.ts'
import { writeFormatCode } from '../sheets/format-code.ts'
import type { ChartCells } from './chart-cells.ts'
import { makeTextLook } from './chart-text.ts'

export interface SeriesSource {
  readonly styles: OdfStyles
  readonly parts: DrawingParts
  readonly cells: ChartCells
  /** the range that names the categories */
  readonly categories: string | undefined
  /** The cells that tell how far across points stand, for series that have none of their own. */
  readonly sharedDomain: string | undefined
  /** the number format of their axis */
  readonly categoryFormat: string | undefined
  /** How the lines run of series that say nothing of it. */
  readonly interpolation: string | undefined
}

/**
 * Writes `c:ser` for a group such as `c:barChart`.
 * @param isFilled whether lines go around areas
 */
export function writeSeries(
  series: XmlElement,
  order: number,
  group: string,
  source: SeriesSource,
  isFilled = false,
): XmlElement {
  const { styles, cells, interpolation } = source
  const { attributes } = series
  const look = styles.propertiesOf('chart', attributes['chart:style-name'])
  const values = attributes['chart:values-cell-range-address']
  const domains = childrenNamed(series, 'chart:domain').map(
    domain => domain.attributes['table:cell-range-address'],
  )
  const isLine = group === 'c:lineChart' || group === 'c:scatterChart' || group === 'c:radarChart'
  return makeElement('c:ser', {}, [
    value('c:idx', order),
    value('c:order', order),
    cells.reference('c:tx', attributes['chart:label-cell-address'], true) ??
      makeName(attributes['loext:label-string']),
    makeElement(
      'c:spPr',
      {},
      group === 'c:stockChart' ? [noLine] : makePaint(look, isLine && !isFilled, source),
    ),
    makeExplosion(look),
    ...(isLine ? [makeMarker(look, hasSymbol(attributes['chart:style-name'], styles))] : []),
    ...makePoints(series, look, source),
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

/** By `chart:regression-type`. */
const trendTypes: ReadonlyMap<string | undefined, string> = new Map([
  ['exponential', 'exp'],
  ['logarithmic', 'log'],
  ['moving-average', 'movingAvg'],
  ['polynomial', 'poly'],
  ['power', 'power'],
])

function makeTrend(curve: XmlElement, { styles }: SeriesSource): XmlElement {
  const look = styles.propertiesOf('chart', curve.attributes['chart:style-name'])
  const equation = childElement(curve, 'chart:equation')?.attributes ?? {}
  // Programs had these as additions of their own before the format did.
  const get = (key: string) =>
    look.get(`chart:regression-${key}`) ?? look.get(`loext:regression-${key}`)
  const name = get('name')
  const show = (element: string, key: string) =>
    value(element, equation[`chart:display-${key}`] === 'true' ? 1 : 0)
  return makeElement('c:trendline', {}, [
    name ? makeElement('c:name', {}, [name]) : undefined,
    makeElement('c:spPr', {}, [makeLine(overlay(usualBorder, look), styles, true)]),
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

function makeValues(
  group: string,
  values: string | undefined,
  domains: readonly (string | undefined)[],
  { cells, categories, categoryFormat, sharedDomain }: SeriesSource,
): (XmlElement | undefined)[] {
  const numbers = (name: string, range: string | undefined) => cells.reference(name, range, false)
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

/** Share prices are lines between them, not through them. */
const noLine = makeElement('a:ln', {}, [makeElement('a:noFill')])
/** what bars and slices are framed in when the file leaves it open */
const usualBorder: Properties = new Map([['svg:stroke-color', '#000000']])

/** Without a colour of its own a series has that of its place; pictures can't fill it. */
function makePaint(
  look: Properties,
  isLine: boolean,
  { styles, parts }: SeriesSource,
): XmlElement[] {
  const hasFill =
    look.get('draw:fill') !== 'bitmap' && (look.has('draw:fill-color') || look.has('draw:fill'))
  if (!isLine) {
    const border = makeLine(overlay(usualBorder, look), styles, true)
    return [...(hasFill ? [makeFill(withoutHatch(look), styles, parts, true)] : []), border]
  }
  const hasLine = look.has('svg:stroke-color') || look.get('draw:stroke') === 'none'
  return hasLine ? [makeLine(look, styles, true)] : []
}

/** Charts show plain colours: that of the ground is more like it than that of the thin lines on it. */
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

/** What they show, by the name that modern files have for it. */
const errorKinds: ReadonlyMap<string | undefined, string> = new Map([
  ['percentage', 'percentage'],
  ['constant', 'fixedVal'],
  ['standard-error', 'stdErr'],
  ['standard-deviation', 'stdDev'],
  ['cell-range', 'cust'],
])

/** Lines that tell how exact the values are. */
function makeErrorBars(
  errors: XmlElement,
  ofSeries: Properties,
  { styles, cells }: SeriesSource,
): XmlElement | undefined {
  const own = styles.propertiesOf('chart', errors.attributes['chart:style-name'])
  // Some programs tell their size in the style of the series.
  const look = overlay(ofSeries, own)
  const get = (key: string) => look.get(`chart:error-${key}`)
  const kind = errorKinds.get(get('category'))
  const [hasUpper, hasLower] = [
    get('upper-indicator') === 'true',
    get('lower-indicator') === 'true',
  ]
  if (!kind || !(hasUpper || hasLower)) return undefined
  const size =
    kind === 'percentage' ? get('percentage') : (get('upper-limit') ?? get('lower-limit'))
  return makeElement('c:errBars', {}, [
    value('c:errDir', errors.attributes['chart:dimension'] === 'x' ? 'x' : 'y'),
    value('c:errBarType', hasUpper && hasLower ? 'both' : hasUpper ? 'plus' : 'minus'),
    value('c:errValType', kind),
    cells.reference('c:plus', get('upper-range'), false),
    cells.reference('c:minus', get('lower-range'), false),
    value('c:val', size ?? 1),
    makeElement('c:spPr', {}, [makeLine(overlay(usualBorder, own), styles, true)]),
  ])
}

interface OwnPoint {
  readonly idx: number
  readonly look: Properties
  readonly element: XmlElement
}

/** Points that have a style or words of their own; each element stands for as many as it says. */
export function* listPoints(series: XmlElement, styles: OdfStyles): Generator<OwnPoint> {
  let idx = 0
  for (const element of childrenNamed(series, 'chart:data-point')) {
    const { 'chart:repeated': repeated, 'chart:style-name': style } = element.attributes
    const end = Math.min(idx + (Number(repeated ?? 1) || 1), mostOwnLooks)
    const look = styles.propertiesOf('chart', style)
    const isOwn = style || element.children.length > 0
    for (; idx < end; idx++) if (isOwn) yield { idx, look, element }
    if (idx >= mostOwnLooks) return
  }
}

/** Points that are painted in another way than their series, such as the slices of a pie. */
function makePoints(series: XmlElement, ofSeries: Properties, source: SeriesSource): XmlElement[] {
  return [...listPoints(series, source.styles)]
    .filter(({ look }) => look.has('draw:fill-color') || look.has('chart:pie-offset'))
    .map(({ idx, look }) => {
      const paint = makeElement('c:spPr', {}, makePaint(overlay(ofSeries, look), false, source))
      return makeElement('c:dPt', {}, [value('c:idx', idx), makeExplosion(look), paint])
    })
}

const labelPlaces: ReadonlyMap<string | undefined, string> = new Map([
  ['top', 't'],
  ['bottom', 'b'],
  ['left', 'l'],
  ['right', 'r'],
  ['center', 'ctr'],
  ['inside', 'inEnd'],
  ['near-origin', 'inBase'],
  ['outside', 'outEnd'],
])

/** What stands at the points of a series. Some say something else, or have words of their own. */
function makeLabels(series: XmlElement, look: Properties, source: SeriesSource): XmlElement {
  const formatOf = (name: string) =>
    source.styles.attributeOf('chart', series.attributes['chart:style-name'], name)
  const single = [...listPoints(series, source.styles)].flatMap(point => {
    const label = childElement(point.element, 'chart:data-label')
    const words = label && plainText(label)
    const isOwn = words || [...point.look.keys()].some(key => key.startsWith('chart:data-label'))
    if (!isOwn) return []
    const run = words && makeElement('a:r', {}, [makeElement('a:t', {}, [words])])
    return makeElement('c:dLbl', {}, [
      value('c:idx', point.idx),
      run
        ? makeElement('c:tx', {}, [makeElement('c:rich', {}, [makeElement('a:p', {}, [run])])])
        : undefined,
      ...makeLabelParts(overlay(look, point.look), source, formatOf),
    ])
  })
  return makeElement('c:dLbls', {}, [...single, ...makeLabelParts(look, source, formatOf)])
}

/** `formatOf` gives what an attribute of the series' style names for its numbers. */
function makeLabelParts(
  look: Properties,
  { styles }: SeriesSource,
  formatOf: (attribute: string) => string | undefined,
): XmlElement[] {
  const kind = look.get('chart:data-label-number') ?? 'none'
  const isLinked = look.get('chart:link-data-style-to-source') === 'true'
  // Beside a value, the share has no format of its own here.
  const format =
    kind === 'percentage'
      ? formatOf('style:percentage-data-style-name')
      : !isLinked && formatOf('style:data-style-name')
  const formatCode = format && writeFormatCode(format, styles)
  const place = labelPlaces.get(
    look.get('chart:label-position') ?? look.get('loext:label-position'),
  )
  return [
    ...(formatCode ? [makeElement('c:numFmt', { formatCode, sourceLinked: 0 })] : []),
    makeTextLook(look, styles),
    ...(place ? [value('c:dLblPos', place)] : []),
    value('c:showVal', /value/.test(kind) ? 1 : 0),
    value('c:showPercent', /percentage/.test(kind) ? 1 : 0),
    value('c:showCatName', look.get('chart:data-label-text') === 'true' ? 1 : 0),
  ]
}
