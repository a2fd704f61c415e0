/*
 * Checks `fitSlice` by putting its result into a small document and comparing the printed outcome,
 * and checks that `mapSliceInlineNodes` keeps a slice's open sides while its texts grow. The
 * slices are mostly cut from a second document, `source`, so the positions in the cases refer to
 * two different documents: `from` and `to` to `doc`, those in `source.slice` to `source`.
 */
import { describe, expect, it } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { paragraph, testDocument, testSchema } from '#office/model/testing/test-schema.ts'
import { fitSlice } from './fit-slice.ts'
import { mapSliceInlineNodes } from './map-slice-inline-nodes.ts'

const holding =
  (type: string) =>
  (...content: NodeJson[]): NodeJson => ({ type, content })
const quote = holding('quote')
const cell = (text: string) => holding('table_cell')(paragraph(text))
const table = (...cells: NodeJson[]) => holding('table')(holding('table_row')(...cells))

//  0 <p> 1 ab 3 </p> 4 <quote> 5 <p> 6 cd 8 </p> 9 </quote> 10
const doc = testDocument(paragraph('ab'), quote(paragraph('cd')))
/**
 * The first two blocks have the same positions as in `doc`: 1 to 2 is the text "1", 4 to 10 the
 * whole quote, and 2 to 7 runs from "2" to "3", open by one level on the left and two on the
 * right.
 */
const source = testDocument(paragraph('12'), quote(paragraph('34')), table(cell('5'), cell('6')))

describe('content put between two positions', () => {
  it.each([
    ['nothing in a text', 2, 3, Slice.empty, 'doc(paragraph("a"), quote(paragraph("cd")))'],
    ['text', 2, 2, source.slice(1, 2), 'doc(paragraph("a1b"), quote(paragraph("cd")))'],
    [
      'a block in a text, which it splits',
      2,
      2,
      source.slice(4, 10),
      'doc(paragraph("a"), quote(paragraph("34")), paragraph("b"), quote(paragraph("cd")))',
    ],
    [
      'the ends of two blocks',
      2,
      7,
      source.slice(2, 7),
      'doc(paragraph("a2"), quote(paragraph("3d")))',
    ],
    [
      'a table cell, with a table around it',
      4,
      4,
      new Slice(source.queryNode('table_cell')),
      'doc(paragraph("ab"), table(table_row(table_cell(paragraph("5")))), quote(paragraph("cd")))',
    ],
  ])('%s', (_, from, to, slice, expected) => {
    const fitted = fitSlice(doc, from, to, slice)
    // A refused fit stays null and so fails against the expected string, instead of throwing in
    // `replace`.
    expect(fitted && String(doc.replace(from, to, fitted))).toBe(expected)
  })

  // Both positions lie in the first paragraph, one level deep. `fitSlice` peels off that shared
  // paragraph, which leaves an empty, closed slice.
  it('is closed on both sides where it stays in one block', () => {
    expect(fitSlice(doc, 1, 2)).toMatchObject({ openLeft: 0, openRight: 0, size: 0 })
  })

  it('is refused where what follows could not stay', () => {
    const schema = testSchema.copy({ nodes: { doc: { content: 'quote? paragraph+' } } })
    // The empty quote takes positions 0 to 2. A second quote at 0 would push the first to where
    // only paragraphs may follow, while another paragraph at 2 is allowed.
    const titled = schema.nodeFromJSON({ type: 'doc', content: [quote(), paragraph()] })
    expect(fitSlice(titled, 0, 0, Slice.from(titled.child(0)))).toBe(null)
    expect(fitSlice(titled, 2, 2, Slice.from(titled.child(1)))).not.toBe(null)
  })
})

it('other inline nodes take the place of those in a slice', () => {
  const slice = mapSliceInlineNodes(source.slice(2, 7), (node, parent, index) =>
    testSchema.text(`${parent?.name} ${index}: ${node}`),
  )
  expect(String(slice)).toBe(
    String.raw`<paragraph("paragraph 0: \"2\""), quote(paragraph("paragraph 0: \"3\""))>(1,2)`,
  )
})
