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
let pans: Point[]
let pinch: PinchZoom

beforeEach(() => {
  useConfigStore().init({ rootEl: document.body, hideHeader: true })
  // The fitting box ends 60 px above the bottom, so its centre is (200, 200).
  useViewStore().updateSize({ width: 400, height: 460 })
  ratio = 1
  pans = []
  pinch = bindPinchZoom(
    element,
    () => ratio,
    newRatio => {
      ratio = newRatio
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
  touch('touchstart', [150, 200], [250, 200])
  touch('touchmove', [150, 200], [300, 200])
  expect(ratio).toBe(1.5)
  // The fingers' centre moved by 25 px and lies 25 px beside the middle, which grew by half.
  expect(pans).toEqual([[-12.5, 0]])
  touch('touchmove', [150, 200], [200, 200])
  expect(ratio).toBe(0.5)
})

it('starts only once the fingers are apart', () => {
  touch('touchstart', [200, 200], [200, 200])
  touch('touchmove', [200, 200], [300, 200])
  expect(ratio).toBe(1)
  touch('touchmove', [200, 200], [400, 200])
  expect(ratio).toBe(2)
})
