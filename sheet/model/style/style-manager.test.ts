/*
 * Checks how a style manager numbers, shares, writes and merges its entries, and at the end how a
 * table builder hands out styles. Index 0 is the default in each table, so the first entry that a
 * test adds or loads gets 1. Styles refer to their parts by these numbers, which is why the tests
 * that merge workbooks follow them closely.
 */
import { expect, it, vi } from 'vitest'
import { StyleManager } from './style-manager.ts'
import { TableStyleBuilder } from './table-style-builder.ts'

/** A manager with a bold font as 1 and styles that use it as 1 and, with quote prefix, 2. */
function createManager() {
  const manager = new StyleManager()
  // In a style the first number is no id, the second is the font's, and the last is the quote
  // prefix.
  manager.init({
    fonts: [{ bold: true }],
    styles: [
      [0, 1, 0, 0, 0, 0, 0],
      [5, 1, 0, 0, 0, 0, 1],
    ],
  })
  return manager
}

it('writes what was added, without the defaults', () => {
  const manager = new StyleManager()
  expect(Object.values(manager.toJSON())).toEqual([[], [], [], [], [], []])
  const fontId = manager.addFont(manager.createFont({ bold: true }))
  manager.addAlignment(manager.createAlignment({ halign: 'left' }))
  manager.addCellStyle(manager.createStyle([0, fontId, 0, 0, 0, 0, 0]))
  // The alignment is written though no style uses it.
  expect(manager.toJSON()).toEqual({
    styles: [[0, 1, 0, 0, 0, 0, 0]],
    fonts: [{ b: true }],
    fills: [],
    borders: [],
    alignments: [{ h: 'left' }],
    numberFormats: [],
  })
})

it('keeps equal entries of a file apart, and finds the first of them', () => {
  const manager = new StyleManager()
  // Loading appends without looking for equals, so the fonts get 1 and 2 and the style's font id 2
  // stays right. Adding does look, and stops at 1.
  manager.init({ fonts: [{ size: 9 }, { size: 9 }], styles: [[5, 2, 0, 0, 0, 0, 1]] })
  const style = manager.getCellStyle(1)
  expect(style.toJSON()).toEqual([0, 2, 0, 0, 0, 0, 1])
  expect(style.getFont()).toBe(manager.getFont(2))
  expect(manager.addFont(manager.createFont({ size: 9 }))).toBe(1)
})

it('tells of new colours alone, and of new styles', () => {
  const manager = new StyleManager()
  const heard = vi.fn()
  manager.events.on('*', heard)
  // An empty font equals the default, so nothing is added. The new alignment is added, but its
  // table has no event.
  expect(manager.addFont(manager.createFont())).toBe(0)
  manager.addAlignment(manager.createAlignment({ wrap: 'wrap' }))
  expect(heard).not.toHaveBeenCalled()
  // Four empty sides differ from the default border, whose list is null. The entry is new and is
  // announced, though it brings no colour.
  expect(manager.addBorder(manager.createBorder({ b: [null, null, null, null] }))).toBe(1)
  manager.addCellStyle(manager.createStyle([0, 0, 0, 0, 1, 0, 0]))
  expect(heard.mock.calls.map(([event]) => event)).toEqual(['color_added', 'style_added'])
})

it('takes styles over from another workbook under new numbers', () => {
  const source = createManager()
  const parts = JSON.parse(JSON.stringify(source.getParts([2])))
  expect(parts).toMatchObject({ fonts: [[1, { bold: true }]], fills: [] })
  const target = new StyleManager()
  target.init({ fonts: [{ size: 9 }], styles: [[0, 1, 0, 0, 0, 0, 0]] })
  // The bold font moves from 1 to 2 behind the size 9 font. Style 2 stays 2 only because the
  // target already has one style.
  expect(target.addParts(parts)).toEqual(new Map([[2, 2]]))
  expect(target.getCellStyle(2).toStyleJSON()).toMatchObject({
    font: { bold: true },
    quoteprefix: true,
  })
})

it('merges a manager that continues it without new numbers', () => {
  const manager = new StyleManager()
  expect(manager.transform(createManager())).toBeUndefined()
  expect(manager.toJSON()).toEqual(createManager().toJSON())
})

it('merges another manager and tells the new numbers', () => {
  const manager = new StyleManager()
  manager.init({ fonts: [{ size: 9 }], styles: [[0, 1, 0, 0, 0, 0, 0]] })
  // The list goes by old id. Font 1 becomes 2 here, so the style rows are rewritten before they
  // are added as 2 and 3.
  expect(manager.transform(createManager())).toEqual([0, 2, 3])
  expect(manager.getCellStyle(3).toJSON()).toEqual([0, 2, 0, 0, 0, 0, 1])
})

it('collects the colours in use', () => {
  const manager = new StyleManager()
  manager.init({
    fonts: [{ color: 'ABCDEF' }, { bold: true }],
    borders: [{ b: ['#FF0000', null, null, '#00ff00'], d: [null, '#0000FF'] }],
  })
  expect([...manager.collectColor(new Set())]).toEqual(['abcdef', 'ff0000', '00ff00', '0000ff'])
})

it('clears an attribute only where it has the value', () => {
  const manager = new StyleManager()
  const font = manager.createFont({ bold: true, italic: false, size: 9 })
  // Italic is false, not true, and stays. An undefined value clears the attribute whatever it
  // holds, here size 9.
  expect(font.remove({ bold: true, italic: true, size: undefined }).toJSON()).toEqual({
    italic: false,
  })
  expect(font.assign({ italic: null }).toJSON()).toEqual({})
})

it('styles the rows of a table in turn', () => {
  const builder = new TableStyleBuilder()
  expect([0, 1, 2, 3].map(row => builder.getXfId(row))).toEqual([1, 0, 2, 0])
  // Row 3 had the default style; with a number format it needs a new one, after 1 and 2.
  expect(builder.getXfId(3, '0%')).toBe(3)
  expect(builder.getStyles().numberFormats).toMatchObject([[1, { fc: '0%' }]])
})
