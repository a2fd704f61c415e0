/*
 * Replaces ranges of a two-paragraph body with bare text and checks which blocks result.
 */
import { expect, it } from 'vitest'
import { Transform } from '#office/editing/transforms/transform.ts'
import { CommentStore } from '#office/model/comments/comment-store.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import { documentSchema } from './spec/document.ts'
import { documentOf } from './testing/document-of.ts'

const paragraph = (text: string) => ({ type: 'paragraph', content: [{ type: 'text', text }] })

// Positions count from the start of the body: 0 <p> 1 ab 3 </p> 4 <p> 5 cd 7 </p> 8
it.each([
  ['between two paragraphs', 4, 4, ['ab', 'XY', 'cd']],
  ['over a whole one', 0, 4, ['XY', 'cd']],
  ['from there into the next one', 4, 6, ['ab', 'XYd']],
])('gets a paragraph %s', (_place, from, to, expected) => {
  const doc = documentOf(paragraph('ab'), paragraph('cd'))
  // The 1 steps over the opening of the edit area, so that offset 0 is just before the first
  // paragraph.
  const start = doc.queryChildResolvedPos('EditArea')!.pos + 1
  const tr = new Transform(doc, new CommentStore())
  const text = Slice.from(documentSchema.text('XY'))
  // In the last case, 4 to 6 covers the opening of the second paragraph and "c", so "d" stays and
  // joins the new text as "XYd".
  tr.step(tr.getReplaceStep(start + from, start + to, text)!)
  const blocks = tr.doc.queryChildNode('EditArea')!.getContent()
  expect(blocks.map(block => block.textDescendants())).toEqual(expected)
})
