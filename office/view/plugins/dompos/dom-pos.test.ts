/*
 * Opens small documents in a view and compares what its `dompos` plugin answers with values known
 * beforehand: positions to places in the page and back, points to positions, ranges to parts of
 * lines, and heights above blocks. Each test opens a view of its own through `openDocument`, so
 * they share only constant JSON. The expected offsets and the count follow from the lengths of the
 * texts and from where lines wrap, so changing a text changes them.
 */
import { expect, it } from 'vitest'
import { editableDocumentParts } from '#office/editing/document-engine.ts'
import { openText } from '#office/layout/viewer/testing/open-text.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { documentJson } from '#office/schema/testing/document-of.ts'
import { exampleDocument } from '#office/schema/testing/example-document.ts'

async function openDocument(doc: NodeJson) {
  const view = openText({ doc }, editableDocumentParts)
  // The tests look up places in the page straight after opening, and `DOMFromPos` throws a
  // RangeError while the page shows another document than the view holds.
  await view.nextTick()
  return { view, dompos: view.getPlugin('dompos')! }
}

/**
 * An empty string gives a paragraph without children, not an empty text node; the blank cells of
 * `mergedTable` rely on this.
 */
const paragraph = (text: string): NodeJson => ({
  type: 'paragraph',
  content: text ? [{ type: 'text', text }] : [],
})

it('finds every position of a document in the page and back', async () => {
  const { view, dompos } = await openDocument(exampleDocument)
  // The bound is inclusive because the end of the content is a position too.
  for (let pos = 0; pos <= view.doc.getContentSize(); pos++) {
    const { node, offset } = dompos.DOMFromPos(pos)!
    expect(dompos.posFromDOM(node, offset)?.pos).toBe(pos)
  }
})

/** One cell of the first column covers both rows, one of the second row both of its columns. */
const mergedTable: NodeJson = {
  type: 'table',
  attrs: { align: 'center', colgroup: [{ width: 80 }, { width: 90 }, { width: 100 }] },
  content: [
    [['a1/a2/a3', { rowspan: 2 }], ['b1'], ['c1']],
    [[''], ['b2', { colspan: 2 }], ['']],
  ].map(cells => ({
    type: 'table_row',
    attrs: { height: 40 },
    content: cells.map(([text, attrs]) => ({
      type: 'table_cell',
      attrs: { verticalAlign: 'top', ...(attrs as object) },
      content: (text as string).split('/').map(paragraph),
    })),
  })),
}

/** Their rows are higher than the text. */
const alignedTable: NodeJson = {
  type: 'table',
  attrs: { colgroup: [{ width: 80 }, { width: 90 }, { width: 100 }] },
  content: [
    {
      type: 'table_row',
      attrs: { height: 120 },
      content: ['top', 'middle', 'bottom'].map(verticalAlign => ({
        type: 'table_cell',
        attrs: { verticalAlign },
        content: ['x', verticalAlign, 'y'].map(paragraph),
      })),
    },
  ],
}

it('finds the text under a point, on every page, in every kind of cell and in footnotes', async () => {
  const { view, dompos } = await openDocument(
    documentJson([
      paragraph('first line '.repeat(30)),
      mergedTable,
      { type: 'page_break' },
      { ...paragraph('second page'), attrs: { footnotes: [{ at: 0, id: '1' }] } },
      { ...paragraph('note'), attrs: { footnote: '1' } },
      alignedTable,
      ...Array.from({ length: 4 }, () => ({ type: 'page_break' })),
      paragraph('sixth page'),
      paragraph('end'),
    ]),
  )
  const $body = view.doc.queryChildResolvedPos('EditArea')!
  // Misses are gathered instead of asserted one by one, so a failure lists each wrong position
  // with what was found there.
  const missed: string[] = []
  let count = 0
  $body.self!.descendants(
    (node, start) => {
      if (!node.isText) return
      for (let pos = start; pos < start + node.nodeSize; pos++) {
        // A space at the end of a line takes no room.
        if (node.textDescendants()[pos - start] === ' ') continue
        const { left, top, bottom } = dompos.coordsAtPos(pos)!
        // One pixel right of the caret and halfway down it lies within the character, nearer to
        // its start than to its end unless it is very narrow. Both calls use the browser's
        // coordinates. Without a hint, page and cell must be found from the point alone.
        const hit = dompos.posAtCoordsInside({ x: left + 1, y: (top + bottom) / 2 }, $body)
        if (hit?.pos !== pos) missed.push(`${pos} ${view.doc.resolve(pos)}: ${hit?.pos}`)
        count++
      }
    },
    { start: $body.pos + 1 },
  )
  // The count proves that the walk reached all the text. Without spaces that is 270 letters in the
  // first paragraph, 12 in the merged table, 10 and 4 in the second page and its note, 21 in the
  // aligned table, then 9 and 3: 329.
  expect([missed, count]).toEqual([[], 329])
})

/**
 * 4 × 21 = 84 characters, of which three groups, 63 with their spaces, fit on the first line and
 * 21 go to the second.
 */
const twoLines = paragraph(`${'a'.repeat(20)} `.repeat(4))

it('keeps the sides of a border between blocks apart', async () => {
  const { view, dompos } = await openDocument(documentJson([paragraph('ab'), paragraph('cd')]))
  const body = view.doc.queryChildNode('EditArea')!
  const [first, second] = body.getContent().map(node => node.dom!)
  // Each paragraph takes 4 positions, two for its letters and two for its edges, so offset 4 is
  // the border between them.
  const before = dompos.DOMFromOffset(body.dom!, 4, { bias: -1 })
  expect([first!.contains(before.node), before.node.textContent]).toEqual([true, 'ab'])
  const after = dompos.DOMFromOffset(body.dom!, 4)
  expect(after.node.childNodes[after.offset]).toBe(second)
})

// Offset 63 is both the end of the first line and the start of the second. With the usual bias a
// range from there skips the first line, and 70 becomes 70 − 63 = 7. A `startBias` of −1 keeps the
// first line as [63, 63], while the unchanged `endBias` still lets in the second as [0, 0].
it.each([
  [
    'all of it',
    0,
    84,
    {},
    [
      [0, 63],
      [0, 21],
    ],
  ],
  ['a range that starts where a line ends', 63, 70, {}, [[0, 7]]],
  [
    'a caret there that belongs to the line before',
    63,
    63,
    { startBias: -1 },
    [
      [63, 63],
      [0, 0],
    ],
  ],
  ['the first line only', 0, 84, { inlineRangeMode: 'firstline' }, [[0, 63]]],
] as const)('covers lines: %s', async (_name, from, to, options, expected) => {
  const { view, dompos } = await openDocument(documentJson([twoLines]))
  const ranges = dompos.findInlineRanges(view.doc.queryChildNode('EditArea')!.child(0), from, to, {
    ...options,
  })!
  expect(ranges.map(({ startOffset, endOffset }) => [startOffset, endOffset])).toEqual(expected)
})

it('puts a band as high as the font around text, and knows what is above a block', async () => {
  const { view, dompos } = await openDocument(documentJson([twoLines, paragraph('b')]))
  const body = view.doc.queryChildNode('EditArea')!
  const [overlay] = dompos.computeInlineOverlays(body.child(1), 0, 1, { inlineHeightMode: 'text' })!
  const { top, bottom } = overlay!.rect
  expect(bottom - top).toBe(14)
  const page = view.content.querySelector('.orli-o-doc-pm-page')!
  const above = body.child(0).dom!.getBoundingClientRect().height
  // `computeTopInside` adds up heights that layout stored, while `above` is measured by the
  // browser, hence a tolerance of half a pixel.
  expect(dompos.computeTopInside(body.child(1), page)).toBeCloseTo(above, 0)
  // The other way round the page isn't inside the paragraph, which gives NaN rather than 0 or a
  // negative offset.
  expect(dompos.computeTopInside(page, body.child(1))).toBeNaN()
})
