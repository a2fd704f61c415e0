import { toFormatCode } from '#common/number-format/codes-of-files/to-format-code.ts'
import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import type { NumberShape } from './chart-json.ts'

/** How numbers without a format are written, as in cells. */
export const plainNumbers: NumberShape = { format: 'General' }

/** Undefined for numbers without a format, and for a code that can't be read. */
export function readNumberShape(code = ''): NumberShape | undefined {
  const format = toFormatCode(code)
  return format ? { format } : undefined
}

/** Times of day and durations are no dates. */
export function isDateFormat(code?: string): boolean {
  const format = readNumberShape(code)?.format ?? ''
  return NumberFormatter.isDateTime(format) && !NumberFormatter.isTime(format)
}
