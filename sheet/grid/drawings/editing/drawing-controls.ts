/*
 * Puts a frame and resize handles on each overlay of a selected drawing, takes them off again, and
 * tells which handle was pressed. Adding must be paired with removing, since removal takes one
 * frame and one set of handles from each overlay. The class names written by createHandle are read
 * back by getHandleDirection, so the two must change together.
 */
import { createDiv } from '../../../shared/create-div.ts'
import type { DrawingView } from '../drawing-view.ts'
import { type Direction, directions } from './resize-rect.ts'
import './drawing-controls.css'

const sides = ['n', 'e', 's', 'w'] as const

/** Gives a selected drawing its frame and handles. */
export function addControls({ overlays }: DrawingView): void {
  for (const overlay of overlays) {
    overlay.classList.add('orli-o-sh-drawing-active', 'grabbable')
    const border = createDiv('orli-o-sh-drawing-border')
    // Hosts know the sides by these classes. The engine itself gives them no look.
    border.append(...sides.map(side => createDiv(`border ${side}-draggable`)))
    const control = createDiv('orli-o-sh-drawing-control')
    control.append(...directions.map(createHandle))
    overlay.append(border, control)
  }
}

export function removeControls({ overlays }: DrawingView): void {
  for (const overlay of overlays) {
    // The mark of moving goes too, in case the drawing is deselected in the middle of a drag.
    overlay.classList.remove('orli-o-sh-drawing-active', 'grabbable', 'orli-o-sh-drawing-moving')
    overlay.querySelector(':scope > .orli-o-sh-drawing-border')?.remove()
    overlay.querySelector(':scope > .orli-o-sh-drawing-control')?.remove()
  }
}

export function setMoving({ overlays }: DrawingView, isMoving: boolean): void {
  for (const { classList } of overlays) classList.toggle('orli-o-sh-drawing-moving', isMoving)
}

/** Undefined for anything but a handle. */
export function getHandleDirection(target: EventTarget | null): Direction | undefined {
  if (!(target instanceof Element) || !target.classList.contains('handle')) return undefined
  // Whole class names are compared, so se-handle is not mistaken for e-handle, whatever the order
  // of directions.
  return directions.find(direction => target.classList.contains(`${direction}-handle`))
}

function createHandle(direction: Direction): HTMLElement {
  const handle = createDiv(`handle ${direction}-handle`)
  handle.style.cursor = `${direction}-resize`
  return handle
}
