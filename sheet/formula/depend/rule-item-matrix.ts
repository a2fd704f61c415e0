import type { Sheet } from '../../model/cells/sheet.ts'
import type { Axis } from '../../range/coord.ts'
import { FormulaItemMatrix, shiftItem } from './formula-item-matrix.ts'
import type { FormulaRange } from './formula-range.ts'
import { ConditionFormulaItem, ConditionResultFormulaItem, type RuleOwner } from './rule-items.ts'

/** What a rule's formula means for each cell that was asked about. */
export class RuleItemMatrix<
  Item extends ConditionFormulaItem = ConditionFormulaItem,
> extends FormulaItemMatrix<Item> {
  /** Gives the cell's item when it has one. */
  createItem(sheet: Sheet, row: number, col: number, rule: RuleOwner): Item {
    const found = this.get(row, col)
    if (found) return found
    const item = this.build(sheet, row, col, rule)
    this.add(item)
    return item
  }

  /**
   * Lines came or went. Only items that read no other cells stay, and those before the lines that read nothing behind
   * them. `onUnsafe` hears of the others, unless their own line went.
   */
  filterSafeAndShift(
    axis: Axis,
    index: number,
    delta: number,
    onUnsafe: (item: Item) => void,
  ): void {
    const reachesBehind = (range: FormulaRange) => {
      const ref = range.getRange()
      const end = Number.MAX_SAFE_INTEGER
      return axis === 'row' ? ref.isBetweenRow(index, end) : ref.isBetweenCol(index, end)
    }
    this.filter(item => {
      const isBefore = item[axis] < index
      const isSafe =
        item.isDependSelfOnly() ||
        (isBefore &&
          !item.deps.some(reachesBehind) &&
          ![...(item.implicitDeps ?? [])].some(reachesBehind))
      if (!shiftItem(item, axis, index, delta)) return false
      if (!isSafe) onUnsafe(item)
      return isSafe
    })
  }

  /** Lines came or went. Items that moved keep nothing but their place. */
  onAlterGrid(axis: Axis, index: number, delta: number, onShifted: (item: Item) => void): void {
    this.filter(item => {
      if (item[axis] < index) return true
      if (!shiftItem(item, axis, index, delta)) return false
      item.unregisterAll()
      onShifted(item)
      return true
    })
  }

  protected build(sheet: Sheet, row: number, col: number, rule: RuleOwner): Item {
    // Whoever has items of another kind makes them in a subclass.
    return new ConditionFormulaItem(sheet, row, col, rule) as Item
  }
}

/** For rules whose formula gives a range. */
export class ResultRuleItemMatrix extends RuleItemMatrix<ConditionResultFormulaItem> {
  protected override build(
    sheet: Sheet,
    row: number,
    col: number,
    rule: RuleOwner,
  ): ConditionResultFormulaItem {
    return new ConditionResultFormulaItem(sheet, row, col, rule)
  }
}
