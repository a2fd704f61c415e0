/*
 * Runs real rehearsals in the page and checks that they leave no trace: nothing visible, no focus
 * taken, no warnings and no elements left behind. The second test ends the spare time halfway and
 * uses the worker at once.
 */
import { expect, it, vi } from 'vitest'
import { rehearseDocument } from '#om/office/document-view/rehearse-document.ts'
import { officeWorker } from '#om/office/worker-client.ts'
import { rehearseWorkbook } from '#om/xlsx/rehearse-workbook.ts'
import { SpareTime } from './spare-time.ts'

/**
 * Counts hidden visibility and zero opacity as unseen too, which `checkVisibility` leaves out by
 * default.
 */
const isSeen = (element: Element) =>
  element.checkVisibility({ visibilityProperty: true, opacityProperty: true })

it.each([
  ['text', 'Heading', (spare: SpareTime) => rehearseDocument('docx', spare)],
  ['deck', 'Heading', (spare: SpareTime) => rehearseDocument('pptx', spare)],
  ['workbook', 'Sheet1', rehearseWorkbook],
])('draws a %s that nobody notices', async (_kind, content, rehearse) => {
  const button = document.body.appendChild(document.createElement('button'))
  button.focus()
  const before = document.documentElement.scrollHeight
  const warnings = [vi.spyOn(console, 'warn'), vi.spyOn(console, 'error')]
  const drawn = new Set<Element>()
  const seen: Element[] = []
  // Looks while the rehearsal runs, because what it draws is gone again when it is done.
  const observer = new MutationObserver(() => {
    for (const element of document.querySelectorAll('[inert]')) {
      if (element.textContent?.includes(content)) drawn.add(element)
      if (isSeen(element)) seen.push(element)
    }
  })
  observer.observe(document.body, { childList: true, subtree: true })
  const spare = new SpareTime()
  // Stands in for waiting: a page that has grown taller answers false, as if a file had come.
  spare.rest = async () => document.documentElement.scrollHeight === before
  await rehearse(spare)
  observer.disconnect()
  expect(drawn.size).toBeGreaterThan(0)
  expect([...drawn].filter(({ isConnected }) => isConnected)).toEqual([])
  expect(seen).toEqual([])
  expect(document.activeElement).toBe(button)
  for (const warning of warnings) expect(warning).not.toHaveBeenCalled()
  button.remove()
})

it('leaves the worker and the page to a file that somebody opens meanwhile', async () => {
  const spare = new SpareTime()
  const rehearsal = rehearseDocument('docx', spare)
  await vi.waitFor(() => expect(document.querySelector('div[inert]')).not.toBeNull())
  // The inert element shows that drawing has begun, so the end comes in the middle of it.
  spare.end()
  await officeWorker.writeFile('next', new TextEncoder().encode('a,b'))
  // Awaited before the rehearsal, since the opened file shouldn't have to wait for that.
  expect(await officeWorker.parse('csv', 'next', '')).toMatchObject({ kind: 'xlsx' })
  await rehearsal
  expect(document.querySelector('div[inert]')).toBeNull()
})
