import type { Axis } from '../../range/coord.ts'
import type { Sheet } from '../cells/sheet.ts'
import { deepestLineGroup } from '../cells/sheet-limits.ts'
import { SheetPlugin } from './sheet-plugin.ts'

/** Puts rows and columns into groups that can be folded. Their levels belong to the rows and columns. */
export class SheetGroupPlugin extends SheetPlugin {
  static readonly pluginName = 'orliGroup'

  constructor(sheet: Sheet) {
    super(sheet, SheetGroupPlugin.pluginName)
  }

  groupRows(from: number, to: number): void {
    this.#changeLevels('row', from, to, 1)
  }

  groupCols(from: number, to: number): void {
    this.#changeLevels('col', from, to, 1)
  }

  ungroupRows(from: number, to: number): void {
    this.#changeLevels('row', from, to, -1)
  }

  ungroupCols(from: number, to: number): void {
    this.#changeLevels('col', from, to, -1)
  }

  /** 0 outside all groups */
  getRowGroupLevel(row: number): number {
    return this.getGroupLevel('row', row)
  }

  getColGroupLevel(col: number): number {
    return this.getGroupLevel('col', col)
  }

  getMaxRowGroupLevel(): number {
    return this.sheet.getDataModel().getMaxRowGroupLevel()
  }

  getMaxColGroupLevel(): number {
    return this.sheet.getDataModel().getMaxColGroupLevel()
  }

  /** Gives the lines from `start` on these levels. */
  updateGroup(axis: Axis, start: number, levels: readonly number[]): void {
    const former = levels.map((level, offset) => {
      const previous = this.getGroupLevel(axis, start + offset)
      this.#setLevel(axis, start + offset, level)
      return previous
    })
    this.sheet.notifySheetChanges([`${axis}s`])
    this.sheet.runHooks('afterUpdateGroup', axis, start, levels, former)
  }

  /**
   * Marks the groups that end at these lines as folded or not: all alike, or each by its own flag. Has nothing drawn
   * anew, as the lines in the groups are hidden or shown by commands of their own.
   */
  setCollapse(
    axis: Axis,
    indexes: readonly number[],
    collapse: boolean | readonly boolean[],
  ): void {
    const worksheet = this.sheet.getDataModel()
    const former = indexes.map((index, position) => {
      const previous = worksheet.getLineInfo(axis, index)?.collapse ?? false
      const isFolded = typeof collapse === 'boolean' ? collapse : collapse[position]
      if (isFolded || previous) {
        worksheet.updateDimAttr(axis, index, 'collapse', isFolded || undefined)
      }
      return previous
    })
    this.sheet.runHooks('afterSetCollapse', axis, indexes, collapse, former)
  }

  /** Gives rows that came back after a removal their levels. */
  repairRow(levels: readonly number[], start: number): void {
    this.updateGroup('row', start, levels)
  }

  repairCol(levels: readonly number[], start: number): void {
    this.updateGroup('col', start, levels)
  }

  protected getGroupLevel(axis: Axis, index: number): number {
    return this.sheet.getDataModel().getLineInfo(axis, index)?.outlineLevel ?? 0
  }

  #changeLevels(axis: Axis, from: number, to: number, step: 1 | -1): void {
    for (let index = from; index <= to; index++) {
      this.#setLevel(axis, index, this.getGroupLevel(axis, index) + step)
    }
    this.sheet.notifySheetChanges([`${axis}s`])
    this.sheet.runHooks(step === 1 ? 'afterGroup' : 'afterUngroup', axis, from, to)
  }

  #setLevel(axis: Axis, index: number, level: number): void {
    if (level <= 0 && this.getGroupLevel(axis, index) === 0) return
    const worksheet = this.sheet.getDataModel()
    const depth = level > 0 ? Math.min(level, deepestLineGroup) : undefined
    worksheet.updateDimAttr(axis, index, 'outlineLevel', depth)
  }
}
