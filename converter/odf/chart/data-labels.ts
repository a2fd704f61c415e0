/*
 * Builds `c:dLbls` for a series: first a `c:dLbl` for each point that departs from the rest, then
 * the settings for all others. Both go through `makeLabelParts`, which takes a look and a
 * `LabelStyle`. For a single point these are the point's own values laid over those of the series,
 * so what the point leaves unsaid still follows the series.
 */
import { makeElement, value } from '../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { plainText } from '../plain-text.ts'
import { overlay, type Properties } from '../properties.ts'
import { writeFormatCode } from '../sheets/format-code.ts'
import { makeTextLook } from './chart-text.ts'
import { listPoints } from './own-points.ts'
import type { SeriesSource } from './series-source.ts'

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

/** What a point says of its label. */
const labelLook = /^chart:data-label|^(?:chart|loext):label-position$/

/** What stands at the points of a series. Some say something else, or have words of their own. */
export function makeLabels(series: XmlElement, look: Properties, source: SeriesSource): XmlElement {
  const { styles } = source
  const ownStyle = series.attributes['chart:style-name']
  const usual: LabelStyle = {
    formatOf: name => styles.attributeOf('chart', ownStyle, name),
    separator: styles.findIn('chart', ownStyle, separatorPath),
  }
  // A point with a style that only changes, say, its colour gets no entry here: it needs words or
  // a label property of its own. A repeated data point gives one entry for each index it covers.
  const single = [...listPoints(series, styles)].flatMap(point => {
    const label = childElement(point.element, 'chart:data-label')
    const words = label && plainText(label)
    const isOwn = words || [...point.look.keys()].some(key => labelLook.test(key))
    if (!isOwn) return []
    const pointStyle = point.element.attributes['chart:style-name']
    // Falls back name by name, so a point may change its separator and keep the number format of
    // the series.
    const own: LabelStyle = {
      formatOf: name => styles.attributeOf('chart', pointStyle, name) ?? usual.formatOf(name),
      separator: styles.findIn('chart', pointStyle, separatorPath) ?? usual.separator,
    }
    const run = words && makeElement('a:r', {}, [makeElement('a:t', {}, [words])])
    return makeElement('c:dLbl', {}, [
      value('c:idx', point.idx),
      run
        ? makeElement('c:tx', {}, [makeElement('c:rich', {}, [makeElement('a:p', {}, [run])])])
        : undefined,
      ...makeLabelParts(overlay(look, point.look), source, own),
    ])
  })
  return makeElement('c:dLbls', {}, [...single, ...makeLabelParts(look, source, usual)])
}

/** What styles say of labels beyond their properties. */
interface LabelStyle {
  /** what an attribute of the style names for its numbers */
  readonly formatOf: (attribute: string) => string | undefined
  /** between names and numbers */
  readonly separator: XmlElement | undefined
}

const separatorPath = ['style:chart-properties', 'chart:label-separator']

/**
 * The parts shared by `c:dLbl` and `c:dLbls`, in the order the schema sets for both.
 */
function makeLabelParts(
  look: Properties,
  { styles }: SeriesSource,
  { formatOf, separator }: LabelStyle,
): XmlElement[] {
  // `value-and-percentage` matches both tests below and shows both numbers, while `none` matches
  // neither. The flags are written even when 0, so a point with `none` switches off the label its
  // series would give it.
  const kind = look.get('chart:data-label-number') ?? 'none'
  const isLinked = look.get('chart:link-data-style-to-source') === 'true'
  // In modern files, a share that stands beside a value has no format of its own.
  const format =
    kind === 'percentage'
      ? formatOf('style:percentage-data-style-name')
      : !isLinked && formatOf('style:data-style-name')
  // Stays falsy if the numbers are linked to their source or no format is named; then no
  // `c:numFmt` is written.
  const formatCode = format && writeFormatCode(format, styles)
  // A place that isn't listed gives no `c:dLblPos`, which leaves the choice to the reader.
  const place = labelPlaces.get(
    look.get('chart:label-position') ?? look.get('loext:label-position'),
  )
  return [
    ...(formatCode ? [makeElement('c:numFmt', { formatCode, sourceLinked: 0 })] : []),
    makeTextLook(look, styles),
    ...(place ? [value('c:dLblPos', place)] : []),
    ...(separator ? [makeElement('c:separator', {}, [plainText(separator)])] : []),
    value('c:showVal', /value/.test(kind) ? 1 : 0),
    value('c:showPercent', /percentage/.test(kind) ? 1 : 0),
    value('c:showCatName', look.get('chart:data-label-text') === 'true' ? 1 : 0),
  ]
}
