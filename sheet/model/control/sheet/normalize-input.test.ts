/*
 * Checks what a cell holds after a text is typed into it, and how import formulas store their
 * links. Most cases write through the controller of a fresh sheet with the source `edit`, then
 * read back the value and the look that `normalizeInput` derived from the text. The last table
 * calls `normalizeImportRange` directly and needs no sheet.
 */
import { expect, it } from 'vitest'
import { RichTextValue } from '../../style/rich-text-value.ts'
import { createSheet } from '../../workbook/testing/create-workbook.ts'
import { normalizeImportRange } from './import-range-text.ts'

/**
 * The old value goes in without a source, so it is stored unread; only the second write is read as
 * typed, under the format set in between.
 */
function type(format: string, typed: unknown, source = 'edit', old: unknown = null) {
  const sheet = createSheet()
  const { controller } = sheet
  controller.setDataAtCell([[0, 0, old]])
  controller.setFormat([[0, 0, format]])
  controller.setDataAtCell([[0, 0, typed]], source)
  const style = sheet.getComputedCellStyle(0, 0)
  return [sheet.getDataAtCell(0, 0), style.getNumberFormat().fc, style.getQuotePrefix()]
}

// Expected are the value, the format code and the quote prefix. Under `0%` a bare 50 becomes 50 /
// 100 = 0.5, while a date format gives way to General when 5 or a text is typed.
it.each([
  ['', '50%', [0.5, '0%', false]],
  ['', 'true', [true, null, false]],
  ['', '=sum(a1;2)', ['=sum(a1;2)', null, false]],
  ['0%', '50', [0.5, '0%', false]],
  ['0.00%', '50%', [0.5, '0%', false]],
  ['0.00', '7', [7, '0.00', false]],
  ['0.00', 'text', ['text', '0.00', false]],
  ['0.00', "'123", ['123', null, true]],
  ['M/d/yyyy', '1/2/2021', [44_198, 'M/d/yyyy', false]],
  ['M/d/yyyy', 'text', ['text', null, false]],
  ['M/d/yyyy', '5', [5, null, false]],
  ['@', '50%', ['50%', '@', false]],
])('understands in a cell with the format "%s" the input %s', (format, typed, stored) => {
  expect(type(format, typed)).toEqual(stored)
})

it('takes a value from elsewhere as it is, and one from a list without its format', () => {
  expect(type('0%', '50', 'paste')).toEqual(['50', '0%', false])
  expect(type('0%', '50', 'validation')).toEqual([50, '0%', false])
  expect(type('', '50%', 'validation')).toEqual([0.5, '0%', false])
})

it('writes no value that is there already, but marks it as a text', () => {
  const sheet = createSheet()
  sheet.controller.setDataAtCell([[0, 0, 'abc']])
  const written: unknown[] = []
  sheet.addHook('afterChange', (_, rows: readonly unknown[]) => written.push(...rows))
  // Without its apostrophe the text equals the old one, so the row is dropped, but the changed
  // quote prefix was noted before that.
  sheet.controller.setDataAtCell([[0, 0, "'abc"]], 'edit')
  expect(written).toEqual([])
  expect(sheet.getComputedCellStyle(0, 0).getQuotePrefix()).toBe(true)
})

it('formats the cell of a value that is typed below the last row', () => {
  const sheet = createSheet({ rowCount: 10 })
  // Index 11 needs twelve rows, so two are added before the format is set.
  sheet.controller.setDataAtCell([[11, 0, '50%']], 'edit')
  expect(sheet.getDataAtCell(11, 0)).toBe(0.5)
  expect(sheet.getComputedCellStyle(11, 0).getNumberFormat().fc).toBe('0%')
})

it('gives the cell the font of a text that has one for all its letters', () => {
  const sheet = createSheet()
  const write = (tx: string) =>
    RichTextValue.fromJSON({ t: 'r', v: [{ tx, s: { b: true, sz: 10 } }] })
  const cells = ['bold', '12'].map((text, col) => [0, col, write(text)] as const)
  sheet.controller.setDataAtCell(cells, 'edit')
  expect([sheet.getDataAtCell(0, 0), sheet.getDataAtCell(0, 1)]).toEqual(['bold', 12])
  expect(sheet.getComputedCellStyle(0, 0).getFont().toJSON()).toEqual({ bold: true })
})

it('refuses what a listener strikes out', () => {
  const sheet = createSheet()
  sheet.addHook('beforeChangeForValid', (_, rows: unknown[]) => {
    // The place stays in the list as null, so the second row still finds its own format decision
    // by index.
    rows[0] = null
  })
  const cells = [0, 1].map(col => [0, col, '50%'] as const)
  sheet.controller.setDataAtCell(cells, 'edit')
  expect(cells.map(([row, col]) => sheet.getDataAtCell(row, col))).toEqual([undefined, 0.5])
  expect(sheet.getComputedCellStyle(0, 0).getNumberFormat().fc).toBe(null)
})

it.each([
  ['"https://host/oo/r/abc", "My Sheet!A1:B2"', `"abc", "'My Sheet'!A1:B2"`],
  ['"https://host/d/s/w1/tab-2/edit", "It\'s!A1"', `"w1/tab-2", "'It''s'!A1"`],
  [`"abc", "'My Sheet'!A1"`, `"abc", "'My Sheet'!A1"`],
  ['"a/oo/r/"&A1, "Sheet!A1, B2"', '"a/oo/r/"&A1, "Sheet!A1, B2"'],
])('stores links to other workbooks as ids: %s', (typed, stored) => {
  expect(normalizeImportRange(`=IMPORTRANGE(${typed})`)).toBe(`=IMPORTRANGE(${stored})`)
})
