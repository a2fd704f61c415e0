/*
 * Draws a three-item list in the real engine and compares the text of its lines before and after a
 * deletion is applied, to show that numbers follow the applied document.
 */
import { expect, it, onTestFinished } from 'vitest'
import '#office/layout/viewer/document-entry.ts'
import { documentJson } from '../testing/document-of.ts'

const item = (text: string) => ({
  type: 'paragraph',
  attrs: { listId: 'a' },
  content: [{ type: 'text', text }],
})

it('numbers a list as the document has it, while a change of it still waits', async () => {
  const doc = documentJson(['x', 'y', 'z'].map(item))
  const content = doc.content!.map(part =>
    part.type === 'edit_area' ? { ...part, attrs: { listMap: { a: { type: 'ol' } } } } : part,
  )
  const view = globalThis.Vellumra.createDocEngine({
    place: document.body,
    doc: { ...doc, content },
  })
  onTestFinished(() => {
    view.destroy()
    view.wrapper.remove()
  })
  await view.nextTick()
  const lines = () => {
    const found = view.content.querySelectorAll('.orli-o-doc-pm-page .orli-o-doc-pm-line')
    // Whitespace goes, so that the marker and text of an item compare as one string such as "1.x".
    return Array.from(found, line => line.textContent.replace(/\s/g, ''))
  }
  expect(lines()).toEqual(['1.x', '2.y', '3.z'])

  const first = view.doc.queryChildResolvedPos('EditArea')!.extendIndex(0).pos
  const { tr } = view
  tr.deleteNode(first)
  // The deletion is so far only in `tr`. Marking everything dirty asks for a redraw in which a
  // number taken from the pending change would show.
  view.markAllDirty()
  view.flush()
  expect(lines()).toEqual(['1.x', '2.y', '3.z'])
  view.apply(tr)
  view.flush()
  expect(lines()).toEqual(['1.y', '2.z'])
})
