/*
 * Checks how ids of comments combine in the marks of a text, and how those on blocks get into
 * JSON, clipboard copies and rendered attributes. The tests of blocks share one document, a
 * paragraph within a quote, both with ids at their start and end.
 */
import { describe, expect, it } from 'vitest'
import { paragraph, testDocument, testSchema } from '../testing/test-schema.ts'

const tracking = (...id: string[]) => testSchema.mark('tracking', { id })

describe('the ids of comments on a text', () => {
  const marks = [tracking('a', 'b')]

  it('are added up and taken away', () => {
    expect(tracking('b', 'c').addToSet(marks)).toEqual([tracking('a', 'b', 'c')])
    // With no new id, the very same set comes back, not merely an equal one.
    expect(tracking('b').addToSet(marks)).toBe(marks)
    expect(tracking('a').removeFromSet(marks)).toEqual([tracking('b')])
    expect(tracking('a', 'b', 'c').removeFromSet(marks)).toEqual([])
    expect(tracking('b', 'a').eq(marks[0]!)).toBe(true)
  })
})

describe('comments on blocks', () => {
  const block = {
    type: 'paragraph',
    attrs: { trackingStart: ['a', 'b'], trackingEnd: ['b', 'c'] },
    content: [{ type: 'text', text: 'x', marks: [{ _: 'tracking', id: ['a'] }] }],
  }
  const root = testDocument({
    type: 'quote',
    attrs: { trackingStart: 'a b', trackingEnd: ['b'] },
    content: [block],
  })
  const quote = root.child(0)

  it('stay in the document, and leave its copies unless they are wanted there', () => {
    expect(quote.child(0).toJSON()).toEqual(block)
    expect(quote.child(0).toJSON({ target: 'clipboard', preserveTrackings: true })).toEqual(block)
    // The copy loses the mark on the text as well as the attributes of the block.
    expect(quote.child(0).toJSON({ target: 'clipboard' })).toEqual(paragraph('x'))
  })

  it('are none in an empty attribute', () => {
    const empty = testDocument({ type: 'paragraph', attrs: { trackingStart: '' } })
    expect(empty.child(0).toJSON()).toEqual(paragraph())
  })

  it('show on the element of a block that they cover', () => {
    const ids = (node: typeof quote) =>
      node.type.renderAttrs(null, node, { target: 'viewer' })['data-orli-comment']
    // Both results match the ids at the end: a, which stands only at the start, is left out.
    expect(ids(quote)).toBe('b')
    expect(ids(quote.child(0))).toBe('b c')
    expect(ids(testDocument(paragraph()).child(0))).toBe(undefined)
  })
})
