/*
 * Checks which content gets a window and under which type. Blobs are followed to the object URL
 * made for them, and one test opens a real window.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { openTab } from './open-tab.ts'

afterEach(() => vi.restoreAllMocks())

// Parameters and case don't count: "Text/XSL; a=b" is judged as "text/xsl". An empty type matches
// nothing harmless.
it.each([
  ['application/pdf', 'application/pdf'],
  ['text/plain;charset=utf-8', 'text/plain;charset=utf-8'],
  ['text/markdown', 'text/markdown'],
  ['image/png', 'image/png'],
  ['image/svg+xml', 'application/octet-stream'],
  ['text/html', 'application/octet-stream'],
  ['Text/XSL; a=b', 'application/octet-stream'],
  ['', 'application/octet-stream'],
])('shows a Blob of the type "%s" as "%s"', (type, shown) => {
  vi.spyOn(window, 'open').mockReturnValue(null)
  const create = vi.spyOn(URL, 'createObjectURL')
  openTab(new Blob(['x'], { type }))
  expect((create.mock.calls[0]![0] as Blob).type).toBe(shown)
})

it('gives the window, which cannot reach back to the page', () => {
  const opened = openTab(new Blob(['hello'], { type: 'text/plain' }))
  expect(opened).not.toBe(null)
  expect(opened!.opener).toBe(null)
  opened!.close()
})

it('opens no address that would run script', () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  expect(openTab('javascript:alert(1)')).toBe(null)
  // Null alone would prove little, since the mocked `open` gives it too.
  expect(open).not.toHaveBeenCalled()
})
