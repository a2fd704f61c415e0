/*
 * Checks that a change which is built but not yet applied doesn't leak into what the view shows.
 * Steps on `view.tr` already alter the state of nodes that the current document shares, such as
 * list numbers and text widths. The tests therefore draw, fail, refuse or drop in that gap, and
 * look at which document's values the nodes then hold.
 */
import { describe, expect, it, vi } from 'vitest'
import { openText } from '#office/layout/viewer/testing/open-text.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { getListText } from '#office/schema/lists/list-paragraph.ts'
import { documentJson } from '#office/schema/testing/document-of.ts'
import { editableDocumentParts } from '../document-engine.ts'

const item = (text: string) => ({
  type: 'paragraph',
  attrs: { listId: 'a' },
  content: [{ type: 'text', text }],
})

async function openList() {
  const doc = documentJson(['x', 'y', 'z'].map(item))
  const content = doc.content!.map(part =>
    part.type === 'edit_area' ? { ...part, attrs: { listMap: { a: { type: 'ol' } } } } : part,
  )
  const view = openText({ doc: { ...doc, content } }, editableDocumentParts)
  await view.nextTick()
  // Builds the change without applying it, so that each test decides what happens while it waits.
  const deleteFirst = () => {
    const first = view.doc.queryChildResolvedPos('EditArea')!.extendIndex(0).pos
    return view.tr.deleteNode(first)
  }
  return { view, deleteFirst }
}

const body = (doc: Node) => doc.childs.find(part => part.is('EditArea'))!
const numbers = (doc: Node) => body(doc).childs.map(getListText)

describe('while a change still waits, a list', () => {
  it('is drawn with the numbers of the document', async () => {
    const { view, deleteFirst } = await openList()
    const lines = () => {
      const found = view.content.querySelectorAll('.orli-o-doc-pm-page .orli-o-doc-pm-line')
      return Array.from(found, line => line.textContent.replace(/\s/g, ''))
    }
    expect(lines()).toEqual(['1.x', '2.y', '3.z'])
    const tr = deleteFirst()
    // Forces a new drawing although the document is unchanged. It must show three numbers while
    // the waiting change has only two.
    view.markAllDirty()
    view.flush()
    expect(lines()).toEqual(['1.x', '2.y', '3.z'])
    view.apply(tr)
    view.flush()
    expect(lines()).toEqual(['1.y', '2.z'])
  })

  it('has those of the change again after a drawing that failed', async () => {
    const { view, deleteFirst } = await openList()
    const tr = deleteFirst()
    const fail = () => {
      throw new Error('no drawing')
    }
    // `once` makes only the first drawing fail.
    view.addEventListener('drawProgressive', fail, { once: true })
    view.markAllDirty()
    expect(() => view.flush()).toThrow('no drawing')
    // The drawing needed the numbers of the document. Even after it threw, the nodes must hold
    // those of the change again.
    expect(numbers(tr.doc)).toEqual(['1.', '2.'])
  })
})

it('takes back all that the steps of a refused change did to the document', async () => {
  const { view, deleteFirst } = await openList()
  const widths = () => body(view.doc).childs.map(({ state }) => state?.text_rect_info)
  // A deep copy, because the state may be altered in place and would then be compared with itself.
  const before = structuredClone(widths())
  const tr = deleteFirst().setRootNodeAttrs({ page_setup: { page_type: 'a3' } })
  // The change isn't applied yet, but the wider paper already shows in the nodes of `view.doc`.
  expect(widths()).not.toEqual(before)
  // A listener that returns true refuses the change, so `apply` has to restore numbers and widths.
  view.addEventListener(
    'filterTransform',
    vi.fn(() => true),
  )
  view.apply(tr)
  expect(numbers(view.doc)).toEqual(['1.', '2.', '3.'])
  expect(widths()).toEqual(before)
})

it('takes back a change of a document whose state was still to be worked out', () => {
  // There is no `nextTick` here, so the step meets a document whose state isn't worked out yet.
  const view = openText({ doc: documentJson([item('x')]) }, editableDocumentParts)
  // Taken before the change, so that the last check looks at the node of the original document.
  const paragraph = body(view.doc).childs[0]!
  view.tr.setNodeAttrs(view.doc.queryChildResolvedPos('EditArea')!.extendIndex(0).pos, {
    headingId: '_heading0',
  })
  view.dropTransform()
  expect(paragraph.firstChild!.getState('inherited_text_marks')).toEqual([])
})
