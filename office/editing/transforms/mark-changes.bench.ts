/*
 * Times how long it takes to make all text of a document bold with tracking on, for two lengths,
 * so that growth faster than the text shows. Both documents are built once, outside the measured
 * function.
 */
import { bench, describe } from 'vitest'
import { TrackingCommentStore } from '#office/model/comments/tracking-comment-store.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { documentOf } from '#office/schema/testing/document-of.ts'
import { RevisionTransform } from './revision-transform.ts'
import '../operations.ts'

/** Every other paragraph has a bold word already. */
const textOf = (count: number) =>
  documentOf(
    ...Array.from({ length: count }, (_, index) => ({
      type: 'paragraph',
      content: [
        { type: 'text', text: `Paragraph ${index} goes on ` },
        { type: 'text', text: 'in bold', marks: index % 2 ? [{ _: 'strong' }] : [] },
        { type: 'text', text: ' and ends.' },
      ],
    })),
  )

function makeBold(doc: RootNode): void {
  const tr = new RevisionTransform(doc, TrackingCommentStore.fromJSON([], doc))
  tr.setTracking(true)
  // One past the start of the node, thus at the start of its content.
  const from = doc.queryChildOffset('EditArea') + 1
  tr.addMarks(
    from,
    from + doc.queryChildNode('EditArea')!.getContentSize(),
    tr.schema.mark('strong'),
  )
  // Each run starts from the same `doc`, so the nodes need their derived state back before the
  // next one.
  tr.restoreBaseState()
}

// Takes a time that grows with the text, and well below a second for the longer one.
describe('all text made bold', () => {
  const [short, long] = [textOf(400), textOf(4000)]
  bench('of 400 paragraphs', () => makeBold(short))
  bench('of 4,000 paragraphs', () => makeBold(long))
})
