/*
 * Mounts the whole view once and lets each test fail an item in it, then reads the panel that
 * appears: title, icon, advice, links and buttons. Everything goes through the shared stores, so
 * an item is set first and the failure shown after it. The panel is drawn later than the call,
 * which is why the tests wait for its texts instead of reading them at once.
 */
import { afterEach, beforeAll, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { loadStringTable } from '#om/strings/lookup.ts'
import { BaseItem } from '../items/base-item.ts'
import { useConfigStore } from '../stores/config.ts'
import { useItemStore } from '../stores/item.ts'
import { useViewStore } from '../stores/view.ts'
import { type FailureAdvice, FailureReason } from '../types/failure.ts'
import type { ItemConfig } from '../types/item-config.ts'
import { createEventBus } from '../viewer/event-bus.ts'
import { mountView } from '../viewer/mount-view.ts'
// Loaded with the test, so that the panel has them at once.
import './fallback-buttons.tsx'
import './fallback-message.tsx'

const root = document.createElement('div')
document.body.append(root)
const bus = createEventBus()
mountView(root, bus)
useConfigStore().init({ rootEl: root, hideHeader: true })
useViewStore().show()

// The tests compare English texts, so the table must be there before the first one.
beforeAll(() => loadStringTable('enu'))
// Environment and actions are shared by all tests. The item and the failure need no reset, as
// `fail` replaces them.
afterEach(() => {
  vi.unstubAllEnvs()
  useItemStore().disableAllAction()
})

const find = (selector: string) => root.querySelector<HTMLElement>(selector)
const text = (selector: string) => find(selector)?.textContent

function fail(
  advice: FailureAdvice | null,
  config: Partial<ItemConfig> = {},
  reason: FailureReason = FailureReason.UNKNOWN,
): void {
  // Both buttons are hidden unless a test asks for them, so that tests about texts see no others.
  const actions = { download: { hidden: true }, openExternal: { hidden: true }, ...config.actions }
  // `actions` comes last, or those in `config` would replace the merged ones.
  useItemStore().setItem(new BaseItem({ id: 1, name: 'a', size: 1, ...config, actions }), {})
  useViewStore().showFallback(reason, advice)
}

it('names the reason, unless the host has a title of its own', async () => {
  fail(null)
  await vi.waitFor(() => expect(text('.title')).toBe('No preview available'))
  // Null only if both are missing: without advice there are neither buttons nor a message.
  expect(find('.btn-wrapper') ?? find('.msg')).toBeNull()
  fail(null, {}, FailureReason.LARGE_FILE)
  await vi.waitFor(() => expect(text('.title')).toBe('File too big. No preview available.'))
  fail({ title: 'Gone' }, {}, FailureReason.LARGE_FILE)
  await vi.waitFor(() => expect(text('.title')).toBe('Gone'))
})

it('has an icon even where none can be loaded', async () => {
  useConfigStore().init({ rootEl: root, hideHeader: true, getFileTypeIconUrl: () => '/none.png' })
  useViewStore().hideFallback()
  // Vue gathers changes made in one tick. Without the wait, hiding and showing would cancel out
  // and the panel would stay as it was.
  await nextTick()
  fail(null)
  await vi.waitFor(() => expect(find('.icon')).toHaveProperty('naturalWidth', 150))
  useConfigStore().init({ rootEl: root, hideHeader: true })
})

// A message without content is neither a text nor the cold tier's number, so it ends up with the
// advice about pictures, just as 2 does.
it.each([
  ['a text', 'Ask <b>Ann</b>.', 'Ask Ann.', undefined],
  ['the number 7', 7, /^This file is stored in the cold tier/, /tiered_files$/],
  ['the number 2', 2, /^To view your images/, /HEIC_to_JPG$/],
  ['a message without content', { message: {} }, /^To view your images/, /HEIC_to_JPG$/],
])('shows advice given as %s', async (_, advice, expected, link) => {
  // Set before failing, because the address is read when the message is drawn.
  vi.stubEnv('VITE_HELP_CENTER', 'https://help.test')
  fail(advice as FailureAdvice)
  await vi.waitFor(() => expect(text('.message-bottom')).toMatch(expected))
  const anchor = find('.message-bottom a')
  if (link) expect(anchor?.getAttribute('href')).toMatch(link)
  else expect(anchor).toBeNull()
})

it('keeps long texts apart and inside a small phone', async () => {
  // Placed at the window's corner, so that positions in the window are also those within the
  // phone. With 16 px free on both sides, a button lies between 16 and 320 − 16 = 304.
  root.style.cssText = 'position: fixed; inset: 0 auto auto 0; width: 320px; height: 480px'
  const long = 'Datenschutzgrundverordnungserklärung herunterladen '
  fail({ action: [{ display: long, fn() {} }], message: { content: long.repeat(3) } })
  await vi.waitFor(() => expect(find('.ghost-btn') && find('.message-bottom')).not.toBeNull())
  const button = find('.ghost-btn')!.getBoundingClientRect()
  expect(button.left).toBeGreaterThanOrEqual(16)
  expect(button.right).toBeLessThanOrEqual(304)
  expect(find('.message-bottom')!.getBoundingClientRect().top).toBeGreaterThan(button.bottom)
  // The root is shared, and later tests would otherwise run in the small box.
  root.style.cssText = ''
})

it('shows no link to help that the build knows no address of', async () => {
  vi.stubEnv('VITE_HELP_CENTER', undefined)
  fail(2)
  // Without an address, the part from {0} to {1} is cut out and the rest trimmed, so the sentence
  // ends the text.
  await vi.waitFor(() => expect(text('.message-bottom')).toMatch(/, such as JPG\.$/))
})

it('tells the host which link was clicked', async () => {
  const clickLink = vi.fn()
  fail({ centerMessage: { content: 'Ask <a link-id="ann">Ann</a>.', clickLink } })
  await vi.waitFor(() => expect(find('.message-center a')).not.toBeNull())
  find('.message-center a')!.click()
  // The host gets the `link-id` of the link, not its text or address.
  expect(clickLink).toHaveBeenCalledExactlyOnceWith('ann')
})

it('offers what the host advises, then opening and downloading where they work', async () => {
  const fn = vi.fn()
  const events: unknown[] = []
  // Listens to every event, so one that is sent unexpectedly would show up in the list as well.
  bus.on('*', (name, payload) => events.push([name, payload]))
  fail(
    { action: [{ display: 'Ask', fn }] },
    {
      requestExternal: { getOpener: () => ['Office', 'Reelwick'] },
      actions: { download: { hidden: false }, openExternal: { hidden: false } },
    },
  )
  const labels = () => [...root.querySelectorAll('button')].map(button => button.textContent)
  // The order counts: advice first, then the usual ways. Two openers still make a single button.
  await vi.waitFor(() => expect(labels()).toEqual(['Ask', 'Open', 'Download']))
  for (const button of root.querySelectorAll('button')) button.click()
  expect(fn).toHaveBeenCalledOnce()
  // The host's button sends no event, and opening carries the first opener, turned from its name
  // into an object.
  expect(events).toEqual([
    ['openExternal', { id: 'Office' }],
    ['download', undefined],
  ])
})
