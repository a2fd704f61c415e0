/*
 * Exercises the window manager on a page element of fixed size, with plain objects standing in for
 * windows. They write down the stacking level and the place that the manager gives them, and the
 * tests compare these numbers. Opening a window also brings it to the front, so the order of the
 * calls is the first stacking order. Each test starts with a new desktop and manager.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import type { ManagedWindow } from './managed-window.ts'
import { WindowManager } from './window-manager.ts'

let desktop: HTMLElement
let manager: WindowManager

beforeEach(() => {
  desktop = document.createElement('div')
  desktop.style.cssText = 'width: 500px; height: 400px'
  document.body.replaceChildren(desktop)
  manager = new WindowManager(undefined, desktop)
})
afterEach(() => desktop.remove())

interface TestWindow extends ManagedWindow {
  zIndex: number
  place: readonly number[]
}

/** A registered window of 300 by 200 px */
function open(id: string, more: Partial<ManagedWindow> = {}): TestWindow {
  // The setters write to this same object, which is also the one registered. `more` is spread
  // last, so a test can replace any default.
  const window: TestWindow = {
    id,
    ovc: true,
    showWindow: true,
    zIndex: 0,
    place: [],
    setZIndex: zIndex => {
      window.zIndex = zIndex
    },
    getZIndex: () => window.zIndex,
    getWidth: () => 300,
    getHeight: () => 200,
    setPosition: (...place) => {
      window.place = place
    },
    ...more,
  }
  manager.register(window)
  manager.bringToFront(window)
  return window
}

/** A modal window above its owner */
function openAbove(owner: ManagedWindow, id: string): TestWindow {
  // Sharing `getTopWin` puts both windows in one group, where a modal window lies above its owner
  // whatever their access times.
  const isOwner = (window: ManagedWindow) => window === owner || window.id === id
  const group = { owner, getTopWin: () => owner, hasOwnerWin: isOwner, isModalized: () => true }
  return open(id, group)
}

const levels = (...windows: readonly TestWindow[]) => windows.map(({ zIndex }) => zIndex)

describe('the order of windows', () => {
  it('puts the one that is used last on top, also within a millisecond', () => {
    const [a, b, c] = [open('a'), open('b'), open('c')]
    expect(levels(a, b, c)).toEqual([9000, 9010, 9020])
    manager.bringToFront(a)
    expect([levels(a, b, c), manager.getActive()?.id]).toEqual([[9020, 9000, 9010], 'a'])
  })

  it('stays when nobody uses a window', () => {
    const [a, b] = [open('a', { isSkipActive: true }), open('b', { isSkipActive: true })]
    // With both windows skipped, none becomes active, so ordering again stamps no new access time.
    for (let time = 0; time < 3; time++) manager.orderWindows()
    expect(levels(a, b)).toEqual([9000, 9010])
  })

  it('forgets an active window that is gone', () => {
    manager.unregister(open('a'))
    expect(manager.getActive()).toBeUndefined()
  })

  it('keeps the place of a hidden window free', () => {
    const [a, b, c] = [open('a'), open('b'), open('c')]
    Object.assign(b, { showWindow: false })
    manager.bringToFront(a)
    manager.bringToFront(c)
    // The hidden window still takes position 0, so the shown ones start at 9010.
    expect(levels(a, c)).toEqual([9010, 9020])
  })

  it('raises a group together, with the modal window above its owner', () => {
    const owner = open('owner')
    const child = openAbove(owner, 'child')
    const other = open('other')
    // The owner lists no `modalWin`, so it passes `other` only if using the child counts as using
    // the owner too.
    manager.bringToFront(child)
    expect(levels(other, owner, child)).toEqual([9000, 9010, 9020])
  })
})

it('masks the page right below the lowest window that needs it, however high that is', () => {
  manager.setZIndex(20_000)
  const [below, first, second] = [open('below'), open('first'), open('second')]
  manager.maskContainer('first')
  manager.maskContainer('second', { sharedMask: true })
  const mask = () => desktop.querySelector<HTMLElement>('.v-window-container-mask')
  expect(levels(below, first, second)).toEqual([20_000, 20_010, 20_020])
  // One below the lowest user, 20010 - 1. Once that one lets go, the mask follows the second:
  // 20020 - 1.
  expect(mask()!.style.zIndex).toBe('20009')
  manager.unmaskContainer('first')
  expect(mask()!.style.zIndex).toBe('20019')
  manager.unmaskContainer('second')
  expect(mask()).toBeNull()
})

it('places each window a little aside of the last, and begins anew at the edge', () => {
  const places = ['a', 'b', 'c', 'd', 'e', 'f', 'g', 'h'].map(id => open(id).place[0])
  // The seventh ends at 190 + 300 = 490 and fits in 500; the eighth would end at 520.
  expect(places).toEqual([10, 40, 70, 100, 130, 160, 190, 10])
  // Apps may begin anew themselves.
  Object.assign(manager, { offsetX: 10, offsetY: 10 })
  expect(open('i').place).toEqual([10, 10])
})
