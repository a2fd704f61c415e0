/*
 * Checks how `cutLongParagraphs` divides paragraphs and table rows that are too long, and what it
 * does to the attributes, notes and sections that go with them. The function changes the document
 * it is given, so the tests build a small tree, have it cut and then look at the same tree.
 * `textOf` and `textInColumn` join the pieces again, which shows that no text was lost, doubled or
 * moved. The expected numbers of pieces depend on the limits in the cutter and change with them.
 */
import { expect, it } from 'vitest'
import { markerIndent } from '#common/text/engine-measures.ts'
import type { NodeJson } from './document-json.ts'
import { cutLongParagraphs } from './long-paragraphs.ts'

const paragraph = (text: string, attrs = {}): NodeJson => ({
  type: 'paragraph',
  attrs,
  content: [{ type: 'text', text }],
})

/**
 * Wraps the blocks in the least document that can be cut. The list is read from the tree
 * afterwards, as the blocks in it are no longer those passed in.
 */
function cut(...content: NodeJson[]): NodeJson[] {
  const document: NodeJson = { type: 'doc', content: [{ type: 'edit_area', content }] }
  cutLongParagraphs(document)
  return document.content![0]!.content!
}

/**
 * Tabs, breaks and shapes add nothing here, since `join` writes an undefined text as an empty one.
 */
const textOf = ({ content = [] }: NodeJson) => content.map(({ text }) => text).join('')

it('cuts a long paragraph at spaces into several that look like one', () => {
  // 30,000 characters, which make three pieces of at most 12,000.
  const text = 'seven '.repeat(5000)
  const indents = { indentLeft: 10, indentFirst: 30 }
  const attrs = { listId: 'a', headingId: 'h', ...indents, paddingTop: 8, paddingBottom: 8 }
  const pieces = cut(paragraph('before'), paragraph(text, attrs), paragraph('after'))
  expect(pieces.map(textOf).join('')).toBe(`before${text}after`)
  expect(pieces.slice(1, -1).map(textOf)).toSatisfy((texts: string[]) =>
    texts.every(piece => piece.endsWith('seven ') && piece.length <= 12_000),
  )
  // Only the first piece keeps the list's marker. The others start where the text beside that
  // marker does, in their first line too, so both indents are the same.
  const left = 10 + markerIndent
  const besideMarker = { indentLeft: left, indentFirst: left, isLinkTarget: true }
  // Padding stays only at the outer ends, above the first piece and below the last. `goesOn` is on
  // each piece but the last, and the later ones get heading ids of their own, so that no id occurs
  // twice.
  expect(pieces.slice(1, -1).map(piece => piece.attrs)).toEqual([
    { ...attrs, paddingBottom: 0, goesOn: true },
    { ...besideMarker, headingId: 'h.1', paddingTop: 0, paddingBottom: 0, goesOn: true },
    { ...besideMarker, headingId: 'h.2', paddingTop: 0, paddingBottom: 8 },
  ])
})

it('has sections begin and end at the blocks where they did', () => {
  const columnSections = [{ block: 2, end: 3 }]
  const blocks = [paragraph('a'), paragraph('seven '.repeat(5000)), paragraph('b')]
  const sections = [{ block: 0 }, { block: 1 }, { block: 2 }]
  const document: NodeJson = {
    type: 'doc',
    content: [
      { type: 'edit_area', attrs: { columnSections }, content: blocks },
      { type: 'page_decorate', attrs: { sections } },
    ],
  }
  cutLongParagraphs(document)
  const [text, pages] = document.content!
  // The middle block becomes three, so what began at block 2 now begins at 4 and the end moves
  // from 3 to 5. The section that begins with the cut block itself stays at 1.
  expect(text!.content).toHaveLength(5)
  expect(text!.attrs).toEqual({ columnSections: [{ block: 4, end: 5 }] })
  expect(pages!.attrs).toEqual({ sections: [{ block: 0 }, { block: 1 }, { block: 4 }] })
})

it('has footnotes follow the part of a cut paragraph that refers to them', () => {
  // With 30,000 characters in three pieces, the first two places are in the first piece and 29,000
  // is in the last.
  const footnotes = [
    { at: 10, id: 'a' },
    { at: 20, id: 'b' },
    { at: 29_000, id: 'c' },
  ]
  const note = (id: string) => paragraph(`note ${id}`, { footnote: id })
  const text = paragraph('seven '.repeat(5000), { footnotes })
  // A note may also be referred to from a text box within the paragraph. It has to be found there
  // and follow the piece that holds the shape.
  const inBox = paragraph('', { footnotes: [{ at: 0, id: 'box' }] })
  text.content!.unshift({ type: 'shape', content: [{ type: 'text_box', content: [inBox] }] })
  // Note "a" has two paragraphs, which must stay together.
  const notes = ['box', 'a', 'a', 'b', 'c'].map(note)
  const blocks = cut(text, ...notes, paragraph('after'))
  // Shortens the pieces to their first word, so that the order is easy to compare.
  const order = blocks.map(block => textOf(block).replace(/^(seven ).*/, '$1'))
  expect(order).toEqual([
    ...['seven ', 'note box', 'note a', 'note a', 'note b'],
    ...['seven ', 'seven ', 'note c'],
    'after',
  ])
})

it('cuts lists of lines behind a line, and counts places in the text from where each piece begins', () => {
  const line = (index: number): NodeJson[] => [
    { type: 'text', text: `name ${index}` },
    { type: 'tab' },
    { type: 'text', text: 'place' },
    { type: 'hard_break' },
  ]
  // Counting from 1000 gives each name four digits, so every line takes 16 places: 9 for the name,
  // 1 for the tab, 5 for "place" and 1 for the break.
  const content = Array.from({ length: 1000 }, (_, index) => line(index + 1000)).flat()
  const places = { pageStarts: [0, 8000], footnotes: [{ at: 8009, id: 'a' }] }
  const pieces = cut({ type: 'paragraph', attrs: places, content })
  expect(pieces.length).toBeGreaterThan(3)
  const starts = pieces.map(({ content = [] }) => content[0]!.text)
  // A piece that began within a line would start with a tab, a break or "place".
  expect(starts).toSatisfy((texts: string[]) => texts.every(text => text.startsWith('name 1')))
  // Looks up each place in its own piece, where a tab or a break counts as one. Places still
  // counted from the start of the whole paragraph would find other text or none.
  const noted = pieces.flatMap(({ attrs = {}, content = [] }) => {
    const inlines = content.flatMap(inline => inline.text?.split('') ?? [inline.type])
    const starts = attrs.pageStarts as number[]
    const footnotes = attrs.footnotes as { at: number }[]
    return [...starts, ...footnotes.map(({ at }) => at)].map(at =>
      inlines.slice(at, at + 9).join(''),
    )
  })
  expect(noted).toEqual(['name 1000', 'name 1500', 'tabplacehard_breakna'])
})

// Length in characters isn't all that counts: narrow space, large letters and many runs each lead
// to more pieces than 6000 plain characters would need. The last two rows must remain one block
// despite half a million signs.
it.each<[what: string, node: NodeJson, count: number]>([
  ['a word without end', paragraph('x'.repeat(30_000)), 3],
  [
    'text between wide indents',
    paragraph('a '.repeat(3000), { indentLeft: 300, indentRight: 280 }),
    5,
  ],
  [
    'large letters',
    {
      type: 'paragraph',
      content: [{ type: 'text', text: 'a '.repeat(3000), marks: [{ _: 'font_size', value: 200 }] }],
    },
    3,
  ],
  [
    'many short runs',
    {
      type: 'paragraph',
      content: Array.from({ length: 6000 }, () => ({ type: 'text', text: 'a' })),
    },
    3,
  ],
  ['text turned within turned text', paragraph(`${'\u202b'.repeat(500_000)}a`), 1],
  ['marks heaped over one letter', paragraph(`a${'\u0301'.repeat(500_000)}`), 1],
])('cuts %s', (_, node, count) => {
  expect(cut(node)).toHaveLength(count)
})

it("leaves the lists of what it doesn't cut to those who go on filling them, as later slides do", () => {
  const layouts = [paragraph('of the first slide')]
  const master: NodeJson = { type: 'layout_container', content: layouts }
  // Nothing here is long enough to be cut, so `master.content` has to remain the very array that
  // `layouts` names. With a copy in its place, the slide added below would be missing.
  cutLongParagraphs({ type: 'doc', content: [master] })
  layouts.push(paragraph('of the second slide'))
  expect(master.content).toHaveLength(2)
})

it('leaves out signs without a width that only take time, also from short paragraphs', () => {
  // Of 9000 such signs in a row, 100 are left.
  const [signs] = cut(paragraph(`a${'\u200e\u200f\u00ad'.repeat(3000)}b`))
  expect(textOf(signs!)).toMatch(/^a[\u200e\u200f\u00ad]{100}b$/)
  // Here they stand in twos between letters, and all 1000 remain: it is the length of a run that
  // matters, not their number in the paragraph.
  const word = 'a\u200b\u2060b'.repeat(500)
  expect(cut(paragraph(word)).map(textOf)).toEqual([word])
})

const tableOf = (count: number, text: string): NodeJson => {
  // Makes new objects for each cell, as cutting changes them and shared ones would be changed
  // several times.
  const cell = (): NodeJson => ({
    type: 'table_cell',
    attrs: { borderTopWidth: 2 },
    content: [paragraph(text)],
  })
  const columns = Array.from({ length: count }, () => ({ width: 20 }))
  const row: NodeJson = { type: 'table_row', attrs: { height: 40 }, content: columns.map(cell) }
  return { type: 'table', attrs: { colgroup: columns }, content: [row] }
}
/**
 * Goes through all rows, so it gives the whole text of a column even after its row was divided.
 */
const textInColumn = ({ content: rows = [] }: NodeJson, column: number) =>
  rows.flatMap(({ content = [] }) => content[column]!.content!.map(textOf)).join('')

it('cuts what has many lines in a narrow column', () => {
  const text = 'a word '.repeat(500)
  const [table] = cut(tableOf(2, text))
  const [row, ...others] = table!.content!
  expect(others).toEqual([])
  // The row stays one, while the paragraph in each of its cells becomes three.
  expect(row!.content!.map(({ content }) => content!.length)).toEqual([3, 3])
  expect(textInColumn(table!, 1)).toBe(text)
})

it('divides a row that is higher than hundreds of pages into several that look like one', () => {
  const text = 'a word '.repeat(2000)
  const [table] = cut(tableOf(10, text))
  const rows = table!.content!
  expect(rows.length).toBeGreaterThan(100)
  expect(textInColumn(table!, 9)).toBe(text)
  expect(rows.every(({ attrs }) => attrs?.keep_together)).toBe(true)
  // The first, a middle and the last row: only the outer edges keep their borders, so that no line
  // shows where the row was divided. The last has no bottom width because the cell never had one.
  const lines = [rows[0]!, rows[1]!, rows.at(-1)!].map(({ content }) => content![0]!.attrs)
  expect(lines).toEqual([
    { borderTopWidth: 2, borderBottomWidth: 0 },
    { borderTopWidth: 0, borderBottomWidth: 0 },
    { borderTopWidth: 0 },
  ])
})

it('divides a high row whose texts have no spaces', () => {
  // 14,000 characters, as many as in the test before, but without a space to cut at.
  const text = '長い文章'.repeat(3500)
  const [table] = cut(tableOf(10, text))
  expect(table!.content!.length).toBeGreaterThan(100)
  expect(textInColumn(table!, 9)).toBe(text)
})

it('divides high rows once those before them fill more than a thousand pages', () => {
  const text = 'a word '.repeat(4000)
  const tables = cut(...Array.from({ length: 5 }, () => tableOf(2, text)), tableOf(2, 'a word'))
  const counts = tables.map(({ content = [] }) => content.length)
  // The first five tables are alike, yet only the fourth and fifth are divided into so many rows,
  // so what comes before a row counts as well. The short row at the end isn't, although it comes
  // after all of them.
  expect(counts.map(count => count > 100)).toEqual([false, false, false, true, true, false])
  expect(textInColumn(tables[4]!, 1)).toBe(text)
})
