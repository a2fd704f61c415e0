/*
 * Deletes random blocks from a document with footnotes and checks after each change that its pages
 * equal those of the same document opened from its JSON. This compares pages that were updated
 * step by step with pages filled from nothing. The draws are seeded, so a failing run can be
 * repeated.
 */
import { expect, it } from 'vitest'
import { createRemainderDraw, type Draw } from '#common/testing/seeded-draw.ts'
import { DeleteNodeStep } from '#office/editing/steps/node-steps.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { loadDocument } from '#office/schema/testing/document-of.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { openView } from '#office/view/testing/test-view.ts'
import { openPages, pagePlugins, paragraph } from '../testing/paginated-view.ts'

const lines = (text: string, count: number) =>
  Array.from({ length: count }, (_, index) => `${text}.${index};`).join('\n')

/** A paragraph, and in one of two cases a footnote, which may be long. */
function blocksOf(id: string, random: Draw): NodeJson[] {
  const text = lines(id, 1 + random(12))
  if (random(2) === 0) return [paragraph(text)]
  const footnotes = [{ at: random(text.length), id }]
  // A draw of 0 from four allows up to 60 lines, more than one page holds; otherwise at most 5.
  const length = 1 + random(random(4) ? 5 : 60)
  return [paragraph(text, { footnotes }), paragraph(lines(`n${id}`, length), { footnote: id })]
}

function pagesOf({ content }: EditorView): (string | null)[] {
  return Array.from(content.querySelectorAll('.orli-o-doc-pm-page'), page => page.textContent)
}

it.each([0, 22, 30])('has the pages of a text that is opened anew after each change (%i)', seed => {
  const random = createRemainderDraw(seed * 7919 + 1)
  const ids = Array.from({ length: 30 }, (_, index) => String(index))
  const view = openPages(...ids.flatMap(id => blocksOf(id, random)))
  view.flush()
  for (let change = 0; change < 5; change++) {
    // Asked anew for each change, as the step before has changed the offsets and the number of
    // blocks.
    const { offset, node } = view.doc.query('/edit_area', true)!
    // One past the offset is the inside of the edit area; adding the sizes of the blocks before
    // gives the start of the block to delete. It may be a footnote, or a paragraph whose footnote
    // then stays behind.
    let pos = offset + 1
    for (const block of node.getContent().slice(0, random(node.childCount))) pos += block.nodeSize
    view.apply(view.tr.step(new DeleteNodeStep(pos)))
    view.flush()
    const fresh = openView({ doc: loadDocument(view.doc.toJSON()), plugins: pagePlugins })
    fresh.flush()
    expect(pagesOf(view)).toEqual(pagesOf(fresh))
  }
})
