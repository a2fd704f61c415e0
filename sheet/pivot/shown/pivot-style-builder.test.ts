/*
 * Checks which part styles end up on single cells of a table with 2 header rows, where rows 5 and
 * 6 of 7 are grand totals.
 */
import { expect, it } from 'vitest'
import { PivotStyleBuilder } from './pivot-style-builder.ts'

it('dresses a pivot table part by part', () => {
  const builder = new PivotStyleBuilder({
    rowHeaderWidth: 1,
    colHeaderHeight: 2,
    rowItemCount: 5,
    grandRowCount: 2,
  })
  // Row 3 is kept at index 1, below the 2 header rows. Column 0 lies before the subtotal's column
  // and keeps the label fill.
  builder.addRowSubtotal(3, 1, 2)
  const fillOf = (row: number, col: number, level?: number) =>
    builder.createStyle(row, col, level)?.fill?.bg
  expect(fillOf(0, 0)).toBe('E3F3F6')
  expect(builder.createStyle(2, 1)).toBeUndefined()
  expect([fillOf(3, 0), fillOf(3, 1)]).toEqual(['F2F2F2', 'DDDDDD'])
  expect(builder.createStyle(1, 2, 3)?.font).toEqual({ color: 'FFFFFF' })
  // Of two rows of grand totals the first has a line.
  const total = { font: { bold: true }, fill: { bg: 'DDDDDD' } }
  const line = (top: string | null) => ({ b: [top, null, null, null] })
  expect(builder.createStyle(5, 1)).toEqual({ ...total, border: line('#000000') })
  expect(builder.createStyle(6, 1)).toEqual({ ...total, border: line(null) })
})
