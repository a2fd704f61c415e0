/*
 * Checks adding and removing listeners for several events, and events built from a name and a
 * record.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createDOMEvent, on, once } from './events.ts'

let element: HTMLElement
beforeEach(() => {
  element = document.body.appendChild(document.createElement('div'))
})
afterEach(() => element.remove())

it('listens for several events until told otherwise', () => {
  const listener = vi.fn()
  const remove = on(element, ['mouseup', 'touchend'], listener)
  // Listening in the capture phase keeps this registration apart from the one above; the DOM
  // ignores a second one with the same listener, type and phase.
  const options = { capture: true }
  once(element, 'mouseup', listener, options)
  for (const name of ['mouseup', 'touchend', 'mouseup']) element.dispatchEvent(new Event(name))
  // Three calls come from `on` and one from `once`.
  expect(listener).toHaveBeenCalledTimes(4)
  expect(options).toEqual({ capture: true })
  remove()
  element.dispatchEvent(new Event('mouseup'))
  expect(listener).toHaveBeenCalledTimes(4)
})

it('makes events that carry anything', () => {
  const event = createDOMEvent('keydown.enter', { pageX: 3, bubbles: false })
  expect(event).toMatchObject({ type: 'keydown', keyCode: 13, pageX: 3 })
  expect([event.bubbles, event.cancelable]).toEqual([false, true])
})
