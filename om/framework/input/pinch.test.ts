/*
 * Drives `bindPinchZoom` with made-up touch events against a simple target that records what it is
 * told. The target keeps its ratio in `ratio`, the held and moved points in `places`, and the
 * overshoot in `pulledBy`. Tests that wait for the return animation poll these values, since it
 * runs in animation frames.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { bindPinchZoom, type PinchZoom } from './pinch.ts'

// The gesture library looks once, when it loads, whether there is a touch screen.
vi.hoisted(() => {
  // Hoisted above the imports, or the library would have loaded before the property exists.
  window.ontouchstart = null
})

type Point = readonly [x: number, y: number]

const element = document.createElement('div')
element.style.cssText = 'width: 400px; height: 400px'
document.body.append(element)
let ratio: number
let largestRatio: number
let leastRatio: number
/** Where the content was taken hold of, and where it was brought since */
let places: Point[]
/** how far beyond its end the content is pulled */
let pulledBy: number
let pinch: PinchZoom

beforeEach(() => {
  ratio = 1
  largestRatio = 8
  leastRatio = 0
  places = []
  pulledBy = 0
  pinch = bindPinchZoom(element, {
    getRatio: () => ratio,
    getLeastRatio: () => leastRatio,
    hold(held) {
      places.push([held.x, held.y])
      return (newRatio, { x, y }, pull) => {
        ratio = Math.min(newRatio, largestRatio)
        places.push([x, y])
        // Content ends at y 300 in this target: a center at 320 with a pull of 1 gives 20, and
        // less as the pull falls to 0.
        pulledBy = Math.max(0, y - 300) * pull
        return pulledBy > 0
      }
    },
  })
})

afterEach(() => {
  // Ends a pinch that a test left running, before the binding goes.
  touch('touchend')
  pinch.clean()
})

function touch(type: string, ...fingers: readonly Point[]): void {
  // The index serves as identifier, so a finger stays the same one from event to event.
  const touches = fingers.map(
    ([clientX, clientY], identifier) =>
      new Touch({ identifier, target: element, clientX, clientY }),
  )
  const event = { touches, targetTouches: touches, changedTouches: touches, bubbles: true }
  element.dispatchEvent(new TouchEvent(type, event))
}

it('zooms by how far the fingers spread, and keeps between them what was there', () => {
  touch('touchstart', [250, 200], [350, 200])
  touch('touchmove', [250, 200], [400, 200])
  // The distance grows from 100 to 150, so the ratio is 1.5, and the middle moves from 300 to 325.
  expect([ratio, ...places]).toEqual([1.5, [300, 200], [325, 200]])
  touch('touchmove', [250, 200], [550, 200])
  expect([ratio, places.at(-1)]).toEqual([3, [400, 200]])
})

it('brings content back that fingers have pulled beyond its end', async () => {
  touch('touchstart', [200, 200], [300, 200])
  touch('touchmove', [200, 320], [300, 320])
  expect(pulledBy).toBe(20)
  touch('touchend')
  await expect.poll(() => pulledBy).toBe(0)
  expect(ratio).toBe(1)
})

it('starts only once the fingers are apart', () => {
  touch('touchstart', [200, 200], [200, 200])
  touch('touchmove', [200, 200], [300, 200])
  // The fingers began on one point, so this move only sets the starting distance of 100. The next
  // one, at 200, doubles the ratio.
  expect(ratio).toBe(1)
  touch('touchmove', [200, 200], [400, 200])
  expect(ratio).toBe(2)
})

it('has what fingers leave too small grow back, unless something else zooms meanwhile', async () => {
  leastRatio = 0.5
  const squeeze = () => {
    touch('touchstart', [200, 200], [300, 200])
    // From 100 px down to 10 leaves a tenth of the starting ratio, well below the least.
    touch('touchmove', [245, 200], [255, 200])
    expect(ratio).toBeLessThan(0.5)
    touch('touchend')
  }
  squeeze()
  await expect.poll(() => ratio).toBe(0.5)
  expect(places.at(-1)).toEqual([250, 200])

  squeeze()
  // The animation stops when the ratio isn't the one it set last. The wait outlasts its 180 ms.
  ratio = 0.3
  await new Promise(done => setTimeout(done, 300))
  expect(ratio).toBe(0.3)
})
