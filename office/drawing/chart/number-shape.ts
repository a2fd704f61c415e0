import { getFormatCode } from '#common/number-format/format-code.ts'
import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import { isRecord } from '#office/model/values/records.ts'
import { isNumber, isString, type Unchecked } from './values.ts'

/** How a chart writes its numbers. */
export interface NumberShape {
  /** the code of a number format, such as "0.0%" */
  readonly format: string
  /** by which values are multiplied before they are written: 0.001 for thousands */
  readonly factor?: number
}

const formatter = new NumberFormatter()

/** Undefined without such a shape, and for anything but a number. */
export function writeNumber(value: unknown, shape: unknown): string | undefined {
  if (!isNumber(value) || !isRecord(shape)) return undefined
  const { format }: Unchecked<NumberShape> = shape
  return isString(format) ? String(formatter.render(format, scale(value, shape))) : undefined
}

const scale = (value: number, { factor }: Unchecked<NumberShape>): number =>
  isNumber(factor) ? value * factor : value

/** The colour that a format such as "0;[Red]-0" has for the value. The formatter gives its hex digits as `c`. */
export function getNumberColor(value: unknown, shape: unknown): string | undefined {
  if (!isNumber(value) || !isRecord(shape)) return undefined
  const color = readColored(shape, code => formatter.format(code, scale(value, shape)).c)
  return color ? `#${color}` : undefined
}

/** The colours of positive, negative and zero values in its format. */
export function listNumberColors(shape: unknown): string[] {
  const { posNumFmt, negNumFmt, zeroNumFmt } = readColored(shape, getFormatCode) ?? {}
  const colors = [posNumFmt, negNumFmt, zeroNumFmt].flatMap(section => section?.color ?? [])
  return [...new Set(colors)].map(color => `#${color}`)
}

/** Undefined without a format with colours, and where that can't be read or can't show the value. */
function readColored<Found>(shape: unknown, read: (code: string) => Found): Found | undefined {
  const format = isRecord(shape) ? shape.format : undefined
  // Colours stand in brackets.
  if (!isString(format) || !format.includes('[')) return undefined
  try {
    return read(format)
  } catch {
    return undefined
  }
}
