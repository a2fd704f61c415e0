/*
 * Feeds wheel events to the handler and reads its zoom steps as a string of plus and minus signs.
 * `turn` tells whether the browser's own action was cancelled.
 */
import { beforeEach, expect, it } from 'vitest'
import { wheelZoomHandler } from './wheel-zoom.ts'

let steps: string
let turn: (deltaY: number, init?: WheelEventInit) => boolean

beforeEach(() => {
  steps = ''
  const handle = wheelZoomHandler(
    () => {
      steps += '+'
    },
    () => {
      steps += '-'
    },
  )
  turn = (deltaY, init = { ctrlKey: true }) => {
    const event = new WheelEvent('wheel', { deltaY, cancelable: true, ...init })
    handle(event)
    return event.defaultPrevented
  }
})

it('zooms one step per notch, and only while Ctrl is held', () => {
  expect(turn(-100, {})).toBe(false)
  expect(turn(-100)).toBe(true)
  turn(-100)
  turn(100)
  expect(steps).toBe('++-')
})

it('sums the many small turns of a touchpad up to steps', () => {
  // The first turn zooms at once; the ten after it add up to 50, one more step.
  for (let i = 0; i < 11; i++) turn(-5)
  expect(steps).toBe('++')
})
