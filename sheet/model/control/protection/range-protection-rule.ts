/*
 * Holds one optional block and answers whether a cell, a range or an insertion stays clear of it,
 * while changes to the lines replace the block with what it has become. The block is null after a
 * text that can't be read or once all of it is removed, and the rule then allows everything.
 */
import type { Axis } from '../../../range/coord.ts'
import type { MoveSections } from '../../../range/move-sections.ts'
import type { PlacedRef } from '../../../syntax/references.ts'
import type { RuleJson } from '../../workbook/access.ts'
import { ProtectionRule } from './protection-rule.ts'
import { parseRefRangeText, refToBounds } from './range-text.ts'

/** Protects a block of cells, rows or columns. */
export class RangeProtectionRule extends ProtectionRule {
  cellRange: PlacedRef | null = null

  constructor(json: RuleJson) {
    super(json)
    // Must come after `super`: the initializer of `cellRange` runs once that returns and would
    // reset a block read earlier.
    this.initRange(json.range)
  }

  getType(): 'range' {
    return 'range'
  }

  isCoordsAllowed(row: number, col: number): boolean {
    return !this.cellRange?.includes(row, col)
  }

  isRangeAllowed(ref: PlacedRef): boolean {
    if (!this.cellRange) return true
    // Both axes must meet for an overlap. Rows 3:5 give the bounds 2, 0, 4 and the largest number,
    // so B:B is refused while A1:Z2 passes.
    const [top, left, bottom, right] = refToBounds(this.cellRange)
    return !(ref.isBetweenRow(top, bottom) && ref.isBetweenCol(left, right))
  }

  isInsertable(axis: Axis, index: number): boolean {
    return !this.cellRange?.willBeExpanded(axis, index)
  }

  initRange(range: RuleJson['range']): void {
    this.cellRange = parseRefRangeText(range)
  }

  getRangeText(): string | null {
    return this.cellRange?.toLabel() ?? null
  }

  onInsertRowCol(axis: Axis, index: number, amount: number, reference?: number): void {
    this.cellRange &&= this.cellRange.insert(axis, index, amount, reference)
  }

  onRemoveRowCol(axis: Axis, index: number, amount: number): boolean {
    if (!this.cellRange) return true
    this.cellRange = this.cellRange.remove(axis, index, amount)
    return this.cellRange !== null
  }

  onMoveRowCol(axis: Axis, sections: MoveSections): void {
    this.cellRange &&= this.cellRange.move(axis, sections)
  }
}
