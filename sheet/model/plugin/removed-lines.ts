import { type Axis, axes } from '../../range/coord.ts'
import type { Sheet } from '../cells/sheet.ts'
import type { RemovedInfo } from './restore-data.ts'
import type { SheetPlugin } from './sheet-plugin.ts'

/**
 * Has the plugin say what lines about to be removed hold. It says nothing by undefined; the rest comes
 * back to its `repairRow` or `repairCol`.
 */
export function saveRemovedLines(
  plugin: SheetPlugin,
  read: (axis: Axis, start: number, count: number) => unknown,
): void {
  for (const axis of axes) {
    const name = axis === 'row' ? 'Row' : 'Col'
    plugin.addHook(
      `collectRemoved${name}Info`,
      (_: Sheet, removed: RemovedInfo[], start: number, count: number) => {
        const info = read(axis, start, count)
        if (info === undefined) return
        removed.push({ pluginName: plugin.pluginName, [`${axis}Info`]: info })
      },
    )
  }
}
