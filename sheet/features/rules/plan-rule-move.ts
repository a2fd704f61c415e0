import { isRecord } from '#common/is-record.ts'
import { own } from '#common/own.ts'
import { type MovedRule, moveAndSplitRanges } from '../../formula/depend/move-rule-ranges.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { Axis, Coord } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { findFreeId } from '../../shared/increment-id.ts'
import { rangesToLabels } from '../../syntax/range-address.ts'
import { readRanges } from './read-ranges.ts'
import { placeBeforeMove, type RelativeFormulas } from './relative-formulas.ts'
import type { RuleTexts } from './relative-texts.ts'

export interface MovingRule extends MovedRule {
  readonly id: string
  readonly formulas?: RelativeFormulas | undefined
}

/** The part of a rule that needs a rule of its own from then on. */
export interface SplitRule<Rule> {
  readonly rule: Rule
  readonly id: string
  readonly ranges: readonly SheetRange[]
  /** The formulas of the rule, as they read for the reference cell of these ranges. */
  readonly texts: RuleTexts
}

/** What becomes of the rules when lines change places. */
export interface RuleMove<Rule> {
  readonly ranges: ReadonlyMap<Rule, readonly SheetRange[]>
  readonly removed: readonly Rule[]
  readonly split: readonly SplitRule<Rule>[]
  /** By rule: its ranges before the move, or null where the move made it. */
  readonly record: Readonly<Record<string, { readonly ranges: readonly string[] } | null>>
}

/**
 * A rule that reads other cells can't stay one rule when some of its lines leave the others: the parts that
 * go get a copy, with formulas for the cell that `getRefCell` names. With the record of an earlier move it
 * undoes that one.
 */
export function planRuleMove<Rule extends MovingRule>(
  sheet: Sheet,
  rules: readonly Rule[],
  axis: Axis,
  sections: MoveSections,
  replayed: unknown,
  getRefCell: (ranges: readonly SheetRange[]) => Coord,
): RuleMove<Rule> {
  const given = isRecord(replayed) ? (replayed as RuleMove<Rule>['record']) : {}
  const ranges = new Map<Rule, readonly SheetRange[]>()
  const removed: Rule[] = []
  const split: SplitRule<Rule>[] = []
  const record = new Map<string, { readonly ranges: readonly string[] } | null>()
  const ids = new Set(rules.map(rule => rule.id))

  for (const rule of rules) {
    // In the record of an earlier move null stands for a rule that the move made: it goes again.
    const former = own(given, rule.id)
    if (former === null) removed.push(rule)
    else if (former) ranges.set(rule, readRanges(former.ranges, sheet))
    if (former !== undefined) continue

    const { newRanges, nextRanges, rangesChanged } = moveAndSplitRanges(axis, rule, sections)
    if (!rangesChanged) continue
    record.set(rule.id, { ranges: rangesToLabels(rule.ranges) })
    ranges.set(rule, nextRanges.length > 0 ? nextRanges : newRanges)
    if (newRanges.length === 0 || nextRanges.length === 0) continue

    const id = findFreeId(rule.id, ids)
    ids.add(id)
    record.set(id, null)
    const source = placeBeforeMove(getRefCell(newRanges), axis, sections)
    const texts = rule.formulas?.writeMoved(axis, sections, source) ?? {}
    split.push({ rule, id, ranges: newRanges, texts })
  }
  return { ranges, removed, split, record: Object.fromEntries(record) }
}
