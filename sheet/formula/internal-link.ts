/*
 * Keeps a link into the workbook on its range while the grid, the cells or the sheet names change.
 * The change methods work out a new location text and hand it to `#rewrite`, which records the old
 * text, stores the new one and registers again. Registering finds the target, sets the hash that a
 * click opens, and has the dependencies of the target's sheet report what changes there. Links are
 * made by `createLink`, which leaves other addresses to a plain `Hyperlink`.
 */
import type { HyperlinkState } from '../model/cells/cell-properties.ts'
import type { Sheet } from '../model/cells/sheet.ts'
import type { CrossChanges } from '../model/plugin/cross-changes.ts'
import type { FormulaUnit } from '../model/plugin/formula-unit.ts'
import { Hyperlink } from '../model/plugin/hyperlink.ts'
import { findLinkTarget } from '../model/plugin/link-target.ts'
import type { HyperlinkJson } from '../model/workbook/snapshot.ts'
import type { Axis } from '../range/coord.ts'
import type { MoveSections } from '../range/move-sections.ts'
import { pushNested } from '../shared/nested-lists.ts'
import { changeFormula, moveFormula } from '../syntax/change-formula.ts'
import * as errors from '../syntax/error-values.ts'
import { changeFormulaRange, removeFormulaRange } from '../syntax/move-cells.ts'
import { getSingleFormulaRange } from '../syntax/range-text.ts'
import type { CellRangeRef } from '../syntax/references.ts'
import { renameSheetInFormula } from '../syntax/rewrite-references.ts'
import { dependenciesOf } from './computing.ts'
import { FormulaUnitItem } from './depend/formula-unit-item.ts'

/**
 * Also the mark by which `recalcUnknownRefs` picks the links to look up again.
 */
const unresolved = '#'

/** The link of a cell to a range of the workbook. It follows the range wherever that goes. */
class InternalLink extends Hyperlink implements FormulaUnit {
  #hash = unresolved
  /** Tells of changes around the range. */
  readonly #item = new FormulaUnitItem(this)

  /**
   * Registering has to wait for `super`, since the private fields that it uses exist only from
   * then on.
   */
  constructor(json: HyperlinkJson, sheet: Sheet) {
    super(json, sheet)
    this.#register()
  }

  override isInternal(): boolean {
    return true
  }

  override setLocation(location: string): void {
    super.setLocation(location)
    this.#register()
  }

  override repair(json: { readonly location: string }): void {
    super.repair(json)
    this.sheet.notifyCellChanges(this.row, this.col)
  }

  override destroy(): void {
    this.#item.unregister()
  }

  /** What a click opens; "#" while the sheet doesn't exist. */
  getHash(): string {
    return this.#hash
  }

  /**
   * `href` comes last so that it wins over one from `toJSON`.
   */
  override getStateJSON(): HyperlinkState {
    return { ...this.toJSON(), href: this.#hash }
  }

  getSheet(): Sheet {
    return this.sheet
  }

  override recalcUnknownRefs(): void {
    if (this.#hash === unresolved) this.#register()
  }

  notifyAlterGrid(
    axis: Axis,
    changed: Sheet,
    index: number,
    delta: number,
    _reference: number | undefined,
    changes: CrossChanges,
  ): void {
    // With the axis `row`, index 4 and delta 2 this is `{ delta: 2, start: { row: 4 } }`; the
    // other axis is left out.
    const change = { delta, start: { [axis]: index } }
    this.#rewrite(
      changeFormula(this.location, change, changed.getName(), this.sheet.getName()),
      changes,
    )
  }

  notifyMove(axis: Axis, moved: Sheet, sections: MoveSections, changes: CrossChanges): void {
    this.#rewrite(
      moveFormula(axis, this.location, sections, moved.getName(), this.sheet.getName()),
      changes,
    )
  }

  notifyRename(oldName: string, newName: string, changes: CrossChanges): void {
    this.#rewrite(renameSheetInFormula(this.location, oldName, newName), changes)
  }

  notifyMoveFormulaRange(
    source: CellRangeRef,
    target: CellRangeRef,
    keepMovingPart: boolean,
    changes: CrossChanges,
  ): void {
    const name = this.sheet.getName()
    this.#rewrite(
      changeFormulaRange(this.location, source, target, name, false, keepMovingPart),
      changes,
    )
  }

  notifyRemoveFormulaRange(range: CellRangeRef, changes: CrossChanges): void {
    this.#rewrite(removeFormulaRange(this.location, range, this.sheet.getName()), changes)
  }

  /**
   * Takes the location as it is now, so it has to run before a new one is set.
   */
  saveTexts(changes: CrossChanges): void {
    const { id, location } = this
    pushNested<unknown>(changes, this.sheet.sheetId, 'hyperlink', { id, location })
  }

  /** Links wait for no sheet by its name: `recalcUnknownRefs` asks all of them. */
  notifyRecalcUnknown(): void {}

  /** The sheet may come back, as another object. */
  notifyDeleteSheet(): void {
    this.#register()
    this.sheet.notifyCellChanges(this.row, this.col)
  }

  #rewrite(location: string, changes: CrossChanges): void {
    // Where the change doesn't touch the range, nothing is recorded and the registration stays.
    if (location === this.location) return
    this.saveTexts(changes)
    this.setLocation(location)
    this.sheet.notifyCellChanges(this.row, this.col)
  }

  /** Finds the target and has itself told of its changes. */
  #register(): void {
    // Otherwise changes around the former range would go on reaching this link.
    this.destroy()
    // Reset before the search, so that a target that isn't found leaves "#" and not the former
    // hash.
    this.#hash = unresolved
    const target = findLinkTarget(this.location, this.sheet.getWorkbook())
    if (!target) return
    this.#hash = target.hash
    // Registered with the target's sheet, which may be another than the link's own.
    this.#item.register([dependenciesOf(target.sheet).getOrCreateFormulaRange(target.ref)])
  }
}

/** One range and nothing else, or what is left of one whose cells are gone. */
export function isInternalLocation(location: string): boolean {
  return location === errors.ref.message || getSingleFormulaRange(location) !== null
}

/**
 * The class is settled here once: a later `setLocation` changes the text, but never turns one kind
 * of link into the other.
 */
export function createLink(json: HyperlinkJson, sheet: Sheet): Hyperlink {
  return isInternalLocation(json.location)
    ? new InternalLink(json, sheet)
    : new Hyperlink(json, sheet)
}
