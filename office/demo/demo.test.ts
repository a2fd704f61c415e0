/*
 * Tries the engine and the demo page in a browser. One test edits a document directly through a
 * transform; the other loads the page's markup and script, clicks the buttons by name and polls
 * until the page shows the expected state.
 */
import { expect, it } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import html from './index.html?raw'
import './demo.css'
// Loaded ahead of the test, which has its time for the page alone
import '../index.ts'
import { sampleText } from './sample-documents.ts'

it('can change a text that begins with a table', () => {
  // The reviver keeps only the second item of a content list where that is a table, so the edit
  // area begins with it.
  const json = JSON.parse(JSON.stringify(sampleText), (key, value) =>
    key === 'content' && value[1]?.type === 'table' ? value.slice(1, 2) : value,
  )
  const { tr } = globalThis.Vellumra.createDocEngine({ doc: json })
  tr.insertTableCol(tr.doc.queryOffset('EditArea/Table'), 1, 1)
  tr.deleteNode(tr.doc.queryOffset('EditArea/Table'))
  expect(tr.doc.queryOffset('EditArea/Table')).toBe(-1)
})

it('opens, and takes edits, suggestions, decisions and undo', async () => {
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  // The elements must be in place before the import, as demo.ts looks them up while it loads.
  document.body.replaceChildren(...body.children)
  await import('./demo.ts')
  const click = (name: string) => userEvent.click(page.getByRole('button', { name }))
  const shows = () => ({
    paragraph: document.querySelector('#text')!.textContent.includes('away'),
    columns: document.querySelectorAll('#text col').length,
    star: document.querySelector('#slides [data-id="star"]') !== null,
  })
  const all = { paragraph: true, columns: 2, star: true }
  await expect.poll(shows).toEqual(all)

  await click('Delete the paragraph')
  await click('Delete the star')
  await click('Add a column')
  await expect.poll(shows).toEqual({ ...all, columns: 3 })
  await click('Reject all')
  await expect.poll(shows).toEqual(all)
  // Reject all left one history entry for each view, so it takes two undos to bring all
  // suggestions back.
  await click('Undo')
  await click('Undo')
  await click('Accept all')
  await expect.poll(shows).toEqual({ paragraph: false, columns: 3, star: false })
})
