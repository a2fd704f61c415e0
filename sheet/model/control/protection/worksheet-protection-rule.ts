/*
 * Protects every cell of a sheet except those in a list of excluded blocks, so its answers are the
 * reverse of a range rule's: a change passes only where some block holds it. With an empty list
 * nothing passes. The blocks follow inserted, removed and moved lines, and the rule itself
 * outlasts them all.
 */
import { isList } from '#common/is-list.ts'
import type { Axis } from '../../../range/coord.ts'
import type { MoveSections } from '../../../range/move-sections.ts'
import type { PlacedRef } from '../../../syntax/references.ts'
import type { RuleJson } from '../../workbook/access.ts'
import { ProtectionRule } from './protection-rule.ts'
import { parseRefRangeText, refToBounds } from './range-text.ts'

/** Protects a whole sheet, apart from some blocks. */
export class WorksheetProtectionRule extends ProtectionRule {
  excludes: PlacedRef[] = []

  constructor(json: RuleJson) {
    super(json)
    this.initRange(json.range)
  }

  getType(): 'worksheet' {
    return 'worksheet'
  }

  isCoordsAllowed(row: number, col: number): boolean {
    return this.excludes.some(block => block.includes(row, col))
  }

  isRangeAllowed(ref: PlacedRef): boolean {
    const [top, left, bottom, right] = refToBounds(ref)
    // One block must hold both corners. With A1:A2 and A3:A4 excluded, A1:A4 is still refused, as
    // blocks aren't joined.
    return this.excludes.some(block => block.includes(top, left) && block.includes(bottom, right))
  }

  isInsertable(axis: Axis, index: number): boolean {
    return this.excludes.some(block => block.isInsertionWithin(axis, index))
  }

  initRange(range: RuleJson['range']): void {
    // Anything but a list leaves no exceptions, and texts that can't be read are dropped, so
    // damaged input protects more rather than less.
    const texts = isList(range) ? range : []
    this.excludes = texts.map(parseRefRangeText).filter(block => block !== null)
  }

  getRangeText(): string[] {
    return this.excludes.map(block => block.toLabel())
  }

  onInsertRowCol(axis: Axis, index: number, amount: number, reference?: number): void {
    this.excludes = this.excludes.map(block => block.insert(axis, index, amount, reference))
  }

  onRemoveRowCol(axis: Axis, index: number, amount: number): boolean {
    this.excludes = this.excludes
      .map(block => block.remove(axis, index, amount))
      .filter(block => block !== null)
    // Losing the last exception leaves the whole sheet protected, so the store must keep the rule.
    return true
  }

  onMoveRowCol(axis: Axis, sections: MoveSections): void {
    this.excludes = this.excludes.map(block => block.move(axis, sections))
  }
}
