/*
 * Tests the tooltip directive from the outside: a button carries it, events are dispatched on the
 * button, and the bubble is looked up in the document. `show` mounts the app and sets `host`,
 * which the other helpers need, so each test calls it first. Time is faked, and `pass` moves it
 * on. Positions are compared in px, so the tests need a real layout.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { type App, createApp, nextTick, reactive, withDirectives } from 'vue'
import { AlignManagerPlugin } from '../align/align-manager.ts'
import { PopupManagerPlugin } from '../popup/popup-manager.ts'
import { tooltip } from './tooltip.ts'
import type { TooltipHost } from './tooltip-host.ts'
import type { TooltipValue } from './tooltip-options.ts'

let app: App
let host: TooltipHost
/**
 * Reactive, so a test can change the tooltip's value or the button's text and have the mounted app
 * follow.
 */
const state = reactive<{ value: TooltipValue; text: string }>({ value: '', text: '' })

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
})
afterEach(() => {
  // Unmounted while the timers are still fake, so one that starts now doesn't run into the next
  // test.
  app.unmount()
  document.body.replaceChildren()
  vi.useRealTimers()
})

/**
 * The button covers 100 to 180 px across and 50 to 70 px down. It neither wraps nor shows
 * overflow, so a long text is cut off.
 */
function show(value: TooltipValue, text = 'host'): void {
  Object.assign(state, { value, text })
  const root = document.createElement('div')
  document.body.append(root)
  app = createApp({
    render: () =>
      withDirectives(
        <button
          type="button"
          style="position: fixed; left: 100px; top: 50px; width: 80px; height: 20px; overflow: hidden; white-space: nowrap"
        >
          {state.text}
        </button>,
        [[tooltip, state.value]],
      ),
  })
  app.use(AlignManagerPlugin).use(PopupManagerPlugin)
  app.mount(root)
  host = root.firstElementChild as TooltipHost
}

const bubble = () => document.querySelector<HTMLElement>('.v-tooltip-directive')
/**
 * Being in the document isn't enough: during the delay, or without a text, the bubble is rendered
 * but hidden.
 */
const isShown = () => bubble()?.style.visibility === 'visible'
/**
 * The async variant also lets promises settle between timers, which `place` needs as it awaits a
 * tick.
 */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)
const mouse = (type: string, x = 110, y = 60) =>
  host.dispatchEvent(new MouseEvent(type, { clientX: x, clientY: y }))

describe('on hover', () => {
  it('shows once the pointer has rested for 300 ms, right of it and below', async () => {
    show('Print')
    mouse('mouseenter')
    await pass(200)
    mouse('mousemove', 130, 60)
    await pass(299)
    expect(isShown()).toBe(false)
    await pass(1)
    expect(isShown()).toBe(true)
    expect(bubble()?.textContent).toBe('Print')
    // The last point, 130 and 60, plus the default offset of 20 each way.
    expect(bubble()?.style).toMatchObject({ left: '150px', top: '80px', zIndex: '20001' })
  })

  it('has no bubble without a text, and one as soon as there is a text', async () => {
    show('')
    mouse('mouseenter')
    await pass(1000)
    // A plain empty text makes no bubble at all, unlike the options with empty content in the next
    // test.
    expect(bubble()).toBeNull()
    state.value = 'Print'
    await nextTick()
    mouse('mousemove', 130, 60)
    await pass(300)
    expect(isShown()).toBe(true)
  })

  it('shows the text that its owner brings when it is asked for, however late', async () => {
    const onActivate = vi.fn()
    show({ content: '', onActivate })
    mouse('mouseenter', 990, 60)
    await pass(1000)
    expect(onActivate).toHaveBeenCalledOnce()
    expect(isShown()).toBe(false)
    state.value = { content: 'Printed by Ann', onActivate }
    // No delay is left to wait for. The watcher of `isEmpty` places the bubble again, now with its
    // text; the place found for the empty one would let it run past the right edge.
    await pass(0)
    expect(isShown()).toBe(true)
    expect(bubble()!.getBoundingClientRect().right).toBeLessThanOrEqual(1000)
  })

  it('never shows for a pointer that leaves within 200 ms, and leaves nothing behind', async () => {
    show('Print')
    mouse('mouseenter')
    await pass(199)
    // The grace time of 100 ms ends at 299, just before the delay of 300 would place the bubble.
    mouse('mouseleave')
    await pass(1000)
    expect(bubble()).toBeNull()
    expect(host._tooltip).toBeUndefined()
    expect(app.config.globalProperties.$popupManager?.acquireCount).toBe(0)
  })

  it('lets the pointer enter an interactive bubble', async () => {
    show({ content: 'Link', interactive: true })
    mouse('mouseenter')
    await pass(300)
    // The time to get there starts anew each time that the pointer leaves.
    mouse('mouseleave')
    await pass(60)
    mouse('mouseenter')
    mouse('mouseleave')
    // It is now 420 ms. The first leave, at 300, would have removed the bubble at 400 had the
    // second, at 360, not replaced its timer; the grace time now lasts until 460.
    await pass(60)
    bubble()?.dispatchEvent(new MouseEvent('mouseenter'))
    await pass(1000)
    expect(bubble()).not.toBeNull()
    bubble()?.dispatchEvent(new MouseEvent('mouseleave'))
    await pass(100)
    expect(bubble()).toBeNull()
  })

  it('keeps its distance with an arrow, also where it flips', async () => {
    show({ content: 'Hi', arrow: true })
    mouse('mouseenter', 0, 0)
    await pass(300)
    // The pointer is at 0, 0. The offset adds 20 each way, and the arrow on top of the bubble adds
    // 9 downwards.
    expect(bubble()?.style).toMatchObject({ left: '20px', top: '29px' })
    expect(bubble()?.querySelector('.tooltip-arrow')?.getAttribute('data-placement')).toBe(
      'top-left',
    )
  })

  it.each(['ltr', 'rtl'])('points at its host where the page ends, %s', async direction => {
    document.documentElement.dir = direction
    // The host stands near the edge where its line of text ends, so the bubble is pushed back into
    // view and the arrow has to shift to stay on the host.
    const ends = { ltr: [window.innerWidth - 90, 'left'], rtl: [10, 'right'] }[direction]!
    show({ content: 'Longer than its host', arrow: true, attachToElement: true, align: 'tl->bl' })
    host.style.left = `${ends[0]}px`
    host.style.width = '40px'
    mouse('mouseenter')
    await pass(300)
    const arrow = bubble()!.querySelector('.tooltip-arrow')!
    expect(arrow.getAttribute('data-placement')).toBe(`top-${ends[1]}`)
    const { left, width } = arrow.getBoundingClientRect()
    const target = host.getBoundingClientRect()
    // Both boxes are measured by now; without the attribute the page would be laid out anew.
    document.documentElement.removeAttribute('dir')
    expect(left + width / 2).toBeGreaterThan(target.left)
    expect(left + width / 2).toBeLessThan(target.right)
  })

  it('shows only where the text is cut off, when asked to', async () => {
    show({ content: 'all of it', overflowOnly: true }, 'short')
    mouse('mouseenter')
    await pass(300)
    expect(bubble()).toBeNull()
    state.text = 'a text far too long for this button'
    await nextTick()
    // The width is measured at each request, so a move is enough and the pointer needn't enter
    // again.
    mouse('mousemove')
    await pass(300)
    expect(isShown()).toBe(true)
  })
})

it('follows its options while it shows: text, off and on again, another trigger', async () => {
  show('one')
  mouse('mouseenter')
  await pass(300)
  state.value = 'two'
  await nextTick()
  await nextTick()
  expect(bubble()?.textContent).toBe('two')
  state.value = false
  await nextTick()
  expect(bubble()?.style.opacity).toBe('0')
  // The old text stays while the bubble fades, until the `dismissTime` of 500 ms is over.
  expect(bubble()?.textContent).toBe('two')
  await pass(500)
  expect(bubble()).toBeNull()
  state.value = 'three'
  await nextTick()
  mouse('mousemove')
  await pass(300)
  expect(bubble()?.textContent).toBe('three')
  state.value = { content: 'three', triggerAction: 'click' }
  await nextTick()
  // A change of trigger takes the bubble away without a fade, unlike turning it off above.
  expect(bubble()).toBeNull()
})

it('on click, shows again for another click; Space turns it off; so does a press outside', async () => {
  show({
    content: 'Rules',
    triggerAction: 'click',
    attachToElement: true,
    align: 'tl->bl',
    offset: [0, 0],
  })
  const space = () => host.dispatchEvent(new KeyboardEvent('keydown', { code: 'Space' }))
  // The second click comes while the bubble shows and must not turn it off.
  for (const act of [() => mouse('click'), () => mouse('click')]) {
    act()
    await pass(300)
    expect(isShown()).toBe(true)
  }
  // The bubble's top left corner is on the host's bottom left one: 100, and 50 + 20.
  expect(bubble()?.style).toMatchObject({ left: '100px', top: '70px' })
  space()
  await pass(100)
  expect(bubble()).toBeNull()
  space()
  await pass(300)
  // A press on the host isn't one outside, though it isn't in the bubble either.
  host.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
  await pass(100)
  expect(isShown()).toBe(true)
  document.body.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
  await pass(100)
  expect(bubble()).toBeNull()
})

it('goes for good when it is turned off, though the pointer moves on', async () => {
  show('Print')
  mouse('mouseenter')
  await pass(300)
  state.value = false
  await nextTick()
  for (let moves = 0; moves < 10; moves += 1) {
    mouse('mousemove')
    await pass(30)
  }
  // Together with the moves this makes 600 ms, past the `dismissTime` of 500. If a move cancelled
  // the timer of `hide`, the bubble would still be there.
  await pass(300)
  expect(bubble()).toBeNull()
})
