import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { readFlag } from '../read-values.ts'
import { readGridLines, readLineColor, readMinorLines } from './axis-lines.ts'
import { readAxisTitle } from './axis-title.ts'
import type { ChartAxisJson } from './chart-json.ts'
import type { ChartSource } from './chart-source.ts'
import { childValue, isOn, readNumber } from './child-values.ts'
import { readNumberShape } from './number-shape.ts'
import { readTextStyle, readTurn } from './read-chart-text.ts'

/** `across` is the axis that this one crosses. */
export function readAxis(
  axis: XmlElement | undefined,
  across: XmlElement | undefined,
  source: ChartSource,
): ChartAxisJson {
  const scaling = childElement(axis, 'c:scaling')
  const min = readNumber(childValue(scaling, 'c:min'))
  const max = readNumber(childValue(scaling, 'c:max'))
  const logBase = readNumber(childValue(scaling, 'c:logBase'))
  const isReversed = childValue(scaling, 'c:orientation') === 'maxMin'
  const isAcross = /^[bt]$/.test(childValue(axis, 'c:axPos') ?? '')
  const title = readAxisTitle(childElement(axis, 'c:title'), isAcross, source)
  const numberFormat = readNumberFormat(childElement(axis, 'c:numFmt'))
  const step = readStep(axis)
  const lineColor = readLineColor(axis, source)
  const tickMark = childValue(axis, 'c:majorTickMark') ?? 'cross'
  const labelPlace = childValue(axis, 'c:tickLblPos')
  return {
    title,
    label: readAxisLabel(axis, source),
    scaling: { min, max, logBase, orientation: isReversed ? 'maxMin' : undefined },
    majorGridLines: readGridLines(axis, source),
    ...readMinorLines(axis, step, source),
    step,
    lineColor,
    tickMark: !lineColor || tickMark === 'none' ? undefined : tickMark === 'in' ? 'in' : 'out',
    crosses: readCrossing(axis, across),
    labelPlace: labelPlace === 'low' || labelPlace === 'high' ? labelPlace : undefined,
    numberFormat,
  }
}

/** Reads `c:numFmt`; undefined where numbers are shown as the cells do. */
export function readNumberFormat(format: XmlElement | undefined): string | undefined {
  const { sourceLinked, formatCode = '' } = format?.attributes ?? {}
  // Some programs write "General" for dates and percentages, too.
  return readFlag(sourceLinked) ? undefined : readNumberShape(formatCode)?.format
}

function readAxisLabel(axis: XmlElement | undefined, source: ChartSource): ChartAxisJson['label'] {
  if (isOn(axis, 'c:delete') || childValue(axis, 'c:tickLblPos') === 'none') return { hidden: true }
  const text = childElement(axis, 'c:txPr')
  const textStyle = readTextStyle(text, source)
  return { textStyle, rotate: readTurn(text) }
}

/**
 * Where on the other axis this one crosses it. On an axis of dates that is a day, for which `read-plot-area.ts` puts the day's
 * place later.
 */
function readCrossing(
  axis: XmlElement | undefined,
  across: XmlElement | undefined,
): NonNullable<ChartAxisJson['crosses']> {
  const crosses = childValue(axis, 'c:crosses')
  if (crosses === 'min' || crosses === 'max') return crosses
  const place = readNumber(childValue(axis, 'c:crossesAt'))
  if (across?.name === 'c:valAx') return place ?? 0
  if (across?.name === 'c:dateAx') return place ?? 'min'
  // Names are counted from one.
  return place && place > 1 ? Math.round(place) - 1 : 'min'
}

/** From one label to the next: a distance on axes of numbers, else a count of names or dates. */
function readStep(axis: XmlElement | undefined): number | undefined {
  const isTime = axis?.name === 'c:dateAx'
  const unitOf = (name: string) => childValue(axis, name) ?? 'days'
  if (isTime && unitOf('c:majorTimeUnit') !== unitOf('c:baseTimeUnit')) return undefined
  const step = readNumber(
    childValue(axis, axis?.name === 'c:catAx' ? 'c:tickLblSkip' : 'c:majorUnit'),
  )
  return step && step > 0 ? step : undefined
}
