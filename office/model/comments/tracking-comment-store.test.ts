import { describe, expect, it } from 'vitest'
import { ReplacePosMap } from '../maps/replace-pos-map.ts'
import type { NodeJson } from '../nodes/node-json.ts'
import { testDocument } from '../testing/test-schema.ts'
import { TrackingCommentStore } from './tracking-comment-store.ts'

const text = (value: string, ...id: string[]): NodeJson => ({
  type: 'text',
  text: value,
  marks: id.length > 0 ? [{ _: 'tracking', id }] : [],
})
const block = (attrs: object, ...content: NodeJson[]): NodeJson => ({
  type: 'paragraph',
  attrs: { ...attrs },
  content,
})

//  0 <p> 1 one 4 two 7 - 8 ab 10 <image> 11 </p> 12 <p> 13 xy 15 </p> 16
const doc = testDocument(
  block(
    { trackingEnd: ['a'] },
    text('one', 'a'),
    text('two', 'a', 'b'),
    text('-'),
    text('ab', 'a'),
    { type: 'image', attrs: { trackingSelf: ['s'] } },
  ),
  block({ trackingStart: ['a'] }, text('xy', 'a')),
)
const comments = ['a', 'b', 's', 'lost'].map(id => ({ id, status: 0 }))
const store = TrackingCommentStore.from(doc, comments)
const idsOf = (found: readonly { readonly id: string }[]) => found.map(({ id }) => id).join('')

describe('the comments of a document', () => {
  it('know the content that carries their ids', () => {
    expect(
      store.getAllCommentValues().map(({ id, ranges, sticky }) => [id, ranges, sticky]),
    ).toEqual([
      ['a', [1, 7, 8, 10, 11, 15], false],
      ['b', [4, 7], false],
      ['s', [10, 11], true],
      ['lost', [], false],
    ])
    expect(TrackingCommentStore.from(doc, store)).toBe(store)
    expect(() => new TrackingCommentStore()).toThrow('doc is not initialized.')
  })

  it.each([
    ['at a place in a text', store.getCommentsAt(2), 'a'],
    ['at a border of texts', store.getCommentsAt(4), 'ab'],
    ['before that border', store.getCommentsAt(4, -1), 'a'],
    ['at the end of a block', store.getCommentsAt(11, 1), 'a'],
    ['inside a range', store.getCommentsInside(9, 13), 'as'],
    ['that fill a range', store.getCommentsFitting(4, 7), 'ab'],
    ['that go on on both sides of a range', store.getCommentsAcross(5, 6), 'ab'],
    ['that go on across a block border', store.getCommentsAcross(12, 12), 'a'],
  ])('are found %s', (_, found, expected) => {
    expect(idsOf(found)).toBe(expected)
  })

  it('keep out what is put among their content', () => {
    const typed = doc.replace(2, 2, doc.slice(7, 8))
    const mapped = store.updateDoc(typed).mapPos(ReplacePosMap.create([2, 0, 1]))
    expect(mapped.getBy('a')?.ranges).toEqual([1, 2, 3, 8, 9, 11, 12, 16])
    const emptied = store.mapPos(ReplacePosMap.create([4, 3, 0])).getBy('b', true)
    expect([emptied.ranges, emptied.isVisible]).toEqual([[], false])
  })
  it('take in what is put into a field that they are on', () => {
    //  0 <p> 1 <field> 2 xy 4 </field> 5 </p> 6
    const field = { ...text('', 'a'), type: 'field', text: undefined, content: [text('xy', 'b')] }
    const line = testDocument(block({}, field))
    const inField = TrackingCommentStore.from(line, comments.slice(0, 2))
    const rangesOf = (each: TrackingCommentStore) =>
      each.getAllCommentValues().map(({ ranges }) => ranges)
    expect(rangesOf(inField)).toEqual([
      [1, 5],
      [2, 4],
    ])
    expect(idsOf(inField.getCommentsInside(1, 5))).toBe('ab')
    expect(idsOf(inField.getCommentsBetween(1, 5))).toBe('a')
    const typed = line.replace(3, 3, doc.slice(7, 8))
    expect(rangesOf(inField.updateDoc(typed).mapPos(ReplacePosMap.create([3, 0, 1])))).toEqual([
      [1, 6],
      [2, 3, 4, 5],
    ])
  })
})
