import { expect, it, onTestFinished } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { oldDocument, paragraph } from '#office/schema/migration/testing/old-document.ts'
import { exampleDocument } from '#office/schema/testing/example-document.ts'
import { replaceText } from '#office/view/testing/test-view.ts'
import './document-engine.ts'

async function openDocument(doc: NodeJson) {
  const view = globalThis.Vellumra.createDocEngine({ place: document.body, doc })
  onTestFinished(() => {
    view.destroy()
    view.wrapper.remove()
  })
  await view.nextTick()
  return view
}

it('opens documents of older versions as they are', async () => {
  const view = await openDocument(oldDocument(9, [paragraph('old')]))
  expect(view.content.textContent).toContain('old')
})

it('shows a changed header on every page', async () => {
  const view = await openDocument(exampleDocument)
  let at = 0
  view.doc.descendants((node, pos) => {
    if (node.isText && node.textDescendants() === 'Draft') at = pos
  })
  replaceText(view, at, at + 5, 'Final')
  await view.nextTick()
  const headers = view.content.querySelectorAll('.orli-o-doc-pm-page .orli-o-doc-pm-page-header')
  expect(Array.from(headers, header => header.textContent)).toEqual(['Final', 'Final'])
})
