import { FormulaUnitItem } from '../../formula/depend/formula-unit-item.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { CrossChanges } from '../../model/plugin/cross-changes.ts'
import type { FormulaUnit } from '../../model/plugin/formula-unit.ts'
import type { Axis, Coord } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { changeFormula, moveFormula } from '../../syntax/change-formula.ts'
import { getFormulaRanges } from '../../syntax/formula-ranges.ts'
import { isSameSheetName } from '../../syntax/labels.ts'
import { changeFormulaRange, removeFormulaRange } from '../../syntax/move-cells.ts'
import { fromR1C1ToA1 } from '../../syntax/r1c1.ts'
import type { CellRangeRef } from '../../syntax/references.ts'
import { renameSheetInFormula } from '../../syntax/rewrite-references.ts'
import {
  findReadingCell,
  findStayingCell,
  findUnharmedCell,
  type RuleCells,
} from './reading-cell.ts'
import {
  type FormulaPart,
  mapTexts,
  pickDifferent,
  type RelativeTexts,
  type RuleTexts,
  readTexts,
  rewriteTexts,
} from './relative-texts.ts'

/** The rule that the formulas belong to. */
export interface FormulaOwner extends RuleCells {
  readonly sheet: Sheet
  /** While the rule has none, its formulas wait as they are: there is no cell for which they could change. */
  readonly ranges: readonly SheetRange[]
  /** The reference cell after a move on the rule's own sheet. */
  findMoveAnchor(axis: Axis, sections: MoveSections): Coord
  /** The texts changed, or the sheets that they name. */
  onFormulaChange(): void
  /** Takes what the texts were, for an undo. */
  saveFormulas(former: RelativeTexts, changes: CrossChanges): void
}

/**
 * The formulas of a rule, kept as they read from its reference cell, so that they mean the same for each
 * of its cells. They follow all changes of the cells that they name.
 */
export class RelativeFormulas implements FormulaUnit {
  readonly #owner: FormulaOwner
  readonly #unitItem = new FormulaUnitItem(this)
  #texts: RelativeTexts
  /** The texts before a move that is under way. */
  #textsBeforeMove: RelativeTexts | undefined
  /** The formula whose cells are followed. */
  #registered = ''
  #missesSheet = false

  constructor(owner: FormulaOwner, texts: RuleTexts) {
    this.#owner = owner
    this.#texts = readTexts(texts, owner.getRefCell())
  }

  get texts(): RelativeTexts {
    return this.#texts
  }

  /** They name a sheet that isn't there, or not yet. */
  get missesSheet(): boolean {
    return this.#missesSheet
  }

  /** Undefined for a part that is no formula. */
  write(part: FormulaPart, { row, col }: Coord = this.#owner.getRefCell()): string | undefined {
    const text = this.#texts[part]
    return text === undefined ? undefined : fromR1C1ToA1(text, row, col)
  }

  /** As `write`, for cells that a move takes away from the rule: `source` is where they come from. */
  writeMoved(axis: Axis, sections: MoveSections, { row, col }: Coord): RuleTexts {
    const name = this.#owner.sheet.getName()
    const { text, ...operands } = mapTexts(this.#textsBeforeMove ?? this.#texts, formula =>
      moveFormula(axis, fromR1C1ToA1(formula, row, col), sections, name, name),
    )
    return { ...operands, ...(text !== undefined && { text: `=${text}` }) }
  }

  endMove(): void {
    this.#textsBeforeMove = undefined
  }

  updateByRelativeFormula(changes: RelativeTexts): void {
    if (Object.keys(changes).length === 0) return
    this.#texts = { ...this.#texts, ...changes }
    this.#owner.onFormulaChange()
  }

  /** Has the rule told of changes around the cells that the formula names. False where a sheet is missing. */
  registerUnitItem(formula: string): boolean {
    this.destroy()
    this.#registered = formula
    const { sheet } = this.#owner
    sheet.formula?.ruleUnits.add(this.#unitItem)
    const refs = getFormulaRanges(formula)
    const missing = sheet.formula?.listMissingSheets(refs) ?? []
    for (const name of missing) this.#waitingUnits.addItem(name, this.#unitItem)
    this.#unitItem.register(sheet.formula?.mapFormulaRange(refs) ?? [])
    this.#missesSheet = missing.length > 0
    return !this.#missesSheet
  }

  destroy(): void {
    this.#owner.sheet.formula?.ruleUnits.delete(this.#unitItem)
    this.#waitingUnits.removeItem(this.#unitItem)
    this.#unitItem.unregister()
  }

  getSheet(): Sheet {
    return this.#owner.sheet
  }

  notifyAlterGrid(
    axis: Axis,
    changed: Sheet,
    index: number,
    delta: number,
    reference: number | undefined,
    changes: CrossChanges,
  ): void {
    if (this.#isIdle) return
    if (changed === this.getSheet()) {
      this.#followOwnLines(axis, index, delta, reference, changes)
      return
    }
    const change = { delta, start: { [axis]: index } }
    const [changedName, ownName] = [changed.getName(), this.getSheet().getName()]
    this.#changeInPlace(text => changeFormula(text, change, changedName, ownName), changes)
  }

  /**
   * Lines of the rule's own sheet came or, with a negative delta, went, and perhaps cells of the rule with them. The
   * formulas change as they read from a cell that stays, and from then on are those of the place where this cell
   * comes to stand.
   */
  #followOwnLines(
    axis: Axis,
    index: number,
    delta: number,
    reference: number | undefined,
    changes: CrossChanges,
  ): void {
    const name = this.getSheet().getName()
    const start = { [axis]: index }
    const follow = (text: string) => changeFormula(text, { delta, start }, name, name)
    const change = { axis, index, delta, follow }
    const { former, staying } = findStayingCell(this.#texts, this.#owner, change)
    // Without a cell that stays, the formulas wait as they are: the rule may come back.
    if (!staying) return
    const losesStart = index === 0 && delta < 0
    const reading = losesStart
      ? findUnharmedCell(this.#texts, this.#owner, staying, change)
      : staying
    if (reading && !changesFirstLine(this.#owner.getRefCell()[axis], index, delta, reference)) {
      const after = { ...reading }
      if (index <= reading[axis]) after[axis] += delta
      this.changeFormulaBy(follow, reading, after, changes)
      return
    }

    // The rule has another first line then, which reads at the same distance what the former one did: only absolute
    // references follow their cells.
    if (delta < 0) this.#owner.saveFormulas(this.#texts, changes)
    const onlyAbsolute = { delta, start, keepsRelative: true }
    this.changeFormulaBy(
      text => changeFormula(text, onlyAbsolute, name, name),
      former,
      former,
      changes,
    )
  }

  notifyMove(axis: Axis, moved: Sheet, sections: MoveSections, changes: CrossChanges): void {
    if (this.#isIdle) return
    const isOwn = moved === this.getSheet()
    const after = isOwn ? this.#owner.findMoveAnchor(axis, sections) : this.#owner.getRefCell()
    const before = isOwn ? placeBeforeMove(after, axis, sections) : after
    const [movedName, ownName] = [moved.getName(), this.getSheet().getName()]
    this.#textsBeforeMove = this.#texts
    this.changeFormulaBy(
      text => moveFormula(axis, text, sections, movedName, ownName),
      before,
      after,
      changes,
    )
  }

  /** Also while the rule has no ranges: the name of a sheet is the same from every cell. */
  notifyRename(oldName: string, newName: string, changes: CrossChanges): void {
    this.#changeInPlace(text => renameSheetInFormula(text, oldName, newName), changes)
  }

  notifyMoveFormulaRange(
    source: CellRangeRef,
    target: CellRangeRef,
    keepMovingPart: boolean,
    changes: CrossChanges,
  ): void {
    if (this.#isIdle) return
    const ownName = this.getSheet().getName()
    const { row, col } = this.#owner.getRefCell()
    // It is promised to apps that the formulas stay as they are where the moved cells cover the reference cell.
    if (isSameSheetName(target.shName ?? ownName, ownName) && target.includes(row, col)) return
    this.#changeInPlace(
      text => changeFormulaRange(text, source, target, ownName, false, keepMovingPart),
      changes,
    )
  }

  notifyRemoveFormulaRange(range: CellRangeRef, changes: CrossChanges): void {
    if (this.#isIdle) return
    const ownName = this.getSheet().getName()
    this.#changeInPlace(text => removeFormulaRange(text, range, ownName), changes)
  }

  saveTexts(changes: CrossChanges): void {
    this.#owner.saveFormulas(this.#texts, changes)
  }

  notifyRecalcUnknown(): void {
    this.registerUnitItem(this.#registered)
    this.#owner.onFormulaChange()
  }

  notifyDeleteSheet(): void {
    this.notifyRecalcUnknown()
  }

  /** Changes the formulas as they read from one cell, to be those of another from then on. */
  changeFormulaBy(
    transform: (text: string) => string,
    before: Coord,
    after: Coord,
    changes: CrossChanges,
  ): void {
    const former = this.#texts
    const next = rewriteTexts(former, transform, before, after)
    const lost = pickDifferent(former, next)
    if (Object.keys(lost).length === 0) return
    this.updateByRelativeFormula(pickDifferent(next, former))
    this.#owner.saveFormulas(lost, changes)
  }

  #changeInPlace(transform: (text: string) => string, changes: CrossChanges): void {
    const cell = findReadingCell(this.#texts, this.#owner)
    this.changeFormulaBy(transform, cell, cell, changes)
  }

  get #isIdle(): boolean {
    return this.#owner.ranges.length === 0
  }

  get #waitingUnits() {
    return this.getSheet().getWorkbook().getUnitUnknownRefManager()
  }
}

/**
 * Whether the first line of a rule goes, or new lines join the rule above it. These do where `reference`, the line whose
 * look they take, is one behind them.
 */
function changesFirstLine(
  first: number,
  index: number,
  delta: number,
  reference: number | undefined,
): boolean {
  if (delta < 0) return index <= first && first < index - delta
  return index === first && (reference ?? -1) >= index
}

/** Where the cell stood before the move. */
export function placeBeforeMove(cell: Coord, axis: Axis, { sec }: MoveSections): Coord {
  const [first, second] = sec
  const line = cell[axis]
  if (line < first.start || second.end < line) return cell
  // The blocks have changed places: the second one comes first now.
  const isSecond = line < first.start + second.amount
  return { ...cell, [axis]: isSecond ? line + first.amount : line - second.amount }
}
