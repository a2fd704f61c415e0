/*
 * Checks how tying comments to ranges shows up in the document: as marks on text and as attributes
 * on blocks. The steps are applied directly to a document of three paragraphs, whose positions are
 * drawn above it, with a store that knows only the comments "a" and "b".
 */
import { expect, it } from 'vitest'
import { CommentStore } from '#office/model/comments/comment-store.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { paragraph, testDocument, testSchema } from '#office/model/testing/test-schema.ts'
import { Step } from '../steps/step.ts'
import './legacy-range-steps.ts'
import { AddCommentTrackingStep, RemoveCommentTrackingStep } from './comment-tracking-steps.ts'

//  0 <p> 1 abc 4 </p> 5 <p> 6 de 8 </p> 9 <p> 10 f 11 </p> 12
const doc = testDocument(paragraph('abc'), paragraph('de'), paragraph('f'))
const store = CommentStore.fromJSON(['a', 'b'].map(id => ({ id, status: 0 })))

function apply(step: Step, root: RootNode): RootNode {
  const result = step.apply(root, store)
  if (!result.succ) throw new Error(result.reason)
  return result.doc
}

it('content carries the ids of comments on it, blocks at each end that is covered', () => {
  // From 3 to 11 the range covers "c", the whole second paragraph and the third up to its text's
  // end. So the first paragraph is covered at its end only (5 ≤ 11, but 0 < 3) and the third at
  // its start only (9 ≥ 3, but 12 > 11).
  const step = new AddCommentTrackingStep(5, ['a', 'unknown'], [3, 11])
  const tied = apply(step, doc)
  const text = (value: string) => ({
    type: 'text',
    text: value,
    marks: [{ _: 'tracking', id: ['a'] }],
  })
  expect(tied.toJSON().content).toEqual([
    {
      type: 'paragraph',
      attrs: { trackingEnd: ['a'] },
      content: [{ type: 'text', text: 'ab' }, text('c')],
    },
    {
      type: 'paragraph',
      attrs: { trackingStart: ['a'], trackingEnd: ['a'] },
      content: [text('de')],
    },
    { type: 'paragraph', attrs: { trackingStart: ['a'] }, content: [text('f')] },
  ])
  expect(step.collectTrackingRanges(tied)).toEqual([3, 11])

  // The range 6 to 8 holds just the text "de", so its paragraph gains no "b".
  const both = apply(new AddCommentTrackingStep(5, ['b'], [6, 8]), tied)
  expect(both.child(1).child(0).marks[0]?.attrs).toEqual({ id: ['a', 'b'] })
  const untied = apply(new RemoveCommentTrackingStep(5, ['a', 'b'], [0, 12]), both)
  expect(untied.toJSON()).toEqual(doc.toJSON())
  // When the store knows none of the ids, the same document object comes back.
  expect(apply(new AddCommentTrackingStep(5, ['unknown'], [3, 11]), doc)).toBe(doc)
})

it('old documents tie comments to whole nodes in their own words', () => {
  const step = Step.fromJSON(testSchema, {
    stepType: 'createCommentRange',
    id: 'a',
    ranges: [5, 6],
    applyOnNode: true,
  })
  expect(step.toJSON()).toEqual({
    stepType: 'addCommentTracking',
    operator: 0,
    ids: ['a'],
    ranges: [5, 6],
    sticky: true,
  })
  // The range 5 to 6 stands for the whole node that starts at 5, the second paragraph, however
  // long it is.
  expect(apply(step, doc).child(1).attrs).toEqual({ trackingSelf: ['a'] })
})
