import { askDevTools } from './dev-tools.ts'

let isInside = true
addEventListener(
  'mousemove',
  ({ isTrusted }) => {
    isInside ||= isTrusted
  },
  true,
)

/**
 * Has a test begin with the pointer outside of the page: the browser's stays where the last test left it, also that of
 * another file, and what opens beneath it counts as hovered.
 */
export async function restPointer(): Promise<void> {
  if (!isInside) return
  await askDevTools('Input.dispatchMouseEvent', { type: 'mouseMoved', x: -1, y: -1 })
  isInside = false
}
