/*
 * Ties a chart to the cells it draws. Binding registers its source ranges with the formula engine,
 * and the notify methods rewrite the range text when cells move, save a text in `changes`, and
 * bind again. Changed cells merely set `dataExpired`: `updateData` reads them later, and until
 * then the chart isn't drawable. Whatever alters the sources must be followed by a rebind, or the
 * chart would go on listening to its former ranges.
 */
import type { CommandRecord } from '#office/drawing/chart/command-record.ts'
import type { ChartOptions } from '#office/drawing/chart/options/library-options.ts'
import { FormulaUnitItem } from '../../formula/depend/formula-unit-item.ts'
import { ConditionDependency, type RuleOwner } from '../../formula/depend/rule-items.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { CrossChanges } from '../../model/plugin/cross-changes.ts'
import type { FormulaUnit } from '../../model/plugin/formula-unit.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import type { Axis } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import { pushNested } from '../../shared/nested-lists.ts'
import { changeFormula, moveFormula } from '../../syntax/change-formula.ts'
import { getFormulaRanges } from '../../syntax/formula-ranges.ts'
import { changeFormulaRange, removeFormulaRange } from '../../syntax/move-cells.ts'
import { RangeAddress } from '../../syntax/range-address.ts'
import { splitRangeList } from '../../syntax/range-text.ts'
import type { CellRangeRef } from '../../syntax/references.ts'
import { lostReference, renameSheetInFormula } from '../../syntax/rewrite-references.ts'
import type { ChartInfo } from './chart-info.ts'

/** Keeps a chart with its cells: wherever they go, and whatever they come to hold. */
export class ChartInfoHandler implements FormulaUnit, RuleOwner {
  readonly #chartId: string
  readonly #pluginName: string
  readonly #unitItem = new FormulaUnitItem(this)
  readonly #dependency = new ConditionDependency(this)
  #info: ChartInfo
  /** Cells changed since the chart last read them. */
  dataExpired = false

  constructor(chartId: string, info: ChartInfo, pluginName: string) {
    this.#chartId = chartId
    this.#info = info
    this.#pluginName = pluginName
    this.#bind()
  }

  destroy(): void {
    this.#unbind()
  }

  getInfo(): ChartInfo {
    return this.#info
  }

  getSheet(): Sheet {
    return this.#info.sheet
  }

  getChartObj(): FeatureJson {
    return this.#info.getChartCfg() ?? {}
  }

  adjust(info: ChartInfo): void {
    // Has to be compared before the swap, while the old sources can still be read.
    const isMoved = info.listSources() !== this.#info.listSources()
    this.#info = info
    if (isMoved) this.#rebind()
    this.fireDataChanged()
  }

  /** Gives the commands that undo it, or false for one that can't be undone. */
  setChartConfig(name: string, args: readonly unknown[]): CommandRecord[] | false {
    // The inverse comes from the present settings, so it must be taken before `apply` overwrites
    // them.
    const inverse = this.#info.invert(name, args)
    this.#info.apply(name, args)
    if (name === 'applyDisplayRange') this.#rebind()
    this.fireDataChanged()
    return inverse
  }

  /**
   * `applyDisplayRange` already reads the new cells, so only the registrations are left to renew.
   * It doesn't ask for a new drawing: callers see to that.
   */
  updateDisplayRange(text: string): void {
    this.#info.applyDisplayRange(text)
    this.#rebind()
  }

  notifyAlterGrid(
    axis: Axis,
    changed: Sheet,
    index: number,
    delta: number,
    _reference: number | undefined,
    changes: CrossChanges,
  ): void {
    const text = changeFormula(
      this.#displayRange,
      { delta, start: { [axis]: index } },
      changed.getName(),
      this.getSheet().getName(),
    )
    if (text === this.#displayRange) return
    // What undoes an insertion is a removal, which brings the text back by itself.
    if (delta < 0) this.#save(changes, this.#displayRange)
    // On a removal, parts that lost all their cells drop out of the list and the others stay. If
    // none is left, the text becomes empty and the chart has no range to follow.
    const left = splitRangeList(text).filter(part => !part.endsWith(lostReference))
    this.#follow(delta < 0 ? left.join() : text)
  }

  notifyMove(axis: Axis, moved: Sheet, sections: MoveSections, changes: CrossChanges): void {
    const name = this.getSheet().getName()
    this.#followCells(
      moveFormula(axis, this.#displayRange, sections, moved.getName(), name),
      changes,
    )
    // Needed even where the text stays the same: rows that change places within the range leave
    // its address alone but alter the order of the values.
    this.setDataExpired()
  }

  notifyRename(oldName: string, newName: string, changes: CrossChanges): void {
    const text = renameSheetInFormula(this.#displayRange, oldName, newName)
    if (text === this.#displayRange) return
    // As with formulas, a rename tells the new text. What undoes it is another rename.
    this.#save(changes, text)
    this.#follow(text)
  }

  notifyMoveFormulaRange(
    source: CellRangeRef,
    target: CellRangeRef,
    keepMovingPart: boolean,
    changes: CrossChanges,
  ): void {
    const name = this.getSheet().getName()
    const text = changeFormulaRange(this.#displayRange, source, target, name, false, keepMovingPart)
    this.#followCells(text, changes)
  }

  notifyRemoveFormulaRange(range: CellRangeRef, changes: CrossChanges): void {
    const text = removeFormulaRange(this.#displayRange, range, this.getSheet().getName())
    this.#followCells(text, changes)
  }

  saveTexts(changes: CrossChanges): void {
    // Saves the text as it stands, without changing it.
    this.#save(changes, this.#displayRange)
  }

  notifyRecalcUnknown(): void {
    // Sheet names are looked up again: one that was missing may exist now, and one that existed
    // may be gone.
    this.#rebind()
    this.setDataExpired()
  }

  notifyDeleteSheet(): void {
    // The range text isn't rewritten, so the chart still names the deleted sheet and can wait for
    // it.
    this.notifyRecalcUnknown()
  }

  onDepUpdate(): void {
    this.setDataExpired()
  }

  /** Rows or columns of some sheet were hidden or shown. */
  afterHiddenChange(axis: Axis, sheet: Sheet, first: number, last: number): void {
    // Two spans overlap if each begins no later than the other ends. For a range over rows 2 to 5,
    // hiding 5 to 8 counts (2 <= 8 and 5 <= 5), hiding 6 to 8 doesn't (6 <= 5 fails).
    const isShown = RangeAddress.createRanges(this.#displayRange, this.getSheet()).some(
      ({ sheetInfo, from, to }) =>
        sheetInfo?.sheetId === sheet.sheetId && from[axis] <= last && first <= to[axis],
    )
    if (isShown) this.setDataExpired()
  }

  setDataExpired(): void {
    this.dataExpired = true
  }

  /** Reads the cells anew where they changed. Answers whether they had. */
  updateData(): boolean {
    if (!this.dataExpired) return false
    // Reads the ranges and cells again and drops all that was worked out from them, such as number
    // formats and category sums.
    this.#info.init()
    this.fireDataChanged()
    return true
  }

  /** The chart has read its cells, or has other settings: it is drawn anew. */
  fireDataChanged(): void {
    // Cleared before the notification, so that whoever reacts to it finds the chart drawable.
    this.dataExpired = false
    this.getSheet().notifyPluginChanges(['drawing'])
  }

  isDrawable(): boolean {
    return !this.dataExpired && this.#info.isDrawable()
  }

  getChartOptions(width: number, height: number): ChartOptions | undefined {
    return this.#info.getChartOptions(width, height)
  }

  get #displayRange(): string {
    return this.#info.ensureDisplayRange()
  }

  #follow(text: string): void {
    this.updateDisplayRange(text)
    // The cells were just read, but nothing has been redrawn. The mark makes the next `updateData`
    // announce the change.
    this.setDataExpired()
  }

  #followCells(text: string, changes: CrossChanges): void {
    if (text === this.#displayRange) return
    // `#displayRange` reads the live setting, so the old text must be saved before `#follow`
    // replaces it.
    this.#save(changes, this.#displayRange)
    this.#follow(text)
  }

  #save(changes: CrossChanges, displayRange: string): void {
    const entry = { chartId: this.#chartId, displayRange }
    // Filed under the chart's own sheet, even when the cells that changed are on another.
    pushNested<unknown>(changes, this.getSheet().sheetId, this.#pluginName, entry)
  }

  #rebind(): void {
    // The old registrations go first, or changes in cells the chart no longer shows would still
    // reach it.
    this.#unbind()
    this.#bind()
  }

  /** A chart whose sheet doesn't exist waits for it. */
  #bind(): void {
    const { formula } = this.getSheet()
    // Takes the sources and not just the display range, as a chart with its own table may have no
    // range but still name its cells.
    const refs = getFormulaRanges(this.#info.listSources())
    // Without a formula engine or any references nothing is registered, and the chart hears of no
    // changed values.
    if (!formula || !refs.length) return
    for (const name of formula.listMissingSheets(refs)) {
      this.#waitingUnits.addItem(name, this.#unitItem)
    }
    const ranges = formula.mapFormulaRange(refs)
    this.#unitItem.register(ranges)
    this.#dependency.register(ranges)
  }

  #unbind(): void {
    // Leaves the waiting list too, since `#bind` may have put the unit there for missing sheets.
    this.#waitingUnits.removeItem(this.#unitItem)
    this.#unitItem.unregister()
    this.#dependency.unregister()
  }

  get #waitingUnits() {
    return this.getSheet().getWorkbook().getUnitUnknownRefManager()
  }
}
