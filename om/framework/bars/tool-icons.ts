/*
 * Draws the icons of the bar's buttons and registers them while the module loads, so importing it
 * is enough to make their names known.
 */
import { drawIcon } from '#kit/core/icon/drawing.ts'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'

/**
 * Both circles run from 3.5 to 20.5 on the grid of 24.
 */
const drawings = {
  'icn-cursor-arrow': 'M6 3.5v14.2l3.7-3.4 2.5 5.7 2.6-1.1-2.5-5.6h5.2z',
  'icn-cursor-hand-tool':
    'M8 12V6.3a1.5 1.5 0 0 1 3 0V11 4.5a1.5 1.5 0 0 1 3 0V11 6a1.5 1.5 0 0 1 3 0v9c0 3.3-2.2 5.5-5.2 5.5-2.4 0-3.7-1-4.9-3l-2.6-4.4c-.9-1.6 1-2.9 2.2-1.6z',
  'icn-zoomout': 'M12 3.5a8.5 8.5 0 1 0 0 17 8.5 8.5 0 1 0 0-17M8 12h8',
  'icn-zoomin': 'M12 3.5a8.5 8.5 0 1 0 0 17 8.5 8.5 0 1 0 0-17M8 12h8M12 8v8',
}

for (const [name, path] of Object.entries(drawings)) {
  registerIcon(name, drawIcon({ grid: 24, parts: [{ path, line: 1.5 }] }))
}
