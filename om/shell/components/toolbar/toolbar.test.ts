/*
 * Mounts the whole view once and works its toolbar as a user would, comparing the events that
 * reach the bus. The tests share the view, the bus and the stores, and run in order: the last one
 * prevents closing and pushes a selector, which nothing undoes.
 */
import { afterEach, beforeAll, expect, it, vi } from 'vitest'
import { loadStringTable } from '#om/strings/lookup.ts'
import { BaseItem } from '../../items/base-item.ts'
import { toSelector } from '../../items/selectors.ts'
import { useConfigStore } from '../../stores/config.ts'
import { useItemStore } from '../../stores/item.ts'
import { useSelectorStackStore } from '../../stores/selector-stack.ts'
import { useViewStore } from '../../stores/view.ts'
import { createEventBus } from '../../viewer/event-bus.ts'
import { mountView } from '../../viewer/mount-view.ts'
// Loaded with the test, so that the view has it at once.
import './toolbar.tsx'

const root = document.createElement('div')
document.body.append(root)
const bus = createEventBus()
const events: unknown[] = []
// An event without a payload is noted by its bare name, others as a pair. "resize" is left out
// because the expected lists hold only what presses cause.
bus.on('*', (name, payload) => {
  if (name !== 'resize') events.push(payload === undefined ? name : [name, payload])
})

const buttons = () => [...root.querySelectorAll<HTMLElement>('.tbar button')]
/**
 * Icon buttons carry their text as aria-label; on the others that is null, so their content
 * counts.
 */
const labels = () => buttons().map(button => button.ariaLabel ?? button.textContent)
/**
 * A label that isn't there gives index -1 and no button, so the click throws and the test fails.
 */
const press = (label: string) => buttons()[labels().indexOf(label)]!.click()

beforeAll(async () => {
  await loadStringTable('enu')
  mountView(root, bus)
  const hidden = { hidden: true }
  // With these three hidden, the menu is left with the detailed info and the list of openers.
  const item = new BaseItem({
    id: 1,
    name: 'a.zip',
    size: 1,
    requestShare: true,
    requestExternal: { getOpener: () => ['Office', { id: 'x', text: 'Another' }] },
    actions: { print: hidden, search: hidden, openTab: hidden },
  })
  useItemStore().setItem(item, {})
  useViewStore().show()
  await vi.waitFor(() => expect(buttons()).not.toEqual([]))
})

afterEach(() => {
  events.length = 0
})

it('shows what can be done with the file, and reports what is pressed', () => {
  expect(labels()).toEqual(['Esc', 'Open in Orlith Office', 'Share', 'Download', 'More'])
  press('Open in Orlith Office')
  press('Share')
  // The opener given as the bare string "Office" arrives as an object with that id.
  expect(events).toEqual([['openExternal', { id: 'Office' }], 'share'])
})

it('has a menu for the rest, with a list of other applications', async () => {
  const entry = (id: string) => document.querySelector<HTMLElement>(`[orli-id="${id}"]`)
  press('More')
  // The texts of the two entries, "Detailed info" and "View", run together in textContent.
  await vi.waitFor(() => expect(entry('more-menu')?.textContent).toBe('Detailed infoView'))
  entry('view-item')!.dispatchEvent(new MouseEvent('mousemove'))
  await vi.waitFor(() => expect(entry('opener-item-x')).not.toBeNull())
  entry('opener-item-x')!.click()
  expect(events).toEqual([['openExternal', { id: 'x', text: 'Another' }]])
  await vi.waitFor(() => expect(entry('more-menu')).toBeNull())
})

it('closes the viewer, or goes back one level even where closing is prevented', async () => {
  press('Esc')
  expect(events).toEqual(['close'])
  // The stack is still empty here, so preventing the close takes the button away; the selector
  // pushed next brings it back.
  useConfigStore().init({ rootEl: root, preventClose: true })
  await vi.waitFor(() => expect(labels()[0]).not.toBe('Esc'))
  useSelectorStackStore().push(toSelector([{ id: 2, name: 'b', size: 1 }])!)
  await vi.waitFor(() => expect(labels()[0]).toBe('Esc'))
  press('Esc')
  expect(events).toEqual(['close', 'popSelectorStack'])
})
