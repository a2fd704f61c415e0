import { clampValue } from '#kit/core/clamp-value.ts'
import { canDrag } from '#kit/core/dom/pointer-drag.ts'
import type { WindowPlace } from '../window/placed-window.ts'
import type { WindowProperty } from '../window/window-geometry.ts'
import './resize-handles.css'

/** The corners and edges by which something is resized */
export const handles = ['nw', 'ne', 'sw', 'se', 'n', 's', 'w', 'e'] as const
export type Handle = (typeof handles)[number]

/** They stand in an element of the class "v-window-resizable". */
export function renderHandles(
  shown: readonly Handle[],
  onPress: (handle: Handle, press: MouseEvent | TouchEvent) => void,
) {
  return shown.map(handle => {
    const press = (event: MouseEvent | TouchEvent) => {
      if (canDrag(event)) onPress(handle, event)
    }
    const attributes = {
      class: ['handler', `v-window-resizable-${handle}`],
      onMousedown: press,
      onTouchstart: press,
    }
    return <div key={handle} {...attributes} />
  })
}

/**
 * The place of a window one of whose edges or corners was dragged by `dx` and `dy` px. It keeps to the
 * window's limits. At its left and top the window isn't dragged out of the container, nor further out
 * where it reaches beyond it already.
 */
export function resizePlace(
  start: WindowPlace,
  handle: Handle,
  [dx, dy]: readonly [number, number],
  limits: Partial<WindowProperty>,
): WindowPlace {
  const { minWidth = 0, maxWidth = Number.POSITIVE_INFINITY } = limits
  const { minHeight = 0, maxHeight = Number.POSITIVE_INFINITY } = limits
  let { top, left, width, height } = start
  if (handle.includes('e')) width = clampValue(width + dx, minWidth, maxWidth)
  if (handle.includes('s')) height = clampValue(height + dy, minHeight, maxHeight)
  if (handle.includes('w')) {
    width = clampValue(width - Math.max(dx, Math.min(-start.left, 0)), minWidth, maxWidth)
    left = start.left + start.width - width
  }
  if (handle.includes('n')) {
    height = clampValue(height - Math.max(dy, Math.min(-start.top, 0)), minHeight, maxHeight)
    top = start.top + start.height - height
  }
  return { top, left, width, height }
}
