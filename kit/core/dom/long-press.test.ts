/*
 * Plays touches to an element on a fake clock and counts the calls of the long-press callback.
 * Each case holds a touch for some ms, sends the events that may end it, then lets enough time
 * pass for a timer that was left running to show itself.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { addLongPressEvent } from './long-press.ts'

beforeEach(() => {
  // The time stamps of events stay real, so a `touchend` after a faked 400 ms finds hardly any
  // time gone by and cancels the press.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
})
afterEach(() => {
  vi.useRealTimers()
})

const finger = (target: Element, identifier = 0) => new Touch({ identifier, target })

it.each([
  ['a touch that is held', 600, [], 1],
  ['a touch that ends after 400 ms', 400, ['touchend'], 0],
  ['a touch that moves', 100, ['touchmove'], 0],
  ['a touch that the browser takes for scrolling', 100, ['touchcancel'], 0],
  ['a second finger', 100, ['touchstart'], 0],
])('%s', (_, ms, events, times) => {
  const element = document.createElement('div')
  const pressed = vi.fn()
  addLongPressEvent(element, pressed)
  const start = new TouchEvent('touchstart', { touches: [finger(element)] })
  element.dispatchEvent(start)
  vi.advanceTimersByTime(ms)
  const touches = [finger(element), finger(element, 1)]
  for (const type of events) element.dispatchEvent(new TouchEvent(type, { touches }))
  vi.advanceTimersByTime(1000)
  element.dispatchEvent(new TouchEvent('touchend'))
  expect(pressed).toHaveBeenCalledTimes(times)
  if (times > 0) expect(pressed).toHaveBeenCalledWith(start)
})
