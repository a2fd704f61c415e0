/*
 * Steps a mocked clock by hand, so that the one shared pace sees exact durations whatever the real
 * drawing takes.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { drawingPace, EndlessDrawingError } from './drawing-pace.ts'

const context = document.createElement('canvas').getContext('2d')!
let time = 1_000_000

beforeEach(() => {
  vi.spyOn(performance, 'now').mockImplementation(() => time)
})
afterEach(() => vi.restoreAllMocks())

function draw(operations: number, duration: number, canStop: boolean): void {
  for (let operation = 0; operation < operations; operation++) {
    time += duration
    drawingPace.follow(context, canStop)
  }
}

it('lets a page take its time between operations, and ends a pattern or letter that does', async () => {
  draw(1000, 100, true)
  draw(1000, 0.1, false)
  expect(() => draw(1000, 100, false)).toThrow(EndlessDrawingError)
  // The stretch ends in a microtask that was queued when it began, so this wait lets it run.
  await Promise.resolve()
  // The next one may be a single large picture.
  draw(3, 1000, false)
  // Each run counts 240 ms: its first operation begins the stretch, and the other two count 120
  // each. Without this stop between them, the 480 would exceed a desktop's 300.
  draw(1, 1, true)
  draw(3, 1000, false)
})
