/*
 * Drives a mounted viewer through its own methods, its event bus and key events, then checks the
 * stores, the page and a log of what the host is told. One viewer serves all tests, because the
 * view stays in the page once it is mounted. The tests therefore depend on the log being emptied
 * before each of them and on the viewer being cleared afterwards. The module for unsupported files
 * is replaced by a test type, which lets the `.xyz` files run through loading and drawing.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { Deferred } from '#common/waiting/deferred.ts'
import { useControlStore } from '../stores/control.ts'
import { useInfoStore } from '../stores/info.ts'
import { useItemStore } from '../stores/item.ts'
import { useViewStore } from '../stores/view.ts'
import { FailureReason } from '../types/failure.ts'
import type { ItemConfig } from '../types/item-config.ts'
import { ItemState } from '../types/item-state.ts'
import { Viewer, type ViewerEvents } from './viewer.ts'
// Loaded with the test, so that files open at once.
import '#om/unsupported/module.ts'

// Vitest moves this call above the imports, so the import of the module further up gets the
// replacement already.
vi.mock('#om/unsupported/module.ts', () => import('../testing/text-type.tsx'))

/**
 * The id equals the name, which is why `reloadItems` can be given file names below. `config` is
 * spread last and so overrides the defaults.
 */
const file = (name: string, config: Partial<ItemConfig> = {}): ItemConfig => ({
  id: name,
  name,
  size: 4,
  blob: new Blob(['text']),
  ...config,
})

const root = document.createElement('div')
document.body.append(root)
// On its way when the viewer is mounted, as those of a file are that is opened at once.
const style = document.createElement('link')
style.rel = 'stylesheet'
style.href = URL.createObjectURL(new Blob([''], { type: 'text/css' }))
/**
 * The listener is added before the link enters the page, so the load event can't be missed.
 */
const styleLoads = new Promise(resolve => style.addEventListener('load', resolve))
root.append(style)
const viewer = new Viewer({ rootEl: root, hideHeader: true })
const log: unknown[] = []
const names = ['beforeshow', 'show', 'beforehide', 'hide'] as const
for (const name of names) viewer.on(name, () => log.push(name))
for (const name of ['change', 'changeInArchive'] as const) {
  viewer.on(name, (place: ViewerEvents[typeof name]) => log.push([name, place]))
}

const press = (key: string, keyCode: number, modifiers: KeyboardEventInit = {}) =>
  root
    .querySelector('.holder')!
    .dispatchEvent(new KeyboardEvent('keydown', { key, keyCode, bubbles: true, ...modifiers }))
const stateIs = (state: ItemState) => vi.waitFor(() => expect(useItemStore().state).toBe(state))

beforeEach(() => {
  log.length = 0
})

afterEach(() => viewer.clear())

// The promise is the whole test: if mounting took the link out of `root`, it would never resolve
// and the test would time out.
it('leaves the styles alone that a first file waits for', () => styleLoads)

describe('a file', () => {
  it('goes from idle over loading and preview to success, and its view appears', async () => {
    // A subscription reports changes only, so the state at the start is put in by hand.
    const states: ItemState[] = [useItemStore().state]
    // With the default flush, changes that follow each other closely would be reported as one, and
    // a short state could be missed.
    const unsubscribe = useItemStore().$subscribe((_, { state }) => states.push(state), {
      flush: 'sync',
    })
    viewer.show([file('a.xyz')])
    expect(useViewStore().loading).toBe(true)
    await stateIs(ItemState.SUCCESS)
    unsubscribe()

    // The subscription also fires when other fields of the store change, so a state may be
    // repeated. The set keeps the first of each in order: 0, 1, 1, 3, 4 becomes 0, 1, 3, 4.
    expect([...new Set(states)]).toEqual([
      ItemState.IDLE,
      ItemState.LOADING,
      ItemState.PREVIEW,
      ItemState.SUCCESS,
    ])
    expect(useViewStore().loading).toBe(false)
    await expect.element(root.querySelector<HTMLElement>('.test-view')!).toBeVisible()
  })

  it('takes the keyboard from the rest of the host as it opens', async () => {
    const focusPage = vi.spyOn(window, 'focus')
    viewer.show([file('a.xyz')])
    expect(focusPage).toHaveBeenCalled()
    focusPage.mockRestore()
    await expect.element(root.querySelector<HTMLElement>('.holder')!).toHaveFocus()
  })

  it('takes what is selected in it along when it closes', async () => {
    viewer.show([file('a.xyz')])
    await stateIs(ItemState.SUCCESS)
    getSelection()!.selectAllChildren(root.querySelector('.holder')!)
    viewer.hide()
    // No range may be left at all; a collapsed selection would still count as one.
    expect(getSelection()!.rangeCount).toBe(0)
  })

  it('ends in the fallback panel when its preview fails', async () => {
    viewer.show([file('broken.xyz')])
    await stateIs(ItemState.FAIL)
    expect(useViewStore().fallback).toEqual({
      failureReason: FailureReason.UNKNOWN,
      failureAdvice: null,
    })
  })

  it('ends in the fallback panel when it cannot even be built', async () => {
    const error = vi.spyOn(console, 'error').mockImplementation(() => {})
    useInfoStore().expandInfo()
    // The record is refused, so there is no item to follow; the test waits for the fallback
    // itself.
    viewer.show([{ getItemConfig: () => Promise.reject(new Error('No record.')) }])
    await vi.waitFor(() => expect(useViewStore().fallback).not.toBeNull())
    expect([useViewStore().loading, useInfoStore().loading]).toEqual([false, false])
    error.mockRestore()

    viewer.hide()
    expect(useViewStore().fallback).toBeNull()
  })
})

describe('a list', () => {
  const three = [file('a.xyz'), file('b.xyz'), file('c.xyz')]

  it('tells the host how it is shown, moved through and hidden', async () => {
    viewer.show(three)
    viewer.show([file('ignored.xyz')])
    // All three are logged before `show` returns. The second call adds nothing, since the viewer
    // is already shown.
    expect(log).toEqual(['beforeshow', ['change', 0], 'show'])

    log.length = 0
    press('ArrowRight', 39)
    await vi.waitFor(() => expect(log).toEqual([['change', 1]]))
    await vi.waitFor(() =>
      expect(useControlStore()).toMatchObject({ hasPrev: true, hasNext: true }),
    )

    log.length = 0
    press('Escape', 27)
    // Esc has hidden the viewer already, so this call must not report a second hiding.
    viewer.hide()
    expect(log).toEqual(['beforehide', 'hide'])
    expect(useControlStore()).toMatchObject({ hasPrev: false, hasNext: false })
  })

  it('shows an empty view for an empty list', () => {
    viewer.show([])
    expect(log).toEqual(['beforeshow', 'show'])
    expect(viewer.getActiveSelector()).toBeNull()
    expect(useViewStore()).toMatchObject({ loading: false, fallback: null })
  })

  it('goes back from a nested list before Esc hides the viewer', async () => {
    const bus = viewer.getView().eventBus
    viewer.show(three)
    const outer = viewer.getActiveSelector()
    log.length = 0

    // Entering the nested list and leaving it again give two entries, both as `changeInArchive`
    // and neither as `change`.
    bus.emit('pushSelectorStack', [file('inner.xyz')])
    press('Escape', 27)
    expect(log).toEqual([
      ['changeInArchive', 0],
      ['changeInArchive', 0],
    ])
    // The very same selector has to come back, not a new one for the same list.
    expect(viewer.getActiveSelector()).toBe(outer)
    expect(viewer.isHidden()).toBe(false)
    press('Escape', 27)
    expect(viewer.isHidden()).toBe(true)
  })

  it('stays closed when the host names the next file too late', async () => {
    // Keeps the host's answer open, so that the viewer can be hidden between the request for the
    // next file and its arrival.
    const next = new Deferred<string>()
    viewer.show({
      key: 'a.xyz',
      getItemConfig: key => file(String(key)),
      getNext: () => next.promise,
      getPrev: () => null,
      hasNext: () => true,
    })
    const moving = viewer.showNextSelector()
    viewer.hide()
    next.resolve('b.xyz')
    await moving
    expect(viewer.getActiveSelector()).toBeNull()
  })

  it('shows the shown file again when it is reloaded', async () => {
    viewer.show(three)
    await stateIs(ItemState.SUCCESS)
    const item = viewer.getActiveItem()
    log.length = 0

    // This file is in the list but not shown, so nothing is reported and the shown item stays the
    // same object.
    await viewer.reloadItems(['b.xyz'])
    expect(log).toEqual([])
    expect(viewer.getActiveItem()).toBe(item)
    // The id is given twice, yet the file is shown again just once.
    await viewer.reloadItems(['a.xyz', 'a.xyz'])
    expect(log).toEqual([['change', 0]])
    // The new item is built asynchronously, so for a while there may be none.
    await vi.waitFor(() => expect(viewer.getActiveItem()).not.toBeNull())
    expect(viewer.getActiveItem()).not.toBe(item)
  })
})

it('leaves searching to the browser where it is off, but neither printing nor saving', async () => {
  const isTaken = (key: string) => {
    // A letter's key code is that of its capital: "f" is 102, and 102 - 32 gives 70, the code of
    // "F".
    const init = { key, keyCode: key.charCodeAt(0) - 32, ctrlKey: true, bubbles: true }
    // Unless the event is cancelable, `preventDefault` has no effect and `defaultPrevented` stays
    // false for all keys.
    const event = new KeyboardEvent('keydown', { ...init, cancelable: true })
    root.querySelector('.holder')!.dispatchEvent(event)
    return event.defaultPrevented
  }
  viewer.show([file('a.xyz', { actions: { download: { disabled: true } } }), file('b.xyz')])
  await stateIs(ItemState.SUCCESS)
  expect(['f', 's', 'p'].map(isTaken)).toEqual([false, true, true])
  // The spy sits on the handler of the first file and is expected to be called for the second, so
  // both files must share one handler. The mocked answer keeps a real download from starting.
  const download = vi.spyOn(viewer.getActiveHandler()!, 'download').mockResolvedValue(true)
  await viewer.showNextSelector()
  await stateIs(ItemState.SUCCESS)
  expect(isTaken('s')).toBe(true)
  expect(download).toHaveBeenCalled()
  download.mockRestore()
})

it('cancels a copy only where the file may not be copied', async () => {
  const isCancelled = () => {
    const event = new ClipboardEvent('copy', { bubbles: true, cancelable: true })
    root.querySelector('.holder')!.dispatchEvent(event)
    return event.defaultPrevented
  }
  // Copying is forbidden only by an explicit false, so the first file, which leaves `copyable`
  // out, can be copied.
  viewer.show([file('free.xyz'), file('kept.xyz', { copyable: false })])
  await stateIs(ItemState.SUCCESS)
  expect(isCancelled()).toBe(false)
  await viewer.showNextSelector()
  await stateIs(ItemState.SUCCESS)
  expect(isCancelled()).toBe(true)
})

it('opens the info panel and fills it, then closes it', async () => {
  const { eventBus } = viewer.getView()
  const tabs = [{ title: 'general', items: [{ name: 'size', value: '4 B' }] }]
  viewer.show([file('a.xyz', { requestBasicInfo: tabs })])
  await stateIs(ItemState.SUCCESS)
  eventBus.emit('detailedInfo')
  // The panel opens before its records arrive, hence the wait; closing it below takes effect at
  // once.
  await vi.waitFor(() => expect(useInfoStore()).toMatchObject({ visible: true, info: tabs }))
  eventBus.emit('detailedInfo')
  expect(useInfoStore().visible).toBe(false)
})
