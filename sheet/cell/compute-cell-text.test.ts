/*
 * Puts a row of different inputs through `computeCellText` and checks the text and type number of
 * each, then the links, the spilled values and the text-formatted numbers. Formulas need the
 * plugin, and its background calculator has to finish first.
 */
import { expect, it } from 'vitest'
import { asComputing } from '../formula/computing.ts'
import { FormulaPlugin } from '../formula/depend/formula-plugin.ts'
import { createSheet } from '../model/workbook/testing/create-workbook.ts'
import { computeCellText } from './compute-cell-text.ts'

it('shows what a cell means', async () => {
  const cells = {
    0: {
      0: { v: 1234.5 },
      1: { v: '=DATE(2024,1,2)' },
      2: { v: '=1/0' },
      3: { v: '=SEQUENCE(2)' },
      4: { v: true },
      5: { v: { t: 'r', v: [{ tx: 'Red ' }, { tx: 'apple' }] } },
      6: { v: '=HYPERLINK("https://example.com","there")' },
    },
  } as const
  const sheet = createSheet({ cells }, [FormulaPlugin])
  // How many cells a formula fills is found out in the background.
  await asComputing(sheet.getWorkbook()).getAsyncCalculator().start()
  // All columns go through one call, so plain values, formula results and rich text are compared
  // side by side.
  const shown = [0, 1, 2, 3, 4, 5, 6].map(col => {
    const { v, t } = computeCellText(sheet, 0, col)
    return [v, t]
  })
  expect(shown).toEqual([
    ['1234.5', 2],
    ['1/2/2024', 2],
    ['#DIV/0!', 1],
    ['1', 2],
    ['TRUE', 3],
    ['Red apple', 5],
    ['there', 1],
  ])
  // This cell stores nothing: the second value of `SEQUENCE(2)` in the row above lands here.
  expect(computeCellText(sheet, 1, 3).getState()).toMatchObject({ v: '2', t: 2 })
  expect(computeCellText(sheet, 0, 6).getState()).toMatchObject({
    l: true,
    e: 'https://example.com',
  })
  expect(computeCellText(sheet, 5, 5).getText()).toBe('')
})

it('writes numbers in text cells with the digits that they are known by', () => {
  // The first sum is 3.3000000000000003 in floating point. Only fractions are rounded; the whole
  // number keeps its 16 digits.
  const values = [1.1 + 2.2, 1 / 3, 1234567890123456]
  const sheet = createSheet({
    cells: { 0: { 0: { v: values[0]! }, 1: { v: values[1]! }, 2: { v: values[2]! } } },
  })
  sheet.controller.setFormat([0, 1, 2].map(col => [0, col, '@']))
  expect([0, 1, 2].map(col => computeCellText(sheet, 0, col).v)).toEqual([
    '3.3',
    '0.333333333333333',
    '1234567890123456',
  ])
})
