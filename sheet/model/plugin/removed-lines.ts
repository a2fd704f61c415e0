import { type Axis, axes } from '../../range/coord.ts'
import type { Sheet } from '../cells/sheet.ts'
import type { SheetPlugin } from './sheet-plugin.ts'

/** What a plugin would lose with removed rows or columns, so that an undo can bring it back. */
export interface RemovedInfo {
  readonly pluginName: string
  readonly rowInfo?: unknown
  readonly colInfo?: unknown
}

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
