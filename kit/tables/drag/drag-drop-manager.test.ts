/*
 * Drives a DragDropManager with mouse events on squares that stand side by side, and compares the
 * callbacks that ran, gathered in steps, with the expected order. The source covers x 0 to 100;
 * zones match it by their shared draggingId, without being registered with it. Hits depend on
 * elementFromPoint, so the tests need an environment that lays the page out.
 */
import { afterEach, beforeEach, expect, it } from 'vitest'
import { DragDropManager } from './drag-drop-manager.ts'
import { DragDropTarget, type DragSourceOptions } from './drag-drop-target.ts'
import { DragZone, type DragZoneOptions } from './drag-zone.ts'

let manager: DragDropManager
let steps: string[]

beforeEach(() => {
  manager = new DragDropManager()
  steps = []
})
// The listeners of a press sit on the root element, which this leaves alone, so each test has to
// end its own drag.
afterEach(() => {
  document.body.replaceChildren()
})

/** A square of 100 px, the page's next to the right */
function addSquare(place: number): HTMLElement {
  const square = document.body.appendChild(document.createElement('div'))
  // Fixed, so client coordinates hold: place 2 covers x 200 to 300, with 250 in its middle.
  square.style.cssText = `position: fixed; top: 0; left: ${place * 100}px; width: 100px; height: 100px`
  return square
}

const step = (text: string) => () => {
  steps.push(text)
}

function addZone(name: string, place: number, options: DragZoneOptions = {}): DragZone {
  const reports = {
    notifyEnter: step(`${name} entered`),
    notifyOver: step(`${name} over`),
    notifyOut: step(`${name} left`),
    notifyDrop: step(`${name} drop`),
  }
  const zone = new DragZone(addSquare(place), { ...reports, draggingId: 'test', ...options })
  manager.registerDragZone(zone)
  return zone
}

function addSource(options: DragSourceOptions = {}): HTMLElement {
  const source = new DragDropTarget(addSquare(0), {
    onDragEnter: step('enter'),
    onDragOver: step('over'),
    onDragOut: step('out'),
    onDrop: (_event, _zone, _source, { valid }) => steps.push(valid ? 'valid' : 'invalid'),
    endDrag: step('end'),
    draggingId: 'test',
    ...options,
  })
  manager.registerDragTarget(source)
  return source.el!
}

function mouse(type: string, x: number, target?: Element): void {
  const position = { clientX: x, clientY: 50, bubbles: true, cancelable: true }
  // Moves must hit the topmost element, since a zone without isOver counts only when it contains
  // the event's target.
  const element = target ?? document.elementFromPoint(x, 50)!
  element.dispatchEvent(new MouseEvent(type, position))
}

it('tells source and zones of each step, in a fixed order', () => {
  addZone('A', 1)
  addZone('B', 2)
  const source = addSource()
  mouse('mousedown', 50, source)
  mouse('mousemove', 150)
  mouse('mousemove', 250)
  mouse('mouseup', 250)
  // At 250 the source hears over, with B, before it leaves A, as isEnteringZone is still true. The
  // release repeats the move first, which gives the last over.
  expect(steps).toEqual([
    ...['enter', 'A entered'],
    ...['over', 'B over', 'A left', 'out', 'enter', 'B entered'],
    ...['over', 'B over', 'B drop', 'valid', 'end'],
  ])
  expect(document.querySelector('.v-dd-ghost')).toBeNull()
})

it('ends a press that has not become a drag as an invalid drop', () => {
  addZone('A', 0)
  const source = addSource()
  mouse('mousedown', 50, source)
  // 5 px is below the threshold of 10, so A hears nothing, though it is under the pointer.
  mouse('mousemove', 55)
  mouse('mouseup', 55)
  expect(steps).toEqual(['invalid', 'end'])
})

it('drops nothing when the browser takes the touch over', () => {
  addZone('A', 1)
  const source = addSource()
  mouse('mousedown', 50, source)
  mouse('mousemove', 150)
  document.documentElement.dispatchEvent(new Event('touchcancel'))
  // The cancel leaves A first and clears preEnterZone, so A gets no drop and the source's is
  // invalid.
  expect(steps).toEqual(['enter', 'A entered', 'A left', 'out', 'invalid', 'end'])
})

it('lets text be selected again, also after a release outside the window', () => {
  const allowed = () => true
  document.onselectstart = allowed
  const source = addSource()
  mouse('mousedown', 50, source)
  mouse('mousemove', 150)
  expect(document.onselectstart).not.toBe(allowed)
  // The source still counts as dragging, so it ignores this press; the mouseup after it ends the
  // first drag.
  mouse('mousedown', 50, source)
  mouse('mouseup', 50)
  expect(document.onselectstart).toBe(allowed)
  document.onselectstart = null
})

it('drags on after a callback has failed', () => {
  addZone('A', 1)
  const fail = () => {
    throw new Error('not now')
  }
  const source = addSource({ onBeforeDrop: fail })
  for (let i = 0; i < 2; i += 1) {
    mouse('mousedown', 50, source)
    mouse('mousemove', 150)
    // Called directly, since an error in a listener doesn't come out of dispatchEvent. A touchend
    // makes no last move, so no over is noted.
    expect(() => manager.handleMouseUp(new Event('touchend'))).toThrow('not now')
  }
  // Were isDragging still true after the error, the second round would do nothing.
  expect(steps).toEqual(['enter', 'A entered', 'A drop', 'enter', 'A entered', 'A drop'])
})

it('lets go of a source whose callback fails at the press or the release', () => {
  addZone('A', 1)
  const fail = () => {
    throw new Error('not now')
  }
  const unwilling = new DragDropTarget(addSquare(0), { onBeforeDrag: fail })
  expect(() => manager.handleMouseDown(new MouseEvent('mousedown'), unwilling)).toThrow('not now')
  expect(manager.currentDragTarget).toBeUndefined()

  mouse('mousedown', 50, addSource({ onDragOut: fail }))
  mouse('mousemove', 150)
  // Never dispatched, so it has no target and no zone matches: onDragOut throws in the last move,
  // before the release.
  const release = new MouseEvent('mouseup', { clientX: 20 })
  expect(() => manager.handleMouseUp(release)).toThrow('not now')
  expect([manager.currentDragTarget, manager.ghostEl]).toEqual([undefined, undefined])
})

it('marks the ghost with all classes that a hook gives, and takes them off again', () => {
  addZone('A', 1)
  const source = addSource({ onDragEnter: () => 'fits here', invalidGhostCls: 'no' })
  mouse('mousedown', 50, source)
  mouse('mousemove', 150)
  // A live list, so it also shows the change after the next move.
  const { classList } = document.querySelector('.v-dd-ghost')!
  expect([...classList]).toEqual(expect.arrayContaining(['fits', 'here']))
  mouse('mousemove', 20)
  expect([...classList]).not.toContain('here')
  mouse('mouseup', 20)
})

it('prefers the zone of the higher order, and gives the ghost no markup that acts', () => {
  addZone('low', 1)
  const high = addZone('high', 1, { order: 20 })
  const getTargetContent = () => '<b>Row</b><img src=x onerror="alert(1)">'
  const source = addSource({ getTargetContent })
  mouse('mousedown', 50, source)
  mouse('mousemove', 150)
  // Checked before the release, which clears preEnterZone and removes the ghost.
  expect(manager.preEnterZone).toBe(high)
  const ghost = document.querySelector('.v-dd-ghost')!
  expect([ghost.textContent, ghost.querySelector('[onerror]')]).toEqual(['Row', null])
  mouse('mouseup', 150)
})
