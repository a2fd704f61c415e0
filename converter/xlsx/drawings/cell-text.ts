import { isRecord } from '#common/is-record.ts'
import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import type { CellJson } from '#sheet/model/workbook/snapshot.ts'

const formatter = new NumberFormatter()

/** What a cell shows. Undefined for an empty one, and for a formula: its result isn't known yet. */
export function cellText(
  { v: value, s: style }: CellJson,
  codeOf: (style: number | undefined) => string | undefined,
): string | undefined {
  if (typeof value === 'boolean') return String(value).toUpperCase()
  const code = typeof value === 'number' && codeOf(style)
  return code ? String(formatter.render(code, value)) : plainCellText(value)
}

/** The same without a number format, and without TRUE and FALSE. Undefined for an empty cell, and for a formula: its result isn't known yet. */
export function plainCellText(value: unknown): string | undefined {
  if (typeof value === 'number') return String(value)
  if (isRecord(value) && Array.isArray(value.v)) return value.v.map(({ tx }) => tx).join('')
  return typeof value === 'string' && !value.startsWith('=') ? value : undefined
}
