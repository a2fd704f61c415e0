/*
 * Drives the mounted view with real DOM events and checks what reaches the item view and what goes
 * out on the bus. A fake item view writes each call to a log, and a listener collects the names of
 * the bus events. Both lists, the root and the stores are shared, so they are emptied or set anew
 * before each test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { createKeyMap } from '#om/framework/input/key-map.ts'
import { BaseItem } from '../items/base-item.ts'
import { useConfigStore } from '../stores/config.ts'
import { useItemStore } from '../stores/item.ts'
import { useViewStore } from '../stores/view.ts'
import { ItemState } from '../types/item-state.ts'
import { createEventBus, type ViewEvents } from '../viewer/event-bus.ts'
import { mountView } from '../viewer/mount-view.ts'
// Loaded with the test, so that the view has it at once.
import '#om/unsupported/module.ts'

/**
 * Vitest moves `vi.mock` above the imports, so what its factory uses has to be hoisted as well.
 */
const itemView = vi.hoisted(() => ({ log: [] as string[], mounts: 0 }))

vi.mock('#om/unsupported/module.ts', () => ({
  ItemView: {
    mounted: () => {
      itemView.mounts += 1
    },
    setup(_props: object, { expose }: { expose: (members: object) => void }) {
      // The view reaches an item view only through its component ref, so these members must be
      // exposed.
      expose({
        hotkeyMap: createKeyMap({ Space: () => itemView.log.push('space') }),
        handleWheel: () => itemView.log.push('wheel'),
        redrawHighlights: () => itemView.log.push('redraw'),
      })
      return () => 'content'
    },
  },
}))

const root = document.createElement('div')
document.body.append(root)
const bus = createEventBus()
const events: (keyof ViewEvents)[] = []
// Listens before the view is mounted, so that no early event is missed.
bus.on('*', name => events.push(name))
mountView(root, bus)

const holder = root.querySelector<HTMLElement>('.holder')!
/**
 * The result is false when a handler prevented a cancelable event, which is how the menu tests
 * tell whether a menu would open.
 */
const send = (event: Event, target: Element = holder) => target.dispatchEvent(event)
const key = (code: string, keyCode: number) =>
  new KeyboardEvent('keydown', { key: code, keyCode, bubbles: true, cancelable: true })

beforeEach(async () => {
  useConfigStore().init({
    rootEl: root,
    hideHeader: true,
    highlight: { redrawOnHover: true },
  })
  useItemStore().setItem(new BaseItem({ id: 1, name: 'a', size: 1 }), {})
  useViewStore().show()
  // The count stays 1 through all tests, because the item view outlives hiding and showing. Only
  // the first test has to wait for it to load.
  await vi.waitFor(() => expect(itemView.mounts).toBe(1))
  // Emptied in place, since the listener and the fake view keep hold of these same arrays, and
  // only now, so that events from showing the view don't count.
  itemView.log.length = 0
  events.length = 0
})

// Without this the next `show` would change nothing, and the view would neither measure itself nor
// take the focus.
afterEach(() => useViewStore().hide())

it('takes the focus and reports its size when it appears', async () => {
  await vi.waitFor(() => expect(useViewStore().width).toBe(holder.offsetWidth))
  expect(useViewStore().width).toBeGreaterThan(0)
  expect(document.activeElement).toBe(holder)
})

it('gives keys to the item view before it reports them', () => {
  send(key(' ', 32))
  // The item view has a handler for the space key, so the bus hears nothing; the arrow key has
  // none and goes on as `hotkey`.
  expect([itemView.log, events]).toEqual([['space'], []])
  send(key('ArrowLeft', 37))
  expect(events).toEqual(['hotkey'])
})

it('hears keys that are pressed while nothing has the focus', () => {
  send(key('Escape', 27), document.body)
  expect(events).toEqual(['hotkey'])
  useViewStore().hide()
  send(key('Escape', 27), document.body)
  // Still the one event from before: a hidden view ignores the second Escape.
  expect(events).toEqual(['hotkey'])
})

it('reaches the item view with the wheel only when the file is shown completely', () => {
  const area = root.querySelector('.wrapper')!
  useItemStore().setState(ItemState.LOADING)
  send(new WheelEvent('wheel', { bubbles: true }), area)
  expect(itemView.log).toEqual([])
  useItemStore().setState(ItemState.SUCCESS)
  send(new WheelEvent('wheel', { bubbles: true }), area)
  // `mouseenter` doesn't bubble, so it goes to the holder itself, where the handler sits.
  send(new MouseEvent('mouseenter'))
  expect(itemView.log).toEqual(['wheel', 'redraw'])
})

it('shows the context menu only where the host allows it', () => {
  const { dataset } = document.documentElement
  const opensMenu = () => send(new MouseEvent('contextmenu', { cancelable: true }))
  // A missing attribute counts as a no, just like `false`.
  expect(opensMenu()).toBe(false)
  dataset.omAllowContextMenu = 'true'
  expect(opensMenu()).toBe(true)
  dataset.omAllowContextMenu = 'false'
  expect(opensMenu()).toBe(false)
})

it('leaves a finger that selects words the menu to copy them', () => {
  const pressLong = () =>
    send(new PointerEvent('contextmenu', { cancelable: true, pointerType: 'touch' }))
  const text = document.body.appendChild(document.createElement('p'))
  text.textContent = 'words'
  getSelection()!.removeAllRanges()
  // With nothing selected a long press gets no menu, even by touch.
  expect(pressLong()).toBe(false)
  getSelection()!.selectAllChildren(text)
  expect(pressLong()).toBe(true)
  // The words are still selected here, so the pointer type alone makes the difference.
  expect(send(new PointerEvent('contextmenu', { cancelable: true, pointerType: 'mouse' }))).toBe(
    false,
  )
  text.remove()
})

describe('while the file loads', () => {
  it('hides the item view and keeps it', async () => {
    const box = root.querySelector<HTMLElement>('.item-view')!
    expect(box.hidden).toBe(false)
    useViewStore().showLoadingSpinner()
    await nextTick()
    expect(box.hidden).toBe(true)
    expect(root.querySelector('.spinner-circle')).not.toBeNull()
    useViewStore().hideLoadingSpinner()
    await nextTick()
    // One mount in total shows that the item view was hidden and not made again.
    expect([box.hidden, itemView.mounts]).toEqual([false, 1])
  })
})
