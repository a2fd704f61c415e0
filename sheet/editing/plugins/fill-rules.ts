/*
 * Carries validations and conditional formats of a block over to the cells of a fill target. In
 * both cases the target's areas first lose the rules they had, then `placeRule` lists the ranges
 * that each rule of the block gets there. A rule that the sheet already knows by its id is
 * extended, and any other is created from its JSON.
 */
import type { Sheet } from '../../model/cells/sheet.ts'
import { normalizeRanges } from '../../model/control/sheet/normalize-ranges.ts'
import { subtractRange } from '../../range/range-sets.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { rangesToLabels } from '../../syntax/range-address.ts'
import type { CopiedBlock, CopiedRule } from './copied-block.ts'
import type { FillTarget } from './fill-target.ts'

/** The target's own rules for what cells may hold give way to those of the block. */
export function fillValidations(
  sheet: Sheet,
  target: FillTarget,
  rules: readonly CopiedRule[],
  data: CopiedBlock['data'],
): void {
  const { controller } = sheet
  for (const area of target.listAreas()) controller.removeAllValidation(area)
  for (const rule of rules) {
    for (const range of target.placeRule(rule, data)) {
      // Looked up again for each range, because the removal above or an earlier pass may have
      // changed what the sheet has.
      const exists = sheet.getValidationPlugin()?.getValidation(rule.id)
      if (exists) controller.addValidRange(rule.id, range)
      else controller.createValidation(rule.json, range)
    }
  }
}

/** The target's own conditional formats give way to those of the block, which keep their order. */
export function fillConditionalFormats(
  sheet: Sheet,
  target: FillTarget,
  rules: readonly CopiedRule[],
  data: CopiedBlock['data'],
): void {
  const { controller } = sheet
  const areas = target.listAreas()
  const added = new Map(rules.map(rule => [rule.id, rule]))
  // Goes over a copy of the list, since the loop updates and removes rules.
  for (const { id, ranges } of [...(sheet.getCfPlugin()?.cfs ?? [])]) {
    const rule = added.get(id)
    // Rules that neither come with the block nor touch the target stay untouched.
    if (!rule && !ranges.some(range => areas.some(area => range.overlaps(area)))) continue
    added.delete(id)
    let others: readonly SheetRange[] = ranges
    // A rule on rows 0 to 9 that isn't in the block keeps rows 0 to 4 when the target is rows 5 to
    // 9.
    for (const area of areas) others = subtractRange(others, area).newRanges
    const covered = normalizeRanges([...others, ...(rule ? target.placeRule(rule, data) : [])])
    if (covered.length > 0) controller.updateCfRanges(id, covered)
    else controller.removeCf(id)
  }
  // What is left in the map is new to this sheet. A map keeps its order of insertion, so the rules
  // are added in the order of the block.
  for (const rule of added.values()) {
    const ranges = rangesToLabels(normalizeRanges(target.placeRule(rule, data)))
    controller.addCf({ ...rule.json, ranges })
  }
}
