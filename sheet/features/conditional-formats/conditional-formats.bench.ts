/*
 * Times conditional formats whose rules cover whole columns of a long sheet while only one screen
 * of cells is asked for. Both benches share a sheet rendered once up front: the first repaints it,
 * the second works out the style of each cell on the screen again.
 */
import { bench, describe } from 'vitest'
import { renderSheet } from '../../paint/testing/render-sheet.ts'
import type { ConditionalFormatPlugin } from './conditional-format-plugin.ts'

const rowCount = 200_000
const rows = Array.from({ length: 50 }, (_, row) => row)
const cols = Array.from({ length: 20 }, (_, col) => col)

const ranges = ['A:T']
const rules = [
  { cfId: '1', type: 'cellIs', op: 'greaterThan', f1: 700, style: { bgColor: 'FFCCCC' }, ranges },
  { cfId: '2', type: 'cellIs', op: 'lessThan', f1: 'U1', style: { color: '006100' }, ranges },
  { cfId: '3', type: 'custom', f1: 'MOD(ROW(),2)=0', style: { bgColor: 'EEEEEE' }, ranges },
  {
    cfId: '4',
    type: 'containsText',
    f1: 'NOT(ISERROR(SEARCH(("9"),(A1))))',
    style: { bold: true },
    ranges,
  },
]

describe('one screen of 1,000 cells under four rules for whole columns', () => {
  // Row 2 and column 10 give 740, which is above the 700 of the first rule.
  const cells = Object.fromEntries(
    rows.map(row => [
      row,
      Object.fromEntries(cols.map(col => [col, { v: (row * 37 * col) % 999 }])),
    ]),
  )
  const { sheet, renderer } = renderSheet({ rowCount, cells, cfs: rules }, rows, cols)
  const formats = sheet.getCfPlugin() as unknown as ConditionalFormatPlugin

  bench('drawing it', () => {
    renderer.generateRenderInfo()
    renderer.drawAll([])
  })
  bench('finding out anew what the rules say', () => {
    // Without this, later rounds could be answered from outcomes that earlier ones left behind.
    for (const rule of formats.cfs) rule.resetCache()
    for (const row of rows) for (const col of cols) formats.getComputedCfStyle(row, col)
  })
})
