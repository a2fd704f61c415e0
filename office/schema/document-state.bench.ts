/*
 * Measures how long a large document takes to load, with the plain parsing of its JSON as a
 * yardstick. The document is built once, outside the measured functions, so its making doesn't
 * count.
 */
import { bench, describe } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { documentJson, loadDocument } from './testing/document-of.ts'

const text = (value: string, ...marks: readonly string[]): NodeJson => ({
  type: 'text',
  ...(marks.length > 0 && { marks: marks.map(_ => ({ _ })) }),
  text: value,
})

/**
 * Indexes 0, 20, 40 and so on become headings, 250 in all; the rest are justified.
 */
const paragraph = (index: number): NodeJson => ({
  type: 'paragraph',
  attrs: index % 20 === 0 ? { headingId: `h${index}`, headingLevel: 1 } : { textAlign: 'justify' },
  content: [
    text(`Paragraph ${index} begins plain, `),
    text('goes on in bold ', 'strong'),
    text('and ends with a longer text, enough for another line.', 'em'),
  ],
})

const cell: NodeJson = {
  type: 'table_cell',
  content: [{ type: 'paragraph', content: [text('Cell')] }],
}
const table: NodeJson = {
  type: 'table',
  attrs: { colgroup: Array.from({ length: 5 }, () => ({ width: 100 })) },
  content: Array.from({ length: 10 }, () => ({
    type: 'table_row',
    content: Array.from({ length: 5 }, () => cell),
  })),
}

/**
 * A table follows index 49, 99 and so on. Its 50 cells hold a paragraph each, which the 5,000
 * don't include.
 */
const blocks = Array.from({ length: 5000 }, (_, index) =>
  index % 50 === 49 ? [paragraph(index), table] : [paragraph(index)],
)
const json = documentJson(blocks.flat())
const stored = JSON.stringify(json)

describe('a document of 5,000 paragraphs and 100 tables', () => {
  bench('parsed as JSON', () => {
    JSON.parse(stored)
  })
  // Each round gets the same object, so loading has to leave it as it is.
  bench('from JSON to its complete state', () => {
    loadDocument(json)
  })
})
