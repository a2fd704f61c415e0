/*
 * Plays touches on a div and checks which gesture events come back to it. One `GestureManager`
 * serves all tests, so its gestures carry their state from one test to the next. `touch` keeps two
 * clocks in step, the fake timers and the time stamps of the events, because a long press waits
 * for a timer while double taps and swipes compare stamps. `seen` gathers each event as its type,
 * axis and direction.
 */
import { afterAll, afterEach, beforeEach, expect, it, vi } from 'vitest'
import { GestureManager } from './gesture-manager.ts'

let el: HTMLElement
let seen: string[]

const { gestures } = new GestureManager()
// It listens for the life of the page, which other tests may share.
afterAll(() => void gestures.splice(0))

beforeEach(() => {
  vi.useFakeTimers()
  el = document.body.appendChild(document.createElement('div'))
  seen = []
  for (const type of ['contextmenu', 'long-press', 'dblclick', 'swipe']) {
    el.addEventListener(type, event => {
      const { axis, direction } = event as Event & { axis?: string; direction?: string }
      seen.push([type, axis, direction].filter(Boolean).join(' '))
    })
  }
})

afterEach(() => {
  vi.runAllTimers()
  vi.useRealTimers()
  el.remove()
})

type Point = readonly [x: number, y: number]

/** ms since the test began */
let now = 0
/** Tests must not look like one long row of quick taps. */
let testStart = 0

/** Sends touches as a finger does; timers run up to the time `at` first. */
function touch(type: 'start' | 'move' | 'end' | 'cancel', at: number, ...points: Point[]) {
  // A test that advances the timers itself must also set `now`, or the next call runs them too
  // far.
  vi.advanceTimersByTime(at - now)
  now = at
  const touches = points.map(
    ([clientX, clientY], identifier) => new Touch({ identifier, target: el, clientX, clientY }),
  )
  // On "end" no finger is left in `touches`, so the lifted ones are found only in
  // `changedTouches`.
  const event = new TouchEvent(`touch${type}`, {
    bubbles: true,
    touches: type === 'end' ? [] : touches,
    changedTouches: touches,
  })
  // The own property hides the read-only `timeStamp` of the event.
  Object.defineProperty(event, 'timeStamp', { value: testStart + at })
  el.dispatchEvent(event)
}

beforeEach(() => {
  now = 0
  testStart += 10_000
})

it('reports a held finger once, while it is still down', () => {
  touch('start', 0, [5, 5])
  vi.advanceTimersByTime(499)
  expect(seen).toEqual([])
  vi.advanceTimersByTime(1)
  expect(seen).toEqual(['contextmenu', 'long-press'])
  now = 500
  // 800 ms is past the limit of 500, yet the timer has reported already, so the end adds nothing.
  touch('end', 800, [5, 5])
  expect(seen).toHaveLength(2)
})

it.each<[string, () => void]>([
  ['is lifted early', () => touch('end', 400, [5, 5])],
  ['moves', () => touch('move', 400, [6, 5])],
  ['is joined by a second', () => touch('start', 400, [5, 5], [90, 90])],
  ['is taken away by the system', () => touch('cancel', 400, [5, 5])],
])('reports no long press when the finger %s', (_, interrupt) => {
  touch('start', 0, [5, 5])
  interrupt()
  vi.advanceTimersByTime(2000)
  expect(seen).toEqual([])
})

// The second end comes 2000 ms after the only start heard. It stays silent because the first end
// has settled that touch.
it('takes no touch whose start an element has kept to itself for a long press', () => {
  touch('start', 0, [5, 5])
  touch('end', 100, [5, 5])
  touch('end', 2000, [5, 5])
  expect(seen).toEqual([])
})

// The diagonal step first counts as vertical, then fails in the same move, as 80 px sideways is
// more than the 50 allowed.
it.each<[string, Point[], string[]]>([
  ['down', [[0, 120]], ['swipe vertical down']],
  ['left', [[-60, 10]], ['swipe horizontal left']],
  ['diagonally in one step', [[80, 80]], []],
  ['too far', [[-1200, 0]], []],
  [
    'round a corner',
    [
      [60, 0],
      [60, -60],
    ],
    [],
  ],
])('follows a finger that moves %s', (_, steps, events) => {
  touch('start', 0, [0, 0])
  for (const step of steps) touch('move', now + 100, step)
  touch('end', now + 50, steps.at(-1)!)
  expect(seen).toEqual(events)
})

// Time runs from the first start: 320 ms is too slow although the second tap itself took only 170.
it.each<[string, Point, number, string[]]>([
  ['near and quick', [49, 0], 250, ['dblclick']],
  ['too far apart', [50, 0], 250, []],
  ['too slow', [10, 0], 320, []],
])('takes two taps for a double click: %s', (_, second, end, events) => {
  touch('start', 0, [0, 0])
  touch('end', 50, [0, 0])
  touch('start', 150, second)
  touch('end', end, second)
  expect(seen).toEqual(events)
})

it('takes two fingers neither for two taps nor for a swipe', () => {
  touch('start', 0, [0, 0])
  touch('start', 20, [0, 0], [40, 0])
  touch('end', 60, [0, 0], [40, 0])
  touch('start', 1000, [0, 0], [0, 40])
  touch('move', 1100, [0, -80], [0, 120])
  touch('end', 1150, [0, -80], [0, 120])
  expect(seen).toEqual([])
})
