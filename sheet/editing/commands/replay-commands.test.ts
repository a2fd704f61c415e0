/*
 * Checks that formulas reading a linked workbook see what was done to it after its snapshot was
 * taken. A real pivot table lends its JSON to the snapshot, the commands are replayed over that,
 * and the calculated changes are handed to the links before the formulas are read again.
 */
import { expect, it } from 'vitest'
import { openPivotTable } from '../pivot/testing/open-pivot-table.ts'
import { createValueCommand } from './cell-commands.ts'
import { createCompoundCommand } from './command-record.ts'
import { createInsertRowColCommand } from './line-commands.ts'
import { setPivotTableCaptionCommand } from './pivot-commands.ts'

it('shows what was done to a linked workbook since it was saved', async () => {
  const { workbook, table } = await openPivotTable({ row: ['Region'] })
  const snapshot = {
    index: { order: ['sh_1'], sheets: { sh_1: { title: 'Prices' } } },
    style: { fonts: [], fills: [], alignments: [], borders: [], numberFormats: [], styles: [] },
    sh_1: { cells: { 0: { 0: { v: 4 }, 1: { v: '=A1*2' } } } },
    pivotCaches: [{ ...table.cache, id: 'c' }],
    pivotTables: [{ ...table.json, id: 't', cacheId: 'c' }],
  }
  const commands = [
    createCompoundCommand([createValueCommand('sh_1', [[0, 0, 5]])]),
    // As it is sent: with short names
    { cmd: 'font', id: 'sh_1', changes: [[0, 0, { b: true }]] },
    createInsertRowColCommand('sh_1', 'row', 0, 1),
    setPivotTableCaptionCommand('t', 'rowHeader', 'Where'),
  ]
  // Both labels count the inserted row. B1 with =A1*2 moves down to B2 and gives 5 * 2 = 10, since
  // A1 was set from 4 to 5 first. The pivot table's row header is likewise read one row further
  // down, at A12.
  const ranges = ['Prices!B2', 'Prices!A12']
  const cells = ranges.map((range, row) => [row, 5, `=IMPORTRANGE("w","${range}")`] as const)
  const sheet = workbook.getSheetById('sh_2')!
  for (const [row, col, formula] of cells) sheet.setDataAtCell(row, col, formula)
  sheet.formula!.generateChangeDep(cells.map(([row, col, formula]) => [row, col, null, formula]))
  const read = () => cells.map(([row, col]) => sheet.getCellFormulaValue(row, col))
  // Reads the formulas once before the link has its changes; the result is not looked at.
  read()

  const links = workbook.getExternalManager()
  const changes = await links.calculateChanges(
    'w',
    {
      title: 'Prices',
      updateTime: 1,
      snapshot,
      commandQueueInfo: { identifier: 'id', rev: 2, commands },
    },
    workbook,
  )
  // The key 'w' has to be the one that the formulas name in IMPORTRANGE.
  workbook.getController().updateExternalLinks([['w', changes!]])
  expect(read()).toEqual([10, 'Where'])
})
