import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import type { CellJson } from '#sheet/model/workbook/snapshot.ts'
import { type ChartCells, plainCellText } from './fill-caches.ts'

const formatter = new NumberFormatter()

/** What a cell shows. Undefined for an empty one, and for a formula: its result isn't known yet. */
export function cellText(
  { v: value, s: style }: CellJson,
  codeOf: ChartCells['codeOf'],
): string | undefined {
  if (typeof value === 'boolean') return String(value).toUpperCase()
  const code = typeof value === 'number' && codeOf(style)
  return code ? String(formatter.render(code, value)) : plainCellText(value)
}
