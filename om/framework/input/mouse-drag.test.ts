/*
 * Checks the life of a mouse drag through the log its callbacks write: start, moves by distance,
 * end. Each test gets a fresh element and binding, and `answer` sets what the start callback
 * returns.
 */
import { afterEach, beforeEach, expect, it } from 'vitest'
import { bindMouseDrag } from './mouse-drag.ts'

let element: HTMLElement
let log: string[]
let answer: unknown
let unbind: () => void

beforeEach(() => {
  element = document.createElement('div')
  document.body.append(element)
  log = []
  // Only exactly false declines a drag, so undefined lets it start.
  answer = undefined
  unbind = bindMouseDrag<{ from: number }>(
    element,
    (event, drag) => {
      // Kept in the drag's shared data, so a move to 15 after a press at 10 logs "move 5".
      drag.from = event.clientX
      log.push('start')
      return answer
    },
    (event, drag) => log.push(`move ${event.clientX - drag.from!}`),
    () => log.push('end'),
  )
})

afterEach(() => element.remove())

function send(target: EventTarget, type: string, init: MouseEventInit = {}): boolean {
  // Gives false when a listener called `preventDefault`, which here means that the press was taken
  // for a drag.
  return target.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true, ...init }))
}

it('follows the pointer over the whole window until it is released', () => {
  expect(send(element, 'mousedown', { clientX: 10 })).toBe(false)
  send(window, 'mousemove', { clientX: 15 })
  send(window, 'mouseup')
  send(window, 'mousemove', { clientX: 20 })
  expect(log).toEqual(['start', 'move 5', 'end'])
})

it('leaves the press alone when the start declines or the button is another', () => {
  answer = false
  expect(send(element, 'mousedown')).toBe(true)
  expect(send(element, 'mousedown', { button: 2 })).toBe(true)
  send(window, 'mousemove')
  expect(log).toEqual(['start'])
})

it('ends a drag whose release was missed with the next press', () => {
  send(element, 'mousedown')
  // This press only ends the old drag. It starts none, so the move after it logs nothing.
  expect(send(element, 'mousedown')).toBe(false)
  send(window, 'mousemove')
  expect(log).toEqual(['start', 'end'])
})

it('ends a running drag once when it is unbound', () => {
  send(element, 'mousedown')
  unbind()
  send(window, 'mouseup')
  send(element, 'mousedown')
  expect(log).toEqual(['start', 'end'])
})
