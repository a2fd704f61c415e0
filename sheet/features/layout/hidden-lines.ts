/*
 * Marks lines as hidden in the sheet's data model and takes the marks away again. The public
 * methods for rows and columns share `#hide` and `#show`, which change each line, then run one
 * hook for the range, then notify the sheet. Filters come in through `setHiddenInfo` instead. The
 * marks of lines about to be removed are saved, and the repair methods hide those lines again. The
 * questions about arrows are answered by reading the same marks.
 */
import type { Sheet } from '../../model/cells/sheet.ts'
import { saveRemovedLines } from '../../model/plugin/removed-lines.ts'
import { SheetPlugin } from '../../model/plugin/sheet-plugin.ts'
import type { Axis } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { Span } from '../../range/span.ts'
import { hasHiddenBeside, isMarkedHidden } from './header-arrows.ts'

/** Hides and shows rows and columns. Whether a line is hidden is stored with the line itself, not here. */
export class HiddenRangePlugin extends SheetPlugin {
  static readonly pluginName = 'orliHideRowCol'

  constructor(sheet: Sheet) {
    super(sheet, HiddenRangePlugin.pluginName)
  }

  override enablePlugin(): void {
    this.sheet.hidden = this
    // One entry for each removed line, so that its place in the list gives its distance from the
    // start: rows 5 to 7 with only 6 hidden give false, true, false. Nothing is saved if none was
    // hidden.
    saveRemovedLines(this, (axis, start, count) => {
      const hidden = Array.from({ length: count }, (_, at) =>
        isMarkedHidden(this.sheet, axis, start + at),
      )
      return hidden.includes(true) ? hidden : undefined
    })
  }

  hideRows(from: number, to: number, source?: string): void {
    this.#hide('row', from, to, source)
  }

  hideCols(from: number, to: number, source?: string): void {
    this.#hide('col', from, to, source)
  }

  showRows(from: number, to: number, source?: string): void {
    this.#show('row', from, to, source)
  }

  showCols(from: number, to: number, source?: string): void {
    this.#show('col', from, to, source)
  }

  isHiddenRow(row: number): boolean {
    return isMarkedHidden(this.sheet, 'row', row)
  }

  isHiddenCol(col: number): boolean {
    return isMarkedHidden(this.sheet, 'col', col)
  }

  /** For filters, which have hooks of their own: unlike `hideRows` it runs none. */
  setHiddenInfo(runs: readonly Span[], hidden: boolean): void {
    // Runs may reach past the sheet, so each is cut to the rows that exist.
    const last = this.sheet.countRows() - 1
    for (const { from, to } of runs) {
      for (let row = Math.max(from, 0); row <= Math.min(to, last); row++) {
        this.#setHidden('row', row, hidden)
      }
    }
    // Once for all runs, not for each row.
    this.sheet.notifySheetChanges(['rows'])
  }

  /**
   * Each hidden row is hidden by a call of its own, so the hook runs once per row, with a source
   * that tells it from hiding by hand. Rows that were visible are left as they are.
   */
  repairRow(hidden: readonly boolean[], index: number): void {
    for (const [at, wasHidden] of hidden.entries()) {
      if (wasHidden) this.hideRows(index + at, index + at, 'inserted_data')
    }
  }

  repairCol(hidden: readonly boolean[], index: number): void {
    for (const [at, wasHidden] of hidden.entries()) {
      if (wasHidden) this.hideCols(index + at, index + at, 'inserted_data')
    }
  }

  /** Hidden rows follow: the arrow at the bottom of the row's header shows them. */
  hasUpArrow(row: number): boolean {
    return hasHiddenBeside(this.sheet, 'row', row, 1)
  }

  /** Hidden rows come before. */
  hasDownArrow(row: number): boolean {
    return hasHiddenBeside(this.sheet, 'row', row, -1)
  }

  /** Hidden columns follow. */
  hasLeftArrow(col: number): boolean {
    return hasHiddenBeside(this.sheet, 'col', col, 1)
  }

  /** Hidden columns come before. */
  hasRightArrow(col: number): boolean {
    return hasHiddenBeside(this.sheet, 'col', col, -1)
  }

  /**
   * Goes by the mark alone, so a row that only a filter view hides is still listed.
   */
  getVisibleRowIndexes(range: SheetRange): number[] {
    return range.listRows().filter(row => !this.isHiddenRow(row))
  }

  getVisibleColIndexes(range: SheetRange): number[] {
    return range.listCols().filter(col => !this.isHiddenCol(col))
  }

  #setHidden(axis: Axis, index: number, hidden: boolean): void {
    // Showing a long range writes only to lines that were marked.
    if (!hidden && !isMarkedHidden(this.sheet, axis, index)) return
    // A visible line has no value here rather than false, and `isMarkedHidden` accepts nothing but
    // true.
    this.sheet.getDataModel().updateDimAttr(axis, index, 'hidden', hidden || undefined)
  }

  /**
   * The hook and the notification come even if all the lines were hidden before.
   */
  #hide(axis: Axis, from: number, to: number, source: string | undefined): void {
    for (let index = from; index <= to; index++) this.#setHidden(axis, index, true)
    this.sheet.runHooks(axis === 'row' ? 'afterHideRows' : 'afterHideCols', from, to, source)
    this.sheet.notifySheetChanges([`${axis}s`])
  }

  #show(axis: Axis, from: number, to: number, source: string | undefined): void {
    const worksheet = this.sheet.getDataModel()
    for (let index = from; index <= to; index++) {
      this.#setHidden(axis, index, false)
      // A group that ends at a line which shows again no longer counts as folded.
      if (worksheet.getLineInfo(axis, index)?.collapse !== undefined) {
        // This is checked for lines that weren't hidden too, as the mark doesn't depend on the
        // line's own visibility.
        worksheet.updateDimAttr(axis, index, 'collapse', undefined)
      }
    }
    this.sheet.runHooks(axis === 'row' ? 'afterShowRows' : 'afterShowCols', from, to, source)
    this.sheet.notifySheetChanges([`${axis}s`])
  }
}
