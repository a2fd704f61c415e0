/*
 * Watches a page while a small file is drawn out of sight, and checks what a user could notice:
 * visible elements, a moved focus, warnings. A second test has the worker take another file in the
 * meantime.
 */
import { expect, it, vi } from 'vitest'
import { officeWorker } from '../worker-client.ts'
import { rehearseDocument } from './rehearse-document.ts'

/**
 * With these options, an element hidden by `visibility` or by zero opacity counts as unseen too,
 * not only one without a box.
 */
const isSeen = (element: Element) =>
  element.checkVisibility({ visibilityProperty: true, opacityProperty: true })

it.each(['docx', 'pptx'] as const)('draws a .%s that nobody notices', async kind => {
  const button = document.body.appendChild(document.createElement('button'))
  button.focus()
  const before = document.documentElement.scrollHeight
  const warn = vi.spyOn(console, 'warn')
  const added: Element[] = []
  const seen: Element[] = []
  const observer = new MutationObserver(records => {
    added.push(...records.flatMap(({ addedNodes }) => [...addedNodes] as Element[]))
    // Goes through all that was added so far, so an element that shows up only by a later change
    // is caught as well.
    seen.push(...added.filter(isSeen))
  })
  observer.observe(document.body, { childList: true })
  await rehearseDocument(kind, async () => document.documentElement.scrollHeight === before)
  observer.disconnect()
  const drawn = added.filter(({ textContent }) => textContent?.includes('Heading'))
  // Exactly one child of the body held the drawing, and it has left the document again.
  expect(drawn.map(({ isConnected }) => isConnected)).toEqual([false])
  expect(seen).toEqual([])
  expect(document.activeElement).toBe(button)
  expect(warn).not.toHaveBeenCalled()
  button.remove()
})

it('leaves the worker to a file that somebody opens meanwhile', async () => {
  const isIdle = [true, false]
  await Promise.all([
    rehearseDocument('docx', async () => isIdle.shift() ?? false),
    officeWorker.writeFile('next', new TextEncoder().encode('a,b')),
  ])
  expect(await officeWorker.parse('csv', 'next', '')).toMatchObject({ kind: 'xlsx' })
})
