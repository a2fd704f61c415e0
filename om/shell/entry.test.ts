/*
 * Leads window.OM, which importing the entry sets, through refused calls, a failed language and
 * several files. The viewer, the language and the count of previews live in the entry's module, so
 * each step builds on the ones before.
 */
import { expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { useItemStore } from './stores/item.ts'
import { useViewStore } from './stores/view.ts'
import { ItemState } from './types/item-state.ts'
import './entry.ts'
// Loaded with the test, so that files open at once.
import '#om/markdown/module.ts'
import '#om/unsupported/module.ts'

const address = URL.createObjectURL(new Blob(['']))
const title = () => document.querySelector('.om-fallback-panel .title')?.textContent
const allowsContextMenu = () => document.documentElement.dataset.omAllowContextMenu

// One page has one life, so this is one story.
it('opens one file after the other in the page, once it has a language', async () => {
  const { OM } = window
  await expect(OM.preview('early.zip', 10, address)).rejects.toThrow('init first')

  await expect(OM.init('none')).rejects.toThrow('no texts for the language "none"')
  // The failed init has still set the language, so this call gets past "init first", tries the
  // same language again and fails on its texts.
  await expect(OM.preview('early.zip', 10, address)).rejects.toThrow('no texts')
  // Not awaited: init stores the viewer's promise before it first waits, so the preview joins it
  // and a second init is refused at once.
  const init = OM.init('enu')
  const first = OM.preview('a.zip', 10, address, true)
  await expect(OM.init('enu')).rejects.toThrow('om has been inited')
  await Promise.all([init, first])
  expect(allowsContextMenu()).toBe('true')
  await vi.waitFor(() => expect(title()).toBe('No preview available'))
  expect(useItemStore()).toMatchObject({ itemId: '0', filename: 'a.zip', state: ItemState.FAIL })
  expect(document.querySelector('.om-fallback-panel button')).toBeNull()

  // Shows nothing, as a.zip is still open, but uses up the id 1, which is why b.md gets 2.
  await OM.preview('ignored.zip', 10, address)
  expect(allowsContextMenu()).toBe('false')
  expect(useItemStore().filename).toBe('a.zip')

  await userEvent.keyboard('{Escape}')
  expect(useViewStore().visibility).toBe(false)
  // The size passed in decides, not the content: the address holds an empty blob.
  await OM.preview('b.md', 8 * 1024 * 1024, address)
  await vi.waitFor(() => expect(title()).toBe('File too big. No preview available.'))
  expect(useItemStore().itemId).toBe('2')

  await userEvent.keyboard('{Escape}')
  await OM.preview('c.md', undefined, URL.createObjectURL(new Blob(['# Hello'])))
  await vi.waitFor(() => expect(useItemStore().state).toBe(ItemState.SUCCESS))
})
