/*
 * Checks how fragments and slices look up, build, cut, reorder and compare their nodes, on small
 * contents made with a test schema. The expected numbers count positions: a paragraph takes one
 * for each letter and two for its edges, so `a` in a paragraph makes 3. Results are compared as
 * strings where structure matters, and with `toBe` where the very same object must come back.
 */
import { describe, expect, it } from 'vitest'
import { paragraph, testDocument, testSchema } from '../testing/test-schema.ts'
import { Fragment } from './fragment.ts'
import { Slice } from './slice.ts'

const text = (value: string, ...marks: string[]) =>
  testSchema.text(value, testSchema.marksFrom(marks))
const blocks = (...texts: string[]) =>
  Fragment.fromJSON(
    testSchema,
    texts.map(value => paragraph(value)),
  )

describe('children', () => {
  // 40 paragraphs of 3 positions each: enough for the offsets to be indexed.
  const short = blocks('a', 'b', 'c')
  const long = blocks(...Array.from({ length: 40 }, () => 'x'))

  it.each([
    ['a few', short, 9],
    ['many', long, 120],
  ])('are found by offset among %s', (_, fragment, size) => {
    // The record that `findIndex` returns is overwritten by the next call, so it is copied here.
    const place = (offset: number, bias?: number) => ({ ...fragment.findIndex(offset, bias) })
    expect(place(3)).toEqual({ index: 1, offset: 3 })
    // Offset 4 lies inside the second paragraph, which spans 3 to 6. The default bias of -1 gives
    // that paragraph, a bias of 1 the next one.
    expect(place(4)).toEqual({ index: 1, offset: 3 })
    expect(place(4, 1)).toEqual({ index: 2, offset: 6 })
    expect(place(size)).toEqual({ index: size / 3, offset: size })
    expect(fragment.offsetAt(2)).toBe(6)
    expect(fragment.offsetAt(size / 3)).toBe(size)
    expect(fragment.sizeBetween(-1)).toBe(3)
    expect(fragment.sizeBetween(1, 3)).toBe(6)
    expect(() => place(size + 1)).toThrow(
      `Offset ${size + 1} out of range for ${size} with count ${size / 3}.`,
    )
    expect(() => fragment.child(99)).toThrow(
      `Index 99 out of range for ${size / 3} with size ${size}.`,
    )
  })

  it('are found by the path of their names', () => {
    const cell = { type: 'table_cell', content: [paragraph('in the cell')] }
    const table = { type: 'table', content: [{ type: 'table_row', content: [cell] }] }
    const root = testDocument(table, paragraph('below'))
    // Table, row and cell each open with one position, so the inner paragraph starts at 3. Its 11
    // letters make it 13 long, and three wrappers of two positions each bring the table to 19,
    // where the second paragraph begins.
    expect(root.queryOffset('paragraph')).toBe(3)
    expect(root.queryOffset('/paragraph')).toBe(19)
    expect(root.queryAllOffset('table_cell/Textblock')).toEqual([3])
    expect(root.queryOffset('/table_row')).toBe(-1)
    expect(root.queryChildIndex('paragraph')).toBe(1)
    // Each level steps in by one: 8 in the root is 7 in the table, 6 in the row, 5 in the cell and
    // 4 in the paragraph, inside its text.
    expect(String(root.nodeAt(8))).toBe('"in the cell"')
    expect(() => root.query('image', true)).toThrow('There is no node matched with `image`.')
  })
})

describe('a fragment', () => {
  it('merges texts of one style where it is put together, not where it is spliced', () => {
    const marked = Fragment.from([text('a', 'strong'), text('b')])
    expect(String(marked.append(text('c'), text('d', 'strong')))).toBe(
      '<strong("a"), "bc", strong("d")>',
    )
    expect(String(Fragment.from([text('a'), text('b'), text('c')]))).toBe('<"abc">')
    expect(String(Fragment.from(text('a')).splice(1, 0, text('b')))).toBe('<"a", "b">')
  })

  it('is cut through texts and blocks', () => {
    const fragment = blocks('hello', 'world')
    expect(String(fragment.cut(3, 10))).toBe('<paragraph("llo"), paragraph("wo")>')
    expect(fragment.cut(0, 14)).toBe(fragment)
    expect(fragment.cut(5, 5)).toBe(Fragment.empty)
  })

  it('puts children in another order', () => {
    const fragment = blocks('a', 'b', 'c')
    // Index 9 is past the end and so names the last child.
    expect(fragment.swap(0, 9).toStringInner()).toBe(
      'paragraph("c"), paragraph("b"), paragraph("a")',
    )
    expect(fragment.move(2, -2).toStringInner()).toBe(
      'paragraph("c"), paragraph("a"), paragraph("b")',
    )
    expect(fragment.moveTo(1, 1)).toBe(fragment)
    expect(fragment.dropByIndex(1, 3).toStringInner()).toBe('paragraph("a")')
  })

  it('finds where another differs from it', () => {
    const a = blocks('one two', 'same')
    expect(a.findDiffStart(blocks('one\u00a0two', 'same'))).toBe(null)
    expect(a.findDiffStart(blocks('one six', 'same'))).toBe(5)
    // Before the equal last paragraphs, the first ones end at 9 and 11. One step in, at 8 and 10,
    // they share four characters at the end, which gives 4 and 6.
    expect(a.findDiffEnd(blocks('one 2 two', 'same'))).toEqual({ a: 4, b: 6 })
    expect(a.findDiffEnd(blocks('same'))).toEqual({ a: 9, b: 0 })
    // The first halves of 😀 and 😁 are the same, and so are the second ones of 😀 and 🨀.
    expect(blocks('a😀').findDiffStart(blocks('a😁'))).toBe(2)
    expect(blocks('😀a').findDiffEnd(blocks('🨀a'))).toEqual({ a: 3, b: 3 })
  })
})

describe('a slice', () => {
  const slice = new Slice(blocks('hello', 'world'), 1, 1)

  it('goes through JSON', () => {
    expect(Slice.fromJSON(testSchema, slice.toJSON())).toEqual(slice)
    expect(Slice.empty.toJSON()).toBe(null)
    expect(Slice.fromJSON(testSchema, null)).toBe(Slice.empty)
  })

  it('takes and loses content, counted from its open start', () => {
    expect(String(slice.insertAt(2, Fragment.from(text('--'))))).toBe(
      '<paragraph("he--llo"), paragraph("world")>(1,1)',
    )
    expect(String(slice.removeBetween(1, 4))).toBe('<paragraph("ho"), paragraph("world")>(1,1)')
    // The open start of 1 is added to both offsets, so 2 and 9 become 3 and 10, a range from one
    // paragraph into the other.
    expect(() => slice.removeBetween(2, 9)).toThrow('Removing non-flat range [3, 10].')
  })
})
