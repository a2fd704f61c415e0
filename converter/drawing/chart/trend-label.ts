import { writeNumber } from '#office/drawing/chart/number-shape.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { ChartSeriesJson } from './chart-json.ts'
import type { ChartSource } from './chart-source.ts'
import { isOn } from './child-values.ts'
import { readNumberShape } from './number-shape.ts'
import { readNumberFormat } from './read-axis.ts'
import { readTextStyle } from './read-chart-text.ts'
import { sizeGroups } from './thin-out.ts'
import type { TrendCurve } from './trend-curves.ts'

/** The formula of the curve and how well it fits, at one of its `length` points. `share` says how far along that is. */
export function readTrendLabel(
  trend: XmlElement,
  { formula, fitness }: TrendCurve,
  length: number,
  share: number,
  source: ChartSource,
): ChartSeriesJson['label'] {
  const label = childElement(trend, 'c:trendlineLbl')
  const write = numberWriter(readNumberFormat(childElement(label, 'c:numFmt')))
  const lines = [
    isOn(trend, 'c:dispEq') && formula?.(write),
    isOn(trend, 'c:dispRSqr') && fitness !== undefined && `R² = ${write(fitness)}`,
  ].filter(Boolean)
  if (!lines.length) return { hidden: true }
  const textStyle = readTextStyle(childElement(label, 'c:txPr'), source)
  const texts = new Array<string>(length).fill('')
  const at = Math.floor((length - 1) * share)
  // Of points that share columns, a line that rises or falls keeps the first and the last one.
  texts[at - (at % sizeGroups(length))] = lines.join('\n')
  return { position: 't', texts, textStyle }
}

/** Without a format, numbers have up to four decimals, and tiny ones a single digit with a power of ten. */
function numberWriter(format: string | undefined): (value: number) => string {
  const shape = readNumberShape(format)
  return value => {
    if (shape) return writeNumber(value, shape)!
    const isTiny = value !== 0 && Math.abs(value) < 1e-3
    return isTiny ? value.toExponential(0).toUpperCase() : String(Number(value.toFixed(4)))
  }
}
