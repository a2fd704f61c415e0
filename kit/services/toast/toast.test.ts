/*
 * Opens real toasts in a host element of known size and checks how long they stay, how they pile
 * up and where they stand. Fake timers are in place before a toast opens, so its time passes only
 * when a case advances it. Positions are read after `nextTick`, because they are reactive data
 * that Vue draws later.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import { AlignManagerPlugin } from '#kit/core/align/align-manager.ts'
import { openToast, type ToastProps } from './open-toast.ts'

/**
 * Without the align manager `doAlign` gives up early, and toasts would stay at 0, 0.
 */
const app = createApp({}).use(AlignManagerPlugin)
let host: HTMLElement

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  host = document.body.appendChild(document.createElement('div'))
  host.style.cssText = 'position: relative; width: 400px; height: 200px'
})

afterEach(() => {
  // Lets the toasts still open run out while the timers are fake and their host is in the page.
  vi.runAllTimers()
  host.remove()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const toast = () => host.querySelector<HTMLElement>('.v-toast')

// The delay may come as a string, which `Number` turns into ms: "300" is there at 299 and gone at
// 300.
it.each<[string, ToastProps, number]>([
  ['after five seconds', {}, 5000],
  ['after five seconds for true', { delay: true }, 5000],
  ['after its own time', { delay: '300' }, 300],
])('goes %s', (_, props, time) => {
  openToast(app, host, { text: 'Saved', ...props })
  vi.advanceTimersByTime(time - 1)
  expect(toast()?.textContent).toBe('Saved')
  vi.advanceTimersByTime(1)
  expect(toast()).toBeNull()
})

it('stays while the pointer is on it, and goes once when it is closed', () => {
  const onDestroy = vi.fn()
  const opened = openToast(app, host, { interactive: true, onDestroy })
  toast()!.dispatchEvent(new MouseEvent('mouseenter'))
  vi.advanceTimersByTime(10_000)
  // Leaving starts the full five seconds anew, so after 4999 ms the toast is 1 ms from going by
  // itself. The click comes first and stops that timer, hence a single `onDestroy`.
  toast()!.dispatchEvent(new MouseEvent('mouseleave'))
  vi.advanceTimersByTime(4999)
  host.querySelector<HTMLElement>('.v-toast-close-btn')!.click()
  vi.advanceTimersByTime(10_000)
  expect([onDestroy.mock.calls.length, toast(), opened.$.isUnmounted]).toEqual([1, null, true])
})

it('piles up with others, from the edge at which they open', async () => {
  const open = (text: string, align?: string) =>
    openToast(app, host, { text, animate: false }, { align })
  host.style.height = '600px'
  for (const text of ['1', '2', '3']) open(text)
  open('4', 'b->b')
  open('5', 'b->b')
  await nextTick()
  const tops = [...host.querySelectorAll('.v-toast')].map(one => one.getBoundingClientRect())
  // Pairs of the upper and the lower toast, by order of opening. From the bottom the pile grows
  // upwards, so the fifth stands above the fourth; 8 is the gap that `freeTop` leaves.
  for (const [a, b] of [
    [0, 1],
    [1, 2],
    [4, 3],
  ] as const)
    expect(tops[b]!.top - tops[a]!.bottom).toBeCloseTo(8, 0)
})

it('keeps nothing of those before it once it has gone', () => {
  openToast(app, host)
  const second = openToast(app, host)
  expect(second.olderToasts.length).toBe(1)
  second.destroy()
  expect(second.olderToasts).toEqual([])
})

it('stands at the top centre of its element, also when the page turns', async () => {
  openToast(app, host, { text: 'Saved', animate: false }, { offset: [0, 16] })
  const place = () => toast()!.getBoundingClientRect()
  const middle = () => place().left + place().width / 2 - host.getBoundingClientRect().left
  await nextTick()
  expect(place().top - host.getBoundingClientRect().top).toBe(16)
  expect(middle()).toBeCloseTo(200, 0)
  host.style.width = '200px'
  // A new width of the host alone fires no such event, and the toast aligns again only on a
  // resize. Its middle then moves from 400 / 2 to 200 / 2.
  window.dispatchEvent(new Event('resize'))
  vi.advanceTimersByTime(20)
  await nextTick()
  expect(middle()).toBeCloseTo(100, 0)
})
