/*
 * Checks the helpers around rich text: joining runs, reading and writing JSON, default fonts,
 * renaming short keys and laying borders over others. Where runs are needed in memory, a small
 * helper builds them from pairs of text and font. Results are compared as plain data.
 */
import { expect, it } from 'vitest'
import { mergeBorderSides, mergeBorders, toBorderSides } from './border-sides.ts'
import { FontRecord, type FontValues } from './part-records.ts'
import { createFontFrom, getRichTextColors, isRichTextJSON, mergeRuns } from './rich-text.ts'
import { RichTextValue } from './rich-text-value.ts'
import { fontKeysByShort, renameChangeKeys } from './short-keys.ts'

function createRuns(...runs: [text: string, font: Partial<FontValues> | null][]) {
  // Every run gets a font record of its own, so equal fonts are found by value, not identity.
  return runs.map(([tx, font]) => ({ tx, s: font && new FontRecord().assign(font) }))
}

const bold = { bold: true }

// In the second case "cd" meets the italic empty run first and stays. That run then joins "ab",
// and the two bold runs are not compared again.
it.each([
  [createRuns(['ab', bold], ['cd', bold], ['', { italic: true }]), ['abcd']],
  // The walk doesn't go back.
  [createRuns(['ab', bold], ['', { italic: true }], ['cd', bold]), ['ab', 'cd']],
  [createRuns(['ab', bold], [' ', null]), ['ab ']],
  [createRuns(['ab', null], ['cd', bold]), ['ab', 'cd']],
])('joins neighbouring runs that look alike', (runs, texts) => {
  mergeRuns(runs, 'tx', 's')
  expect(runs.map(run => run.tx)).toEqual(texts)
})

it('reads and writes rich text', () => {
  const json = {
    t: 'r',
    v: [{ tx: 'Red ', s: { b: true, c: 'FF0000' } }, { tx: 'apple' }],
  } as const
  const value = RichTextValue.fromJSON(json)
  expect(value.toJSON()).toEqual(json)
  expect(String(value)).toBe('Red apple')
  expect(value.equals(value.clone())).toBe(true)
  expect(getRichTextColors(value, '000000')).toEqual(['FF0000', '000000'])
  expect([value.toJSON(), [], null].map(isRichTextJSON)).toEqual([true, false, false])
})

it('removes the first character with its run', () => {
  const value = new RichTextValue(createRuns(["'", bold], ['a', null]))
  expect(value.removeFirstChar().toJSON().v).toEqual([{ tx: 'a' }])
})

it('fills in the default font', () => {
  // `bold: false` becomes null and so isn't written.
  expect(createFontFrom(null, { bold: false }).toJSON()).toEqual({
    name: 'Arial',
    size: 10,
    color: '000000',
  })
})

it('renames what stands in rows of changes, and drops what it doesn’t know', () => {
  // Plain objects inherit `constructor`, so a lookup beyond the map's own keys would find
  // something for it.
  const rows = [
    [0, 0, { b: true, constructor: 1 }],
    [0, 1, null],
  ]
  expect(renameChangeKeys(fontKeysByShort, rows)).toEqual([
    [0, 0, { bold: true }],
    [0, 1, null],
  ])
})

it('lays borders over others', () => {
  const base = toBorderSides(['#1', '#2', null, null])
  expect(mergeBorderSides(base, '#3', 4)).toEqual({ ...base, bottom: '#3' })
  // A null side leaves the one beneath: top stays, left changes.
  expect(mergeBorders(base, { top: null, left: '#4' })).toEqual({ ...base, left: '#4' })
})
