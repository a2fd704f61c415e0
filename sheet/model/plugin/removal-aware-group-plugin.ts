import type { Sheet } from '../cells/sheet.ts'
import type { Axis } from '../range/coord.ts'
import { SheetGroupPlugin } from './sheet-group-plugin.ts'

/** What a plugin would lose with removed rows or columns, so that an undo can bring it back. */
interface RemovedInfo {
  readonly pluginName: string
  readonly rowInfo?: unknown
  readonly colInfo?: unknown
}

/** Also hands over the levels of rows and columns that are about to be removed. */
export class RemovalAwareGroupPlugin extends SheetGroupPlugin {
  override enablePlugin(): void {
    this.addHook(
      'collectRemovedRowInfo',
      (_: Sheet, removed: RemovedInfo[], start: number, count: number) => {
        const rowInfo = this.#listLevels('row', start, count)
        if (rowInfo) removed.push({ pluginName: this.pluginName, rowInfo })
      },
    )
    this.addHook(
      'collectRemovedColInfo',
      (_: Sheet, removed: RemovedInfo[], start: number, count: number) => {
        const colInfo = this.#listLevels('col', start, count)
        if (colInfo) removed.push({ pluginName: this.pluginName, colInfo })
      },
    )
    super.enablePlugin()
  }

  /** Nothing when no line is in a group. */
  #listLevels(axis: Axis, start: number, count: number): number[] | undefined {
    const levels = Array.from({ length: count }, (_, at) => this.getGroupLevel(axis, start + at))
    return levels.some(level => level > 0) ? levels : undefined
  }
}
