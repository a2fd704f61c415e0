import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useConfigStore } from '#om/shell/stores/config.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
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
let pans: Point[]
let pinch: PinchZoom

beforeEach(() => {
  useConfigStore().init({ rootEl: document.body, hideHeader: true })
  // The fitting box ends 60 px above the bottom, so its centre is (200, 200).
  useViewStore().updateSize({ width: 400, height: 460 })
  ratio = 1
  largestRatio = 8
  pans = []
  pinch = bindPinchZoom(
    element,
    () => ratio,
    newRatio => {
      ratio = Math.min(newRatio, largestRatio)
    },
    (x, y) => pans.push([x, y]),
  )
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
  expect(ratio).toBe(1.5)
  // What was 100 px beside the middle is 150 px beside it now, and the fingers are at 125.
  expect(pans.pop()).toEqual([25, 0])
  touch('touchmove', [250, 200], [550, 200])
  expect(ratio).toBe(3)
  // From 125 px to 250 px, with the fingers at 200.
  expect(pans.pop()).toEqual([50, 0])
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
