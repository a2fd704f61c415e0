import { pushTo } from '#common/push-to.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import { isChangeEffective, type ValueChange } from '../../model/cells/value-change.ts'
import type { CrossChanges, CrossOutput } from '../../model/plugin/cross-changes.ts'
import { getLineHook } from '../../model/plugin/line-hooks.ts'
import { SheetPlugin, startPlugin } from '../../model/plugin/sheet-plugin.ts'
import type { ChangeMode } from '../../model/workbook/cross-references.ts'
import type { RangeJson } from '../../model/workbook/snapshot.ts'
import { type Axis, axes, type Coord } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { isFormulaText } from '../../shared/input-text.ts'
import type { FormulaRef } from '../../syntax/references.ts'
import { asComputing, dependenciesOf } from '../computing.ts'
import { formulaPluginName } from '../evaluate/workbook-access.ts'
import { findRulesAt } from './find-dependents.ts'
import type { FormulaItem } from './formula-item.ts'
import { FormulaItemFactory } from './formula-item-factory.ts'
import type { FormulaRange } from './formula-range.ts'
import type { CellPlace } from './formula-rewrites.ts'
import type { FormulaUnitItem } from './formula-unit-item.ts'
import { listFormulaRanges, listMissingSheets } from './resolve-refs.ts'
import { rewriteForMovedCells, rewriteForRemovedCells } from './rewrite-for-cells.ts'
import { rewriteForLines, rewriteForMovedLines } from './rewrite-for-lines.ts'
import { rewriteForRename } from './rewrite-for-rename.ts'

/** Keeps the formulas of a sheet, and what depends on its cells, right through all changes. */
export abstract class FormulaPluginBase extends SheetPlugin {
  readonly matrix = new FormulaItemFactory(this.sheet, item => this.handleItemRemove(item))
  /**
   * The rules of the sheet whose formulas read other cells for each cell that they test, as =A1>B1 does. They hear of all
   * lines that come, go or move: a rule that moves reads from elsewhere, though the cells that it read stay.
   */
  readonly ruleUnits = new Set<FormulaUnitItem>()
  /** What the last removal of rows or columns did to formulas, for its undo. */
  collectedInfo: CrossChanges | null = null

  constructor(sheet: Sheet) {
    super(sheet, formulaPluginName)
  }

  override enablePlugin(): void {
    this.addHook('init', () => startPlugin(this, () => this.onInit()))
    for (const axis of axes) {
      this.addHook(
        getLineHook('beforeCreate', axis),
        (_, index: number, count: number, reference?: number) =>
          this.onAlterGrid(axis, index, count, reference),
      )
      // -1 for the reference, as there are no new lines that take on the look of another.
      this.addHook(getLineHook('beforeRemove', axis), (_, index: number, count: number) =>
        this.onAlterGrid(axis, index, -count, -1),
      )
      this.addHook(
        getLineHook('beforeMove', axis),
        (_, sections: MoveSections, data: unknown, out: CrossOutput) =>
          this.beforeMove(axis, sections, data, out),
      )
      // Not before the cells have moved: until then, defined names that change have items made anew at the old places.
      this.addHook(getLineHook('afterMove', axis), (_, sections: MoveSections) =>
        this.matrix.move(axis, sections),
      )
    }
    this.addHook('repairCross', (_, changes) => this.repairCross(changes))
    this.addHook('afterQuotePrefixChange', (_, changes) => this.generateChangeDep(changes))
  }

  onInit(): void {
    for (const _ of this.matrix.makeAll()) {
      // Each step does its work by being asked for.
    }
  }

  // Inside the engine `matrix` is asked directly; apps have these three.

  initItem(row: number, col: number, text: string): FormulaItem {
    return this.matrix.make(row, col, text)
  }

  /** As `initItem`, for a caller that knows what the text refers to. */
  createItem(row: number, col: number, text: string, refs: readonly FormulaRef[]): FormulaItem {
    return this.matrix.make(row, col, text, refs)
  }

  removeItem(row: number, col: number): FormulaItem | undefined {
    return this.matrix.removeAt(row, col)
  }

  /** Hears of each formula that leaves `matrix`. */
  handleItemRemove(item: FormulaItem): void {
    this.matrix.release(item)
  }

  listMissingSheets(refs: readonly FormulaRef[]): readonly string[] {
    return listMissingSheets(this.sheet, refs)
  }

  checkCrossRefError(refs: readonly FormulaRef[]): string | undefined {
    return this.listMissingSheets(refs)[0]
  }

  mapFormulaRange(refs: readonly FormulaRef[]): FormulaRange[] {
    return listFormulaRanges(this.sheet, refs)
  }

  /** Writes formulas, each a [row, column, text], into a sheet of the workbook. */
  updateFormula(sheet: Sheet, rows: readonly (readonly [number, number, string])[]): void {
    // Through the controller, so that an undo hears of it.
    sheet.controller.setDataAtCell(rows, 'formula')
  }

  /**
   * The cells changed. `reset` has their formulas evaluated anew, `renew` makes new items of the cells' texts. Without a
   * mode, only cells whose value differs from the one before get new items.
   */
  generateChangeDep(changes: readonly ValueChange[]): void
  generateChangeDep(changes: readonly CellPlace[], mode: ChangeMode): void
  generateChangeDep(changes: readonly (ValueChange | CellPlace)[], mode?: ChangeMode): void {
    const cells: Coord[] = []
    for (const change of changes) {
      const [row, col] = change
      if (mode === 'reset') this.resetFormulaItem(row, col)
      else if (mode === 'renew' || isChangeEffective(change as ValueChange)) {
        this.renewFormulaItem(row, col)
      } else continue
      cells.push({ row, col })
    }
    this.fireUpdateEvent(cells)
  }

  /** Has everything that depends on the cells evaluated anew when it is next looked at. */
  fireUpdateEvent(cells: readonly Coord[]): void {
    this.#updateDependents(cells, cells)
  }

  /** As `fireUpdateEvent`, for cells that have changed places, and took along what plugins remember of them. */
  fireMoveEvent(cells: SheetRange): void {
    this.#updateDependents(cells.iterateCoords(), [])
  }

  /** As `fireUpdateEvent`, for cells of new lines that got their values back: no plugin remembers anything of them yet. */
  followRestoredCells(
    cells: readonly (readonly [row: number, col: number, value: unknown])[],
  ): void {
    for (const [row, col, value] of cells) if (isFormulaText(value)) this.renewFormulaItem(row, col)
    this.#updateDependents(listCoords(cells), [])
  }

  /**
   * Whatever reads the cells is worked out anew. `outdated` are those of them that show something else themselves, so that
   * what plugins remember of them must go, too.
   */
  #updateDependents(cells: Iterable<Readonly<Coord>>, outdated: readonly Coord[]): void {
    const { sheet } = this
    const workbook = sheet.getWorkbook()
    const found = dependenciesOf(sheet).getDependencies(workbook, sheet, cells)
    const changed = new Map<Sheet, Coord[]>([[sheet, [...outdated]]])
    const addCell = ({ sheet: owner, row, col }: FormulaItem) =>
      pushTo(changed, owner, { row, col })
    for (const item of found.deps) {
      item.reset()
      addCell(item)
    }
    for (const item of found.vectorSet) item.clear()
    for (const item of found.spills) {
      item.needCheckSpill = true
      addCell(item)
    }
    for (const [owner, list] of changed) {
      if (workbook.hasSheet(owner.sheetId)) owner.runHooks('afterChangeResolve', list)
    }
    for (const cond of found.conds) cond.notifyUpdate()
    for (const item of found.dimMayChange) this.dimensioner.setNeedDimension(item)
  }

  /**
   * The formula has the value that it lacked when somebody looked at its cells. Other formulas waited for
   * it; what is drawn, rules and charts made do with what there was.
   */
  fireResultEvent(item: FormulaItem): void {
    const { sheet } = this
    const cells = item.listCells()
    sheet.runHooks('afterChangeResolve', cells)
    for (const cond of findRulesAt(sheet, cells)) cond.notifyUpdate()
  }

  /** Cells by the ids of their sheets. */
  resetItemByChanges(changes: ReadonlyMap<string, readonly CellPlace[]>): void {
    const workbook = this.sheet.getWorkbook()
    for (const [id, cells] of changes) {
      workbook.getSheetById(id)?.formula?.generateChangeDep(cells, 'reset')
    }
  }

  resetFormulaItem(row: number, col: number): void {
    this.matrix.get(row, col)?.reset()
  }

  renewFormulaItem(row: number, col: number): void {
    this.matrix.renew(row, col)
  }

  /** Lines are about to come, or with a negative delta to go. New ones take on the look of the `reference`. */
  onAlterGrid(axis: Axis, index: number, delta: number, reference?: number): void {
    const changes = this.getFormulaChanges(axis, index, delta, reference)
    const workbook = this.sheet.getWorkbook()
    for (const [id, owners] of Object.entries(changes)) {
      const sheet = workbook.getSheetById(id)
      const rows = (owners[formulaPluginName] ?? []) as [number, number, string, string][]
      if (!sheet) continue
      const isRemoved = (line: number) =>
        sheet === this.sheet && index <= line && line < index - delta
      const kept = rows.filter(([row, col]) => !isRemoved(axis === 'row' ? row : col))
      // Written now, while the cells are still at the places that the changes name.
      this.updateFormula(
        sheet,
        kept.map(([row, col, , text]) => [row, col, text]),
      )
    }
    this.matrix.shift(axis, index, delta)
    if (delta < 0) this.collectedInfo = changes
  }

  getFormulaChanges(axis: Axis, index: number, delta: number, reference?: number): CrossChanges {
    return rewriteForLines(this, axis, index, delta, reference)
  }

  /** `out` gets what an undo needs. */
  beforeMove(axis: Axis, sections: MoveSections, _data: unknown, out: CrossOutput): void {
    out.cross = rewriteForMovedLines(this, axis, sections)
  }

  /** A block of cells was moved, perhaps to another sheet. */
  moveFormulaRange(
    source: SheetRange,
    targetSheetId: string,
    target: SheetRange,
    keepMovingPart: boolean,
    out: CrossOutput,
  ): void {
    const targetSheet = this.sheet.getWorkbook().getSheetById(targetSheetId)
    if (targetSheet) {
      rewriteForMovedCells(this, source, targetSheet, target, keepMovingPart, out)
    }
  }

  removeFormulaRange(source: SheetRange, out: CrossOutput): void {
    rewriteForRemovedCells(this, source, out)
  }

  /** Gives the new texts by the ids of their sheets. */
  renameFormulaItems(oldName: string, newName: string): CrossChanges {
    return rewriteForRename(this, oldName, newName)
  }

  /** `order` has the new place of each row inside the rectangle, counted from its top. */
  onDataSorted(
    rect: RangeJson,
    order: readonly number[],
    changedCells: readonly Readonly<Coord>[],
  ): void {
    this.matrix.sort(rect, order)
    for (const { row, col } of changedCells) this.renewFormulaItem(row, col)
    this.fireUpdateEvent(changedCells)
  }

  getCrossInfo(): CrossChanges | null {
    return this.collectedInfo
  }

  removeCrossInfo(): void {
    this.collectedInfo = null
  }

  /** Brings back the formulas that a change of another sheet rewrote. */
  repairCross(changes: Readonly<Record<string, unknown>>): void {
    const rows = changes[formulaPluginName] as [number, number, string][] | undefined
    if (rows) this.updateFormula(this.sheet, rows)
  }

  /** What the cell shows */
  abstract getCellValue(row: number, col: number): unknown

  override destroy(): void {
    this.matrix.clear()
    super.destroy()
  }

  protected get dimensioner() {
    return asComputing(this.sheet.getWorkbook()).getAsyncCalculator().getFormulaDimensioner()
  }
}

function* listCoords(cells: readonly CellPlace[]): Generator<Coord> {
  for (const [row, col] of cells) yield { row, col }
}
