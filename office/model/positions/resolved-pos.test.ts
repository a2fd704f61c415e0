/*
 * Checks resolved positions: what they know of the nodes around them, how they move, how they
 * compare across trees and which marks they give to text. Most tests share one document, whose
 * positions are numbered in the line above it, so a test that changes its state has to undo that.
 * The marks have a document of their own.
 */
import { describe, expect, it } from 'vitest'
import { paragraph, testDocument, testSchema } from '../testing/test-schema.ts'
import { ResolvedPos } from './resolved-pos.ts'

const quote = (...content: ReturnType<typeof paragraph>[]) => ({ type: 'quote', content })

//  0 <p> 1 hello 6 </p> 7 <quote> 8 <p> 9 ab 11 </p> 12 <p> 13 </p> 14 </quote> 15
const doc = testDocument(paragraph('hello'), quote(paragraph('ab'), paragraph()))

describe('a resolved position', () => {
  it('knows the nodes around it', () => {
    const $pos = doc.resolve(10)
    expect(String($pos)).toBe('quote_1/paragraph_0:1')
    expect($pos.depth).toBe(2)
    // The last index is that of the text in its paragraph; the ones before it lead from the root
    // to the quote and on to the paragraph.
    expect([0, 1, 2].map(depth => $pos.index(depth))).toEqual([1, 0, 0])
    expect([0, 1, 2].map(depth => $pos.start(depth))).toEqual([0, 8, 9])
    expect([0, 1, 2].map(depth => $pos.end(depth))).toEqual([15, 14, 11])
    // Depth -1 counts up from 2, so it means the quote at depth 1, which reaches from 7 to 15.
    expect([-1, 2].map(depth => [$pos.before(depth), $pos.after(depth)])).toEqual([
      [7, 15],
      [8, 12],
    ])
    expect($pos.node(-1).name).toBe('quote')
    // The position divides the text at index 0, so the first child wholly behind it would be at 1.
    expect($pos.indexAfter()).toBe(1)
  })

  it('tells what starts there and what is on both sides', () => {
    const $boundary = doc.resolve(7)
    expect($boundary.self?.name).toBe('quote')
    expect($boundary.node($boundary.depth + 1)).toBe($boundary.self)
    // Depth 1 is one more than the position's own, so it stands for the quote that starts here,
    // and both sides give 7 rather than 7 and 15.
    expect([$boundary.before(1), $boundary.after(1)]).toEqual([7, 7])
    expect($boundary.nodeBefore?.name).toBe('paragraph')
    expect(doc.resolve(15).self).toBeNull()

    const $inText = doc.resolve(3)
    expect($inText.innerOffset).toBe(2)
    expect($inText.self).toBeNull()
    expect(String($inText.nodeBefore)).toBe('"he"')
    expect(String($inText.nodeAfter)).toBe('"llo"')
  })

  it('finds the kinds of nodes around it', () => {
    const $pos = doc.resolve(10)
    expect($pos.findDepth('isTextblock')).toBe(2)
    expect($pos.findData('quote')).toMatchObject({ depth: 1, pos: 7 })
    // The search goes outwards and meets the paragraph, a textblock, before it gets to the quote.
    expect($pos.findDepth('quote', { stopAt: 'Textblock' })).toBeNaN()
    expect($pos.findDepth('Block', { reversed: true })).toBe(1)
    // The root is around every position, but the search ends at depth 1.
    expect($pos.exists('RootType')).toBe(false)
    expect([doc.resolve(12).findPos('paragraph'), $pos.findPos('table')]).toEqual([12, -1])
    // The paragraph that starts here isn't around the position.
    expect(doc.resolve(12).findIndex('Block')).toBe(1)
  })

  it.each([
    ['plusOne over a node', 0, ($pos: ResolvedPos) => $pos.plusOne(), 7],
    ['plusOne to the end of a text', 3, $pos => $pos.plusOne(), 6],
    ['plusOne at the end', 6, $pos => $pos.plusOne(), 6],
    ['minusOne over a node', 15, $pos => $pos.minusOne(), 7],
    ['minusOne to the start of a text', 3, $pos => $pos.minusOne(), 1],
    ['shrink to a depth', 10, $pos => $pos.shrink(0), 7],
    ['shrink behind the node', 10, $pos => $pos.shrink(1, true), 12],
    ['shrink behind the text that it is in', 10, $pos => $pos.shrink(2, true), 11],
    ['shrink around a kind', 10, $pos => $pos.shrink('quote'), 7],
    ['toSibling', 10, $pos => $pos.shrink(1).toSibling(1), 12],
    ['toEnd', 8, $pos => $pos.toEnd(), 14],
    ['lift forwards', 13, $pos => $pos.lift(1), 14],
    ['lift backwards', 9, $pos => $pos.lift(-1), 8],
    ['extend', 7, $pos => $pos.extend(2), 10],
    ['extendIndex', 7, $pos => $pos.extendIndex([0, 1]), 11],
  ] as [string, number, ($pos: ResolvedPos) => ResolvedPos, number][])(
    'moves by %s as if it were resolved there',
    (_, pos, move, expected) => {
      // Two examples: shrinking from 10 to depth 1 and behind the node takes the paragraph's
      // start, 8, plus its size, 4, which gives 12. Extending from 7 by the indexes 0 and 1 enters
      // the quote, then its first paragraph, and stops behind the text at 11.
      const $moved = move(doc.resolve(pos))
      expect($moved.pos).toBe(expected)
      // Moves derive their path from the old one instead of walking down from the root. The
      // position alone could be right while the path is wrong, and then depths, nodes and indexes
      // would be wrong too.
      expect($moved.path).toEqual(ResolvedPos.resolve(doc, expected).path)
    },
  )

  it('finds what two positions have in common', () => {
    expect(doc.resolveCommon(9, 11)?.pos).toBe(8)
    // The two lie in different paragraphs of the quote, so the result is the position before the
    // quote, 7, where the quote starts.
    expect(doc.resolveCommon(9, 13)?.self?.name).toBe('quote')
    expect(doc.resolveCommon(3, 9)).toBeNull()
    // 7 lies in the root, directly before the quote, so the quote doesn't count as containing it.
    expect(doc.resolve(7).commonDepth(doc.resolve(9))).toBe(0)
    // The ends are given in reverse and get swapped. The search then starts above the paragraph
    // around 10, and the quote, which ends at 14, is the first node to reach as far as 13.
    expect(doc.resolve(13).blockRange(doc.resolve(10))).toMatchObject({ depth: 1 })
  })

  it('refuses places that are not there', () => {
    const image = testSchema.node('image')
    expect(() => doc.resolve(16)).toThrow('Offset 16 out of range [0, 15].')
    expect(() => image.resolve(0)).toThrow('Leaf node image could not be resolved.')
    // The first paragraph has one child, the text. Index 1 is still allowed, as the place behind
    // it; 2 is not.
    expect(() => doc.resolveIndex([0, 2])).toThrow(
      'Index 2 out of range [0, 1] in node paragraph}.',
    )
    expect(() => doc.resolveIndex([])).toThrow('empty index array on empty path')
    // 7 has the root as its parent, and siblings are reached by way of the depth above, which is
    // -1 here.
    expect(() => doc.resolve(7).toSibling(0)).toThrow(
      'Depth matching predicate [-1] is out of range.',
    )
    expect(() => doc.resolve(6).extend(0)).toThrow('no node at given position 6 for extending')
    expect(() => doc.resolve(3).before(0)).toThrow('no position before the top-level node')
  })

  it('stays the same object while it is among the last six', () => {
    const fresh = testDocument(paragraph('hello'))
    const $pos = fresh.resolve(1)
    // Together with 1 these fill the six places of the cache.
    for (const pos of [2, 3, 4, 5, 6]) fresh.resolve(pos)
    expect(fresh.resolve(1)).toBe($pos)
    // The seventh position takes the place of the oldest. Finding 1 again just before didn't make
    // it any newer, so it is the one that goes.
    fresh.resolve(7)
    expect(fresh.resolve(1)).not.toBe($pos)
    // Positions are kept by tree, not by content: an equal document has its own.
    expect(testDocument(paragraph('hello')).resolve(2)).not.toBe(fresh.resolve(2))
  })

  it('is recognised after a change around it by the elements that show the rebuilt nodes', () => {
    // Without the first paragraph, which takes up 7, the place that was 10 is now 3. The root is
    // new, but the paragraph around the position is the same object.
    const changed = doc.replace(0, 7)
    const $before = doc.resolve(10)
    const $after = changed.resolve(3)
    expect($after.eq($before)).toBe(false)
    const element = document.createElement('div')
    doc.setDOM(element)
    changed.setDOM(element)
    // The roots differ but share an element, so the comparison goes on inwards until it meets a
    // node that both trees have.
    expect($after.eqChanged($before)).toBe(true)
    changed.setDOM(document.createElement('div'))
    expect($after.eqChanged($before)).toBe(false)
    // The paragraph itself is the same; loosely, that is enough.
    expect($after.eqChangedLoose($before)).toBe(true)
    // Same paragraph, but 9 is at its start and the other position one character further in.
    expect($after.eqChangedLoose(doc.resolve(9))).toBe(false)
    // The document is shared with the other tests, so the element must not stay on it.
    doc.setDOM(null)
  })
})

describe('the marks at a position', () => {
  const strong = { marks: [{ _: 'strong' }] }
  const link = { marks: [{ _: 'link', value: 'https://a.example/' }] }
  // The texts meet at 3, 5 and 7, and the empty paragraph's content is at 11.
  const marked = testDocument(
    {
      type: 'paragraph',
      content: [
        { type: 'text', text: 'ab', ...strong },
        { type: 'text', text: 'cd' },
        { type: 'text', text: 'ef', ...link },
        { type: 'text', text: 'gh' },
      ],
    },
    { type: 'paragraph', attrs: { textMarks: [{ _: 'strong' }] } },
  )
  const names = (pos: number, options?: Parameters<ResolvedPos['getMarks']>[0]) =>
    marked.marksAt(pos, options).map(mark => mark.name)

  it('are those of the text before it, or after it when asked', () => {
    // At 1 there is no text before the position, so the one behind it counts. At 5 the unmarked
    // "cd" comes before the link, so the link isn't taken up.
    expect([names(1), names(2), names(3), names(5)]).toEqual([
      ['strong'],
      ['strong'],
      ['strong'],
      [],
    ])
    expect(names(3, { bias: 1 })).toEqual([])
  })

  it('leave out a link that ends there', () => {
    expect(names(7)).toEqual([])
    // The marks of the text before 7 as they are, without the look at the other side that drops
    // the link.
    expect(names(7, { usePureNodeMarks: true })).toEqual(['link'])
  })

  it('are the text style of an empty block', () => {
    expect(names(11)).toEqual(['strong'])
    // 0 lies in the root, which is no textblock, so there are no marks to give.
    expect(names(0)).toEqual([])
  })
})
