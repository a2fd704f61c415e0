/*
 * Asks a calculated pivot table for the records behind some of its cells and checks the sheet that
 * comes back as JSON text. One test reads that text directly, the other loads it into a workbook
 * with formulas.
 */
import { expect, it } from 'vitest'
import { FormulaPlugin } from '../../formula/depend/formula-plugin.ts'
import { createWorkbook } from '../../model/workbook/testing/create-workbook.ts'
import { calcPivotTable } from '../testing/calc-pivot-table.ts'
import { createPivotTable } from '../testing/create-pivot-table.ts'
import { getTableDetailContent } from './detail-sheet.ts'

/**
 * The last record has no sales, yet it shares region and day with the first, so it has to be
 * listed too.
 */
const rows = [
  ['Region', 'Day', 'Sales'],
  ['East', new Date('2024-01-05Z'), 1],
  ['=West', new Date('2024-01-05Z'), 2],
  ['East', new Date('2024-01-06Z'), 4],
  ['East', new Date('2024-01-05Z'), null],
]

it('lists the records behind a value, as the rows of a sheet with a filter', () => {
  const table = createPivotTable(rows, { row: ['Region'], col: ['Day'], data: ['Sales'] })
  calcPivotTable(table)
  // The table's corner is A11.
  const { titleItems, content } = getTableDetailContent(table, 13, 1)!
  expect(titleItems).toEqual([
    { fc: 'General', value: 'East' },
    { fc: 'yyyy/mm/dd', value: 45_296 },
  ])
  const sheet = JSON.parse(content.ws)
  const values = Object.values<object>(sheet.cells).map(row => Object.values(row).map(({ v }) => v))
  expect(values).toEqual([
    ['Region', 'Day', 'Sales'],
    ['East', 45_296, 1],
    ['East', 45_296, null],
  ])
  expect(sheet.filter).toMatchObject({ range: [0, 0, 2, 2], enabled: true })
  // Row 11 is still in the header, column 0 holds the labels and row 99 is below the last line, so
  // each place lacks a line on one axis.
  expect([
    getTableDetailContent(table, 11, 1),
    getTableDetailContent(table, 13, 0),
    getTableDetailContent(table, 99, 1),
  ]).toEqual([null, null, null])
})

it('makes no formulas of texts that begin like one', () => {
  const table = createPivotTable(rows, { data: ['Sales'] })
  calcPivotTable(table)
  // With no field on either axis, the value covers all four records. That of "=West" is the
  // second, so it lands in row 2, below the header row 0.
  const { ws, style } = getTableDetailContent(table, 11, 0)!.content
  const workbook = createWorkbook({ Sheet1: {} }, { plugins: [FormulaPlugin] })
  workbook.wbController.insertWorksheet('sh_2', 1, { title: 'Detail' }, { ws, style })
  const sheet = workbook.getSheetById('sh_2')!
  expect(sheet.getCellFormulaValue(2, 0)).toBe('=West')
})
