import type { EvalContext } from './eval-context.ts'
import type { EvalValue } from './eval-value.ts'
import { RefValue } from './ref-value.ts'

type Rows = readonly (readonly unknown[])[]

/**
 * Each sheet ends with its last cell, some after more rows than others, and ranges are read as far as that. Where values
 * of several ranges meet, the shorter ones go on with empty cells, at most to the end of the longest sheet.
 */
export function fillUp(source: EvalValue, rows: Rows, context: EvalContext): Rows {
  if (!(source instanceof RefValue)) return rows
  const sheet = context.getInstance(source)
  const { from, to } = source.getCorners()
  if (!sheet || (to.row < sheet.countRows() && to.col < sheet.countCols())) return rows

  const sheets = context.workbook.listSheets()
  const mostRows = Math.max(...sheets.map(one => one.countRows()))
  const mostCols = Math.max(...sheets.map(one => one.countCols()))
  const height = Math.min(to.row - from.row + 1, mostRows)
  const width = Math.min(to.col - from.col + 1, mostCols)
  const ownWidth = rows[0]?.length ?? width
  if (rows.length >= height && ownWidth >= width) return rows

  context.budget.spend(height * width)
  const beside: readonly unknown[] = new Array(width - ownWidth).fill(null)
  const filled = beside.length > 0 ? rows.map(row => row.concat(beside)) : rows
  return filled.concat(new Array(height - rows.length).fill(new Array(width).fill(null)))
}
