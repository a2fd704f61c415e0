import { clamp } from 'es-toolkit'
import { childElement, descendant, type XmlElement } from '../../xml/xml-element.ts'
import { cssColor } from '../color/paint-color.ts'
import { findFill, readPaint } from '../read-fill.ts'
import { readFlag } from '../read-values.ts'
import { runsInColumns } from '../text-columns.ts'
import { readLineStyle } from './border.ts'
import type { ChartAxisJson } from './chart-json.ts'
import type { ChartSource } from './chart-source.ts'
import { childValue, isOn, readNumber } from './child-values.ts'
import { readNumberShape } from './number-shape.ts'
import { readTextStyle, readTitle, readTitlePlace, readTurn } from './read-chart-text.ts'
import { stackLetters } from './stack-letters.ts'

/** what office programs write where a title has no text of its own */
const unnamedTitle = 'Axis Title'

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

function readAxisTitle(
  element: XmlElement | undefined,
  isAcross: boolean,
  source: ChartSource,
): ChartAxisJson['title'] {
  const title = readTitle(element, source, unnamedTitle)
  const { left, top } = readTitlePlace(element)
  if (title && isAcross && left !== undefined) return { ...title, left }
  const text = descendant(element, 'c:tx', 'c:rich') ?? childElement(element, 'c:txPr')
  const { rot, vert = 'horz' } = childElement(text, 'a:bodyPr')?.attributes ?? {}
  if (!title || rot !== '0') return title
  const stack = runsInColumns(vert) ? stackLetters(title.text) : undefined
  if (stack) return { ...title, text: stack, isLevel: true, top }
  return vert === 'horz' ? { ...title, isLevel: true, top } : title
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
 * Where on the other axis this one crosses it. On an axis of dates that is a day, for which `crossAtDay` puts the day's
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

function readLineColor(axis: XmlElement | undefined, source: ChartSource): string | undefined {
  return axis && !isOn(axis, 'c:delete') ? colorOfLine(axis, source) : undefined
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

/** so many small steps from one label to the next, where the file leaves it to programs */
const usualMinorSteps = 5
/** More can't be told apart. */
const mostMinorSteps = 20

function readMinorLines(
  axis: XmlElement | undefined,
  step: number | undefined,
  source: ChartSource,
): Pick<ChartAxisJson, 'minorLineColor' | 'minorMarks' | 'minorSteps'> {
  if (axis?.name !== 'c:valAx') return {}
  const lines = childElement(axis, 'c:minorGridlines')
  const minorLineColor = lines && colorOfLine(lines, source, source.look.minorGridColor)
  const hasMarks = (childValue(axis, 'c:minorTickMark') ?? 'none') !== 'none'
  if (!minorLineColor && !hasMarks) return {}
  const unit = readNumber(childValue(axis, 'c:minorUnit'))
  const minorSteps =
    step && unit ? clamp(Math.round(step / unit), 1, mostMinorSteps) : usualMinorSteps
  return {
    minorLineColor,
    minorMarks: hasMarks || undefined,
    minorSteps,
  }
}

function readGridLines(
  axis: XmlElement | undefined,
  source: ChartSource,
): ChartAxisJson['majorGridLines'] {
  const lines = childElement(axis, 'c:majorGridlines')
  const color = lines && colorOfLine(lines, source)
  if (!color) return { hidden: true }
  const line = childElement(childElement(lines, 'c:spPr'), 'a:ln')
  return { color, ...readLineStyle(line, 1) }
}

/** Undefined where the file has no line drawn. */
function colorOfLine(
  element: XmlElement,
  source: ChartSource,
  usual = source.look.gridColor,
): string | undefined {
  const fill = findFill(childElement(childElement(element, 'c:spPr'), 'a:ln'))
  if (!fill) return usual
  const paint = readPaint(fill, source)
  return paint && cssColor(paint)
}
