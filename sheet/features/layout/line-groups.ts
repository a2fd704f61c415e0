import { RemovalAwareGroupPlugin } from '../../model/plugin/removal-aware-group-plugin.ts'
import type { Axis } from '../../range/coord.ts'

interface LineGroup {
  readonly start: number
  readonly end: number
}

/** Also finds the whole group that a row or column is in. */
export class GroupPlugin extends RemovalAwareGroupPlugin {
  /** The line alone where it isn't in a group of that level. */
  getGroupRangeWithLevel(axis: Axis, index: number, level: number): LineGroup {
    const last = this.sheet.countLines(axis) - 1
    const isInside = (line: number) => this.getGroupLevel(axis, line) >= level
    let start = index
    let end = index
    if (level > 0 && isInside(index)) {
      while (start > 0 && isInside(start - 1)) start--
      while (end < last && isInside(end + 1)) end++
    }
    return { start, end }
  }

  /** Of the innermost group. */
  getGroupRange(axis: Axis, index: number): LineGroup & { readonly level: number } {
    const level = this.getGroupLevel(axis, index)
    return { ...this.getGroupRangeWithLevel(axis, index, level), level }
  }
}
