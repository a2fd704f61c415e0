/*
 * Checks what `cellValueToEditorText` gives for editing: the format picks the kind of text, a
 * given value goes before the stored one, and a quoted cell gets a leading apostrophe. Each test
 * sets up its own workbook.
 */
import { expect, it } from 'vitest'
import { RichTextValue } from '../model/style/rich-text-value.ts'
import { createWorkbook } from '../model/workbook/testing/create-workbook.ts'
import { cellValueToEditorText } from './editor-text.ts'

/**
 * A code's place in this list, plus one, serves both as its number format and as its style.
 */
const codes = ['yyyy', 'hh:mm', '[h]:mm', 'yyyy hh:mm', '0.00%'] as const

it.each<[string, string | undefined, unknown, string]>([
  ['a day', 'yyyy', 44198, '1/2/2021'],
  ['a time', 'hh:mm', 0.25, '06:00:00 AM'],
  ['a time after a day', 'hh:mm', 1.25, '1/1/1900 06:00:00'],
  ['a duration', '[h]:mm', 1.25, '30:00:00'],
  ['a percentage', '0.00%', 0.125, '12.50%'],
  ['a number', undefined, 0.1 + 0.2, '0.3'],
  ['a truth', undefined, true, 'TRUE'],
  ['a formula', undefined, '=A1+1', '=A1+1'],
])('shows %s as it is typed', (_, code, value, text) => {
  const workbook = createWorkbook()
  workbook.getStyleManager().init({
    numberFormats: codes.map(fc => ({ fc })),
    styles: codes.map((_code, at) => [0, 0, 0, 0, 0, at + 1, 0] as const),
  })
  // Style 0 stands for a cell without a format, so the first style set up above is number 1:
  // 'hh:mm' gives 2.
  const s = code ? codes.indexOf(code as 'yyyy') + 1 : 0
  const snapshot = { cells: { 0: { 0: { s } } } }
  const sheet = workbook.createSheet({ sheetId: 'sh_1', snapshot }, 0, { title: 'One' })!
  expect(cellValueToEditorText(sheet, 0, 0, value)).toBe(text)
})

it('writes a value that a formula elsewhere puts into a cell like any other', () => {
  const sheet = createWorkbook({ One: {} }).getSheetById('sh_1')!
  expect(cellValueToEditorText(sheet, 0, 0, 0.1 + 0.2)).toBe('0.3')
  // With neither a given nor a stored value the text is empty.
  expect(cellValueToEditorText(sheet, 0, 0)).toBe('')
})

it('marks what the cell takes as text', () => {
  const workbook = createWorkbook()
  workbook.getStyleManager().init({ styles: [[0, 0, 0, 0, 0, 0, 1]] })
  const snapshot = { cells: { 0: { 0: { s: 1, v: 123 } } } }
  const sheet = workbook.createSheet({ sheetId: 'sh_1', snapshot }, 0, { title: 'One' })!
  const rich = new RichTextValue([{ tx: 'a', s: null }])
  // `undefined` falls back to the stored 123, while the rich text replaces it.
  expect([undefined, rich].map(value => String(cellValueToEditorText(sheet, 0, 0, value)))).toEqual(
    ["'123", "'a"],
  )
  // The apostrophe went into a clone, so the given value is unchanged.
  expect(rich.getText()).toBe('a')
})
