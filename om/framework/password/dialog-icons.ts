/*
 * Registers the lock and close icons that the password dialog shows by name. Importing the module
 * is enough, as the calls run on load.
 */
import { drawIcon } from '#kit/core/icon/drawing.ts'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'

const width = 1.75

registerIcon(
  'icn-lock',
  drawIcon({
    grid: 24,
    parts: [
      { path: 'M5.5 10.5h13v10h-13z', line: width },
      { path: 'M8 10.5V8a4 4 0 0 1 8 0v2.5M12 14.5v2', line: width },
    ],
  }),
)
registerIcon(
  'icn-search-close',
  drawIcon({ grid: 24, parts: [{ path: 'M7 7l10 10M17 7L7 17', line: width }] }),
)
