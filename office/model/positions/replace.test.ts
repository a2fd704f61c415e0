/*
 * Checks what replacing a range does to a small document and to the tree it started from. Results
 * are mostly compared as printed trees, and by identity where nodes have to be shared. The
 * positions used with the built document count along the numbered line above its builder.
 */
import { describe, expect, it } from 'vitest'
import { AttrSpec } from '../attrs/attr-spec.ts'
import type { AttrMap } from '../attrs/attr-values.ts'
import type { NodeJson } from '../nodes/node-json.ts'
import type { RootNode } from '../nodes/root-node.ts'
import { Slice } from '../nodes/slice.ts'
import { paragraph, testDocument, testSchema } from '../testing/test-schema.ts'
import { ReplaceError } from './doc-engine-error.ts'

const quote = (...content: NodeJson[]): NodeJson => ({ type: 'quote', content })

//  0 <p> 1 hello 6 </p> 7 <quote> 8 <p> 9 ab 11 </p> 12 <p> 13 cd 15 </p> 16 </quote> 17
const build = () => testDocument(paragraph('hello'), quote(paragraph('ab'), paragraph('cd')))
/**
 * The paragraphs start at 0, 5 and 10. So the slice from 0 to 5 is one whole block, while that
 * from 2 to 8 holds "ne" and "tw" in paragraphs open on both sides.
 */
const other = testDocument(paragraph('one'), paragraph('two'), paragraph('three'))

describe('replacing a range', () => {
  it.each([
    [
      'deletes within a text',
      2,
      4,
      Slice.empty,
      'doc(paragraph("hlo"), quote(paragraph("ab"), paragraph("cd")))',
    ],
    [
      'joins what a deletion cuts open',
      10,
      14,
      Slice.empty,
      'doc(paragraph("hello"), quote(paragraph("ad")))',
    ],
    [
      'puts whole blocks between others',
      12,
      12,
      other.slice(0, 5),
      'doc(paragraph("hello"), quote(paragraph("ab"), paragraph("one"), paragraph("cd")))',
    ],
    [
      'joins the open ends of a slice',
      10,
      10,
      other.slice(2, 8),
      'doc(paragraph("hello"), quote(paragraph("ane"), paragraph("twb"), paragraph("cd")))',
    ],
    [
      'splits a block',
      3,
      3,
      new Slice([...testDocument(paragraph(), paragraph()).childs], 1, 1),
      'doc(paragraph("he"), paragraph("llo"), quote(paragraph("ab"), paragraph("cd")))',
    ],
  ])('%s', (_, from, to, slice, expected) => {
    const doc = build()
    const replaced = doc.replace(from, to, slice)
    expect(String(replaced)).toBe(expected)
    // Old and new tree share nodes, so a replacement that wrote into one would show up here.
    expect(String(doc)).toBe(String(build()))
    // What the change took out, put back where it was, gives the same document again.
    const restored = replaced.replace(from, from + slice.size, doc.slice(from, to))
    expect(restored.eq(doc)).toBe(true)
  })

  // One row for each way to fail. A slice open by 1 can't go in at 7, which has depth 0. From 3 to
  // 7 the depths are 1 and 0, with no slice to even them out. From 0 to 17 nothing is left in the
  // root. From 3 to 8 both depths are 1, but a paragraph would have to take in a quote's content.
  it.each([
    ['Inserted content deeper than insertion position', 7, 7, new Slice(other.child(0), 1, 1)],
    ['Inconsistent open depths', 3, 7, Slice.empty],
    ['Invalid content for node doc', 0, 17, Slice.empty],
    ['Cannot join quote onto paragraph', 3, 8, Slice.empty],
  ])('is refused: %s', (message, from, to, slice) => {
    expect(() => build().replace(from, to, slice)).toThrow(new ReplaceError(message))
  })

  it('gives the same root for no change, and shares what it does not touch', () => {
    const doc = build()
    expect(doc.replace(3, 3)).toBe(doc)
    // The range lies in the first paragraph, so the quote must be the very same object, not an
    // equal one.
    expect(doc.replace(2, 4).child(1)).toBe(doc.child(1))
  })

  it('leaves no node of the new tree due for an update', () => {
    const replaced = build().replace(10, 14, other.slice(2, 8))
    const ranks: number[] = [replaced.state_rank]
    replaced.descendants(node => void ranks.push(node.state_rank))
    expect(new Set(ranks)).toEqual(new Set([0]))
  })

  it('only marks the result when it is a simple one', () => {
    const doc = build()
    // Here the positions count from the start of the quote's content, so 1 to 3 is the text "ab".
    // The quote is no root, and its copy keeps rank 3, where replacing in a root ends at 0.
    const replaced = doc.child(1).replace(1, 3)
    expect(String(replaced)).toBe('quote(paragraph, paragraph("cd"))')
    expect([replaced.state_rank, doc.child(1).state_rank]).toEqual([3, 3])
  })
})

it('takes attributes of the end of a block from the right side of a join', () => {
  const schema = testSchema.copy({
    nodes: {
      paragraph: {
        type: Paragraph =>
          class extends Paragraph {
            override get attrs(): AttrMap {
              return { ...super.attrs, below: AttrSpec.createOptional({ backward: true }) }
            }
          },
      },
    },
  })
  const block = (text: string, align: string, below: number): NodeJson =>
    paragraph(text, { align, below })
  const doc = schema.nodeFromJSON({
    type: 'doc',
    content: [block('ab', 'left', 1), block('cd', 'center', 2)],
  }) as RootNode
  // The range runs from behind "a" to behind "c". The left paragraph stays and keeps its own
  // align, while below is marked as backward and comes from the right one.
  const joined = doc.updateState().replace(2, 6)
  expect(joined.child(0).attrs).toEqual({ align: 'left', below: 2 })
})

it('changes the attributes of the root', () => {
  const doc = build()
  const changed = doc.replaceRootAttrs({ type: 'letter' })
  expect(changed.getAttrValue('type')).toBe('letter')
  // The new root is up to date at once; the old one keeps the rank it had.
  expect([changed.state_rank, doc.state_rank]).toEqual([0, 3])
})
