import { type Axis, axes } from '../../range/coord.ts'
import type { Sheet } from '../cells/sheet.ts'
import { getRemovedInfoHook } from './line-hooks.ts'
import type { RemovedInfo } from './restore-data.ts'
import type { SheetPlugin } from './sheet-plugin.ts'

/**
 * Saves what the plugin holds of rows and columns when they are removed. An undo hands what `read` gave to the
 * plugin's `repairRow` or `repairCol`; undefined means that there is nothing to save.
 */
export function saveRemovedLines(
  plugin: SheetPlugin,
  read: (axis: Axis, start: number, count: number) => unknown,
): void {
  for (const axis of axes) {
    plugin.addHook(
      getRemovedInfoHook(axis),
      (_: Sheet, removed: RemovedInfo[], start: number, count: number) => {
        const info = read(axis, start, count)
        if (info === undefined) return
        removed.push({ pluginName: plugin.pluginName, [`${axis}Info`]: info })
      },
    )
  }
}
