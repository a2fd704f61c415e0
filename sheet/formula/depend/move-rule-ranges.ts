import type { Axis } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import type { SheetRange } from '../../range/sheet-range.ts'

export interface MovedRule {
  readonly ranges: readonly SheetRange[]
  /** Whether its outcome for a cell depends on that cell alone. */
  isReferenceSelfOnly(): boolean
}

export interface MovedRanges {
  /** What moved away and needs a rule of its own, for the formulas read other cells from there. */
  readonly newRanges: readonly SheetRange[]
  /** What the rule keeps. */
  readonly nextRanges: readonly SheetRange[]
  readonly rangesChanged: boolean
}

/** Where the ranges of a rule are after rows or columns were moved. */
export function moveAndSplitRanges(
  axis: Axis,
  rule: MovedRule,
  sections: MoveSections,
): MovedRanges {
  const newRanges: SheetRange[] = []
  const nextRanges: SheetRange[] = []
  let rangesChanged = false
  for (const range of rule.ranges) {
    // `splited` is what moved, at its new place. The rest may be in two parts, where the moved lines now lie between them.
    const { remain, bottom, splited } = range.moveAndSplit(axis, sections)
    if (!remain?.isEqual(range)) rangesChanged = true
    if (remain) nextRanges.push(remain)
    if (bottom) nextRanges.push(bottom)
    if (!splited) continue
    if (rule.isReferenceSelfOnly()) nextRanges.push(mergeWithLast(nextRanges, splited, axis))
    else newRanges.push(splited)
  }
  return { newRanges, nextRanges, rangesChanged }
}

/** Takes the last ranges off the list as long as they and the part make one. */
function mergeWithLast(ranges: SheetRange[], part: SheetRange, axis: Axis): SheetRange {
  let merged = part
  for (let last = ranges.at(-1); last?.isMergeable(axis, merged); last = ranges.at(-1)) {
    ranges.pop()
    const both = last.clone()
    both.expandByRange(merged)
    merged = both
  }
  return merged
}
