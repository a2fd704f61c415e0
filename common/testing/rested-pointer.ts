import { beforeEach } from 'vitest'
import { askDevTools } from './dev-tools.ts'

// The browser's pointer stays where the last test left it, also that of another file, and what
// opens beneath it counts as hovered. So each test begins with the pointer outside of the page.

let isInside = true
addEventListener(
  'mousemove',
  ({ isTrusted }) => {
    isInside ||= isTrusted
  },
  true,
)

beforeEach(async () => {
  if (!isInside) return
  await askDevTools('Input.dispatchMouseEvent', { type: 'mouseMoved', x: -1, y: -1 })
  isInside = false
})
