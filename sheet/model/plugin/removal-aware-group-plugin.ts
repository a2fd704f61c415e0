import type { Axis } from '../../range/coord.ts'
import { saveRemovedLines } from './removed-lines.ts'
import { SheetGroupPlugin } from './sheet-group-plugin.ts'

/** Also hands over the levels of rows and columns that are about to be removed. */
export class RemovalAwareGroupPlugin extends SheetGroupPlugin {
  override enablePlugin(): void {
    saveRemovedLines(this, (axis, start, count) => this.#listLevels(axis, start, count))
    super.enablePlugin()
  }

  /** Nothing when no line is in a group. */
  #listLevels(axis: Axis, start: number, count: number): number[] | undefined {
    const levels = Array.from({ length: count }, (_, at) => this.getGroupLevel(axis, start + at))
    return levels.some(level => level > 0) ? levels : undefined
  }
}
