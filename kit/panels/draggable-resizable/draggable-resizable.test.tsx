/*
 * Drives the box with real keys and with mouse and touch events made by hand, and compares the
 * places it reports at the end of each gesture. The gestures within a test build on each other:
 * the box keeps its own place, so each one starts where the last one ended, although the props
 * stay the same.
 */
import { expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { nextTick, ref } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import { DraggableResizable } from './draggable-resizable.tsx'

it('is moved and resized by key and by mouse, and never leaves its parent', async () => {
  const told: unknown[] = []
  const host = mount(() => (
    <div style="position: fixed; left: 0; top: 0; width: 300px; height: 200px">
      <DraggableResizable
        left={10}
        top={10}
        width={100}
        height={50}
        onDragEnd={place => told.push(place)}
        onResizeEnd={place => told.push(place)}
      />
    </div>
  ))
  const box = host.querySelector<HTMLElement>('.v-draggable-resizable')!
  box.focus()
  await userEvent.keyboard('{ArrowDown}{Shift>}{ArrowRight}{/Shift}')
  expect(told).toEqual([
    { left: 10, top: 20, width: 100, height: 50 },
    { left: 10, top: 20, width: 110, height: 50 },
  ])

  const mouse = (target: Element, type: string, clientX: number, clientY: number) =>
    target.dispatchEvent(new MouseEvent(type, { bubbles: true, clientX, clientY }))
  // Only the distance from the press counts, so the same starting point serves for the box and for
  // a handle. The moves go to the root element, since a mouse that has been pressed is followed
  // outside the box, too.
  const drag = (target: Element, x: number, y: number) => {
    mouse(target, 'mousedown', 20, 30)
    mouse(document.documentElement, 'mousemove', 20 + x, 30 + y)
    mouse(document.documentElement, 'mouseup', 20 + x, 30 + y)
  }
  // Far past the corner: left stops at 300 - 110 = 190, and top at 0.
  drag(box, 900, -900)
  expect(told[2]).toEqual({ left: 190, top: 0, width: 110, height: 50 })
  await vi.waitFor(() => expect(box.style.left).toBe('190px'))
  // The lower edge may go down to the parent's: with top at 0 that makes a height of 200.
  drag(box.querySelector('.v-window-resizable-s')!, 0, 900)
  expect(told[3]).toEqual({ left: 190, top: 0, width: 110, height: 200 })
})

it('stays where it is once it may not be moved, under a press that goes on, too', async () => {
  const isDraggable = ref(true)
  const told: unknown[] = []
  const host = mount(() => (
    <DraggableResizable draggable={isDraggable.value} onDragEnd={place => told.push(place)} />
  ))
  const mouse = (target: Element, type: string, clientX: number) =>
    target.dispatchEvent(new MouseEvent(type, { bubbles: true, clientX }))
  mouse(host.querySelector('.v-draggable-resizable')!, 'mousedown', 20)
  isDraggable.value = false
  // The changed prop reaches the component only with the next render; the move has to come after
  // that.
  await nextTick()
  mouse(document.documentElement, 'mousemove', 90)
  mouse(document.documentElement, 'mouseup', 90)
  expect(told).toEqual([])
})

it('leaves the button of the menu alone, at its edges, too', () => {
  const told = vi.fn()
  const host = mount(() => <DraggableResizable onDragEnd={told} onResizeEnd={told} />)
  const mouse = (target: Element, type: string, clientX: number) =>
    target.dispatchEvent(new MouseEvent(type, { bubbles: true, button: 2, clientX }))
  // Once on the box, which would drag it, and once on its left edge, which would resize it.
  for (const part of ['.v-draggable-resizable', '.v-window-resizable-w']) {
    mouse(host.querySelector(part)!, 'mousedown', 0)
    mouse(document.documentElement, 'mousemove', 50)
    mouse(document.documentElement, 'mouseup', 50)
  }
  expect(told).not.toHaveBeenCalled()
})

it('follows the finger that holds it, not another one on the page', () => {
  const told: unknown[] = []
  const host = mount(() => <DraggableResizable onDragEnd={place => told.push(place)} />)
  // Makes the host the box's offset parent, as large as the viewport, so that there is room to
  // move a box of 200 px to the right.
  Object.assign(host.style, { position: 'fixed', inset: '0' })
  const box = host.querySelector('.v-draggable-resizable')!
  const touch = (target: Element, type: string, pageX: number) => {
    const targetTouches = [new Touch({ identifier: 0, target, pageX })]
    target.dispatchEvent(new TouchEvent(type, { bubbles: true, cancelable: true, targetTouches }))
  }
  touch(box, 'touchstart', 10)
  touch(box, 'touchmove', 30)
  // A touch event goes to the element where its finger came down, so these two belong to a finger
  // outside the box. They must neither move it nor end the drag: the result is 40 - 10 = 30.
  touch(document.body, 'touchmove', 200)
  touch(document.body, 'touchend', 200)
  touch(box, 'touchmove', 40)
  touch(box, 'touchend', 40)
  expect(told).toEqual([{ left: 30, top: 0, width: 200, height: 200 }])
})
