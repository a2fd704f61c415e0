import { makeElement, value } from '../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { overlay, type Properties } from '../odf-styles.ts'
import { plainText } from '../plain-text.ts'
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

/** What stands at the points of a series. Some say something else, or have words of their own. */
export function makeLabels(series: XmlElement, look: Properties, source: SeriesSource): XmlElement {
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
