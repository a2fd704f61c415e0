import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { bindPinchZoom, type PinchZoom } from './pinch.ts'

// The gesture library looks once, when it loads, whether there is a touch screen.
vi.hoisted(() => {
  window.ontouchstart = null
})

type Point = readonly [x: number, y: number]

const element = document.createElement('div')
element.style.cssText = 'width: 400px; height: 400px'
document.body.append(element)
let ratio: number
let largestRatio: number
let leastRatio: number
let centers: Point[]
let pans: Point[]
let pinch: PinchZoom

beforeEach(() => {
  ratio = 1
  largestRatio = 8
  leastRatio = 0
  centers = []
  pans = []
  pinch = bindPinchZoom(element, {
    getRatio: () => ratio,
    setRatio(newRatio, { x, y }) {
      ratio = Math.min(newRatio, largestRatio)
      centers.push([x, y])
    },
    getLeastRatio: () => leastRatio,
    pan: (x, y) => pans.push([x, y]),
  })
})

afterEach(() => {
  touch('touchend')
  pinch.clean()
})

function touch(type: string, ...fingers: readonly Point[]): void {
  const touches = fingers.map(
    ([clientX, clientY], identifier) =>
      new Touch({ identifier, target: element, clientX, clientY }),
  )
  const event = { touches, targetTouches: touches, changedTouches: touches, bubbles: true }
  element.dispatchEvent(new TouchEvent(type, event))
}

it('zooms by how far the fingers spread, and keeps the content under them', () => {
  touch('touchstart', [250, 200], [350, 200])
  touch('touchmove', [250, 200], [400, 200])
  expect([ratio, centers.pop(), pans.pop()]).toEqual([1.5, [300, 200], [-25, 0]])
  touch('touchmove', [250, 200], [550, 200])
  expect([ratio, centers.pop(), pans.pop()]).toEqual([3, [325, 200], [-75, 0]])
})

it('lets the content rest where the zoom ends', () => {
  largestRatio = 2
  touch('touchstart', [250, 200], [350, 200])
  touch('touchmove', [200, 200], [400, 200])
  touch('touchmove', [150, 200], [450, 200])
  expect([ratio, pans.pop()]).toEqual([2, [0, 0]])
})

it('starts only once the fingers are apart', () => {
  touch('touchstart', [200, 200], [200, 200])
  touch('touchmove', [200, 200], [300, 200])
  expect(ratio).toBe(1)
  touch('touchmove', [200, 200], [400, 200])
  expect(ratio).toBe(2)
})

it('has what fingers leave too small grow back, unless something else zooms meanwhile', async () => {
  leastRatio = 0.5
  const squeeze = () => {
    touch('touchstart', [200, 200], [300, 200])
    touch('touchmove', [245, 200], [255, 200])
    expect(ratio).toBeLessThan(0.5)
    touch('touchend')
  }
  squeeze()
  await expect.poll(() => ratio).toBe(0.5)
  expect(centers.pop()).toEqual([250, 200])

  squeeze()
  ratio = 0.3
  await new Promise(done => setTimeout(done, 300))
  expect(ratio).toBe(0.3)
})
