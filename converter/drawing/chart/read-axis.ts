import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { ColorSource } from '../color/read-color.ts'
import { findFill, readPaint } from '../read-fill.ts'
import { readFlag, readInteger } from '../read-values.ts'
import type { ChartAxisJson } from './chart-json.ts'
import { readTextStyle, readTitle } from './read-chart-text.ts'

const MOST_TICKS = 30
/** what office programs draw grids in when the file leaves it open */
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

export function readAxis(axis: XmlElement | undefined, source: ColorSource): ChartAxisJson {
  const scaling = childElement(axis, 'c:scaling')
  const min = readNumber(childValue(scaling, 'c:min'))
  const max = readNumber(childValue(scaling, 'c:max'))
  const logBase = readNumber(childValue(scaling, 'c:logBase'))
  const isReversed = childValue(scaling, 'c:orientation') === 'maxMin'
  const title = readTitle(childElement(axis, 'c:title'), source)
  const numberFormat = readNumberFormat(childElement(axis, 'c:numFmt'))
  const tickNumber = countTicks(min, max, readNumber(childValue(axis, 'c:majorUnit')))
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

function readGridLines(
  axis: XmlElement | undefined,
  source: ColorSource,
): ChartAxisJson['majorGridLines'] {
  const lines = childElement(axis, 'c:majorGridlines')
  if (!lines) return { hidden: true }
  const fill = findFill(childElement(childElement(lines, 'c:spPr'), 'a:ln'))
  if (!fill) return { color: USUAL_LINE_COLOR }
  const paint = readPaint(fill, source)
  return paint ? { color: paint.color } : { hidden: true }
}

function countTicks(min?: number, max?: number, unit?: number): number | undefined {
  if (min === undefined || max === undefined || !unit) return undefined
  const count = Math.round((max - min) / unit)
  return count > 0 && count <= MOST_TICKS ? count : undefined
}
