/*
 * Checks that a blob labelled HTML gets its address only after being rewrapped as
 * `text/plain;charset=utf-8`, while the mocked `window.open` opens nothing.
 */
import { expect, it, vi } from 'vitest'
import { TextItem } from './text-item.ts'

it('opens as plain text in a window of its own, whatever the server calls it', async () => {
  vi.spyOn(window, 'open').mockReturnValue(null)
  const create = vi.spyOn(URL, 'createObjectURL')
  const item = new TextItem({ id: 1, name: 'a.md', size: 2, requestUrl: '/a.md' })
  await item.openTabWith(new Blob(['é'], { type: 'text/html' }))
  expect((create.mock.calls[0]![0] as Blob).type).toBe('text/plain;charset=utf-8')
})
