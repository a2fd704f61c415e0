/*
 * Stores chosen row heights and column widths with the lines themselves. One abstract class does
 * the work for both, and its axis picks the attribute, limits and hook from `kinds`. Sizes pass
 * through `#store`, which rounds and limits them. `applyResizeChange` also runs a hook with the
 * former sizes, and saved sizes of removed lines come back the same way.
 */
import type { Sheet } from '../../model/cells/sheet.ts'
import type { LineSize } from '../../model/plugin/editing-plugins.ts'
import { saveRemovedLines } from '../../model/plugin/removed-lines.ts'
import { SheetPlugin } from '../../model/plugin/sheet-plugin.ts'
import type { Axis } from '../../range/coord.ts'
import { SheetConstants } from '../../shared/constants.ts'

/** What sets rows and columns apart here. */
const kinds = {
  row: {
    pluginName: 'orliManualRowResize',
    attribute: 'h',
    hook: 'afterRowResize',
    least: SheetConstants.MIN_ROW_HEIGHT,
    most: SheetConstants.MAX_ROW_HEIGHT,
  },
  col: {
    pluginName: 'orliManualColumnResize',
    attribute: 'w',
    hook: 'afterColumnResize',
    least: SheetConstants.MIN_COL_WIDTH,
    most: SheetConstants.MAX_COL_WIDTH,
  },
} as const

/** The heights of rows, or widths of columns, that somebody chose. They win over measured ones. */
abstract class ManualSizePlugin extends SheetPlugin {
  readonly #axis: Axis

  constructor(sheet: Sheet, axis: Axis) {
    // The name is looked up by the parameter, as `#axis` can't be read before the call of `super`
    // returns.
    super(sheet, kinds[axis].pluginName)
    this.#axis = axis
  }

  override enablePlugin(): void {
    saveRemovedLines(this, (axis, start, count) => {
      // A removal on the other axis is no concern of this plugin.
      if (axis !== this.#axis) return undefined
      const sizes = this.#listSizes(start, start + count - 1)
      // Lines without a chosen size stay in the list as null, so that places still match lines. If
      // no line has one, nothing is saved.
      return sizes.some(size => size !== null) ? sizes : undefined
    })
  }

  /** px */
  getManualSize(index: number): number | null {
    const info = this.sheet.getDataModel().getLineInfo(this.#axis, index)
    const sizes: { readonly h?: number; readonly w?: number } = info ?? {}
    // A stored 0 counts as no chosen size, just as a missing one does.
    return sizes[kinds[this.#axis].attribute] || null
  }

  /** Gives what is stored. Without a number the line has its usual size again. */
  setManualSize(index: number, size: number | null | undefined): number | null | undefined {
    const stored = this.#store(index, size)
    this.sheet.notifySheetChanges([`${this.#axis}s`])
    // A number comes back as it was limited, so 5000 for a column gives 2000. Null and undefined
    // come back as they were passed.
    return stored ?? size
  }

  applyResizeChange(from: number, to: number, sizes: LineSize, source?: string): void {
    // This must be read before the loop overwrites the sizes, as the hook needs them.
    const former = this.#listSizes(from, to)
    // A single size becomes a list of one, which the loop then gives to every line.
    const list = typeof sizes === 'object' && sizes !== null ? sizes : [sizes]
    // A list that is too short begins anew.
    for (let index = from; index <= to; index++) {
      // With an empty list the index is NaN, so each line gets undefined and loses its chosen
      // size.
      this.#store(index, list[(index - from) % list.length])
    }
    this.sheet.notifySheetChanges([`${this.#axis}s`])
    // The hook gets the sizes as they were passed, before rounding and limits.
    this.sheet.runHooks(kinds[this.#axis].hook, from, to, former, sizes, source)
  }

  /**
   * The range is as long as the list, so no size is used twice.
   */
  protected repair(sizes: readonly (number | null)[], index: number): void {
    this.applyResizeChange(index, index + sizes.length - 1, sizes, 'inserted_data')
  }

  #store(index: number, size: unknown): number | undefined {
    const { least, most } = kinds[this.#axis]
    // Rounded first, then limited. Anything but a number clears the attribute.
    const stored =
      typeof size === 'number' ? Math.min(Math.max(Math.round(size), least), most) : undefined
    const worksheet = this.sheet.getDataModel()
    if (this.#axis === 'row') worksheet.updateRowAttr(index, 'h', stored)
    else worksheet.updateColAttr(index, 'w', stored)
    return stored
  }

  /**
   * Gives an empty list if `to` comes before `from`.
   */
  #listSizes(from: number, to: number): (number | null)[] {
    return Array.from({ length: Math.max(0, to - from + 1) }, (_, at) =>
      this.getManualSize(from + at),
    )
  }
}

export class RowResizePlugin extends ManualSizePlugin {
  /**
   * Taken from the entry that the constructor of the base class reads too, so the two names can't
   * drift apart.
   */
  static readonly pluginName = kinds.row.pluginName

  constructor(sheet: Sheet) {
    super(sheet, 'row')
  }

  repairRow(heights: readonly (number | null)[], index: number): void {
    this.repair(heights, index)
  }
}

export class ColumnResizePlugin extends ManualSizePlugin {
  static readonly pluginName = kinds.col.pluginName

  constructor(sheet: Sheet) {
    super(sheet, 'col')
  }

  /**
   * Widths return through `applyResizeChange`, so the resize hook runs for them as well.
   */
  repairCol(widths: readonly (number | null)[], index: number): void {
    this.repair(widths, index)
  }
}
