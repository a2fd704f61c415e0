import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { ColorSource } from '../color/read-color.ts'
import { findFill, readPaint } from '../read-fill.ts'
import { readFlag, readInteger } from '../read-values.ts'
import type { ChartAxisJson } from './chart-json.ts'
import { readTextStyle, readTitle } from './read-chart-text.ts'

const MOST_TICKS = 30
/** what office programs draw axes and grids in when the file leaves it open */
const USUAL_LINE_COLOR = '#868686'

/** The value of a child such as `c:min`. */
export const childValue = (parent: XmlElement | undefined, name: string): string | undefined =>
  childElement(parent, name)?.attributes.val

export function readNumber(text: string | undefined): number | undefined {
  const value = Number.parseFloat(text ?? '')
  return Number.isFinite(value) ? value : undefined
}

/** What a file switches on by naming it, unless it says otherwise. */
export function isOn(parent: XmlElement | undefined, name: string): boolean {
  const element = childElement(parent, name)
  return element !== undefined && !['0', 'false'].includes(element.attributes.val ?? '1')
}

/** `across` is the axis that this one crosses. */
export function readAxis(
  axis: XmlElement | undefined,
  across: XmlElement | undefined,
  source: ColorSource,
): ChartAxisJson {
  const scaling = childElement(axis, 'c:scaling')
  const min = readNumber(childValue(scaling, 'c:min'))
  const max = readNumber(childValue(scaling, 'c:max'))
  const logBase = readNumber(childValue(scaling, 'c:logBase'))
  const isReversed = childValue(scaling, 'c:orientation') === 'maxMin'
  const title = readTitle(childElement(axis, 'c:title'), source)
  const numberFormat = readNumberFormat(childElement(axis, 'c:numFmt'))
  const tickNumber = countTicks(min, max, readNumber(childValue(axis, 'c:majorUnit')))
  const lineColor = readLineColor(axis, source)
  const tickMark = childValue(axis, 'c:majorTickMark') ?? 'cross'
  const labelPlace = childValue(axis, 'c:tickLblPos')
  return {
    ...(title && { title }),
    label: readAxisLabel(axis, source),
    scaling: {
      ...(min !== undefined && { min }),
      ...(max !== undefined && { max }),
      ...(logBase !== undefined && { logBase }),
      ...(isReversed && { orientation: 'maxMin' }),
    },
    majorGridLines: readGridLines(axis, source),
    ...(tickNumber && { tickNumber }),
    ...(lineColor && { lineColor }),
    ...(lineColor && tickMark !== 'none' && { tickMark: tickMark === 'in' ? 'in' : 'out' }),
    crosses: readCrossing(axis, across),
    ...((labelPlace === 'low' || labelPlace === 'high') && { labelPlace }),
    ...(numberFormat && { numberFormat }),
  }
}

/** Undefined where the axis shows its numbers as the cells do. */
function readNumberFormat(format: XmlElement | undefined): string | undefined {
  const { sourceLinked, formatCode } = format?.attributes ?? {}
  return readFlag(sourceLinked) || /^general$/i.test(formatCode ?? '') ? undefined : formatCode
}

function readAxisLabel(axis: XmlElement | undefined, source: ColorSource): ChartAxisJson['label'] {
  if (isOn(axis, 'c:delete') || childValue(axis, 'c:tickLblPos') === 'none') return { hidden: true }
  const text = childElement(axis, 'c:txPr')
  const textStyle = readTextStyle(text, source)
  const turn = readInteger(childElement(text, 'a:bodyPr')?.attributes.rot) / 60000
  // Office programs write -1000 degrees for "as it fits".
  const rotate = Math.abs(turn) <= 90 ? -turn : 0
  return { ...(textStyle && { textStyle }), ...(rotate && { rotate }) }
}

function readCrossing(
  axis: XmlElement | undefined,
  across: XmlElement | undefined,
): NonNullable<ChartAxisJson['crosses']> {
  const crosses = childValue(axis, 'c:crosses')
  if (crosses === 'min' || crosses === 'max') return crosses
  // Among names an axis stands at either end.
  if (across?.name !== 'c:valAx') return 'min'
  return readNumber(childValue(axis, 'c:crossesAt')) ?? 0
}

function readLineColor(axis: XmlElement | undefined, source: ColorSource): string | undefined {
  return axis && !isOn(axis, 'c:delete') ? colorOfLine(axis, source) : undefined
}

function readGridLines(
  axis: XmlElement | undefined,
  source: ColorSource,
): ChartAxisJson['majorGridLines'] {
  const lines = childElement(axis, 'c:majorGridlines')
  const color = lines && colorOfLine(lines, source)
  return color ? { color } : { hidden: true }
}

/** Undefined where the file has no line drawn. */
function colorOfLine(element: XmlElement, source: ColorSource): string | undefined {
  const fill = findFill(childElement(childElement(element, 'c:spPr'), 'a:ln'))
  return fill ? readPaint(fill, source)?.color : USUAL_LINE_COLOR
}

function countTicks(min?: number, max?: number, unit?: number): number | undefined {
  if (min === undefined || max === undefined || !unit) return undefined
  const count = Math.round((max - min) / unit)
  return count > 0 && count <= MOST_TICKS ? count : undefined
}
