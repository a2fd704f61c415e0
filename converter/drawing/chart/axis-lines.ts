import { clamp } from 'es-toolkit'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { cssColor } from '../color/paint-color.ts'
import { findFill, readPaint } from '../read-fill.ts'
import { readLineStyle } from './border.ts'
import type { ChartAxisJson } from './chart-json.ts'
import type { ChartSource } from './chart-source.ts'
import { childValue, isOn, readNumber } from './child-values.ts'

/** Undefined for an axis whose line isn't drawn. */
export function readLineColor(
  axis: XmlElement | undefined,
  source: ChartSource,
): string | undefined {
  return axis && !isOn(axis, 'c:delete') ? colorOfLine(axis, source) : undefined
}

/** so many small steps from one label to the next, where the file leaves it to programs */
const usualMinorSteps = 5
/** More can't be told apart. */
const mostMinorSteps = 20

/** The lines and marks between those of the steps. */
export function readMinorLines(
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

export function readGridLines(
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
