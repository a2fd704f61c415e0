import { partition } from 'es-toolkit'
import { type Area, cutArea, overlaps } from '../area.ts'

interface HasAreas {
  readonly areas: readonly Area[]
}

/** Cells of a rule, and the more important rules that keep it from each of them where they hold. */
export interface RulePart<Rule extends HasAreas> {
  readonly areas: readonly Area[]
  readonly stops: readonly Rule[]
}

/** Pairs of rules and areas, for all of a sheet together. Copying cells cuts rules into hundreds of pieces. */
const mostComparisons = 2_000_000
/** Each stop is a test in the formula of each part that it is for. */
const mostStops = 20_000

/**
 * Knows which rules of a sheet stop others: those that were added before the others' areas are split. So rules have to come
 * in their order, the most important first.
 */
export class StoppingRules<Rule extends HasAreas> {
  readonly #rules: Rule[] = []
  #comparisons = 0
  #stops = 0

  add(rule: Rule): void {
    this.#rules.push(rule)
  }

  /** Cuts areas into parts that the same rules stop. Only rules for which `mayStop` is true count. */
  split(areas: readonly Area[], mayStop: (rule: Rule) => boolean): readonly RulePart<Rule>[] {
    let parts: readonly RulePart<Rule>[] = [{ areas, stops: [] }]
    for (const rule of this.#rules) {
      if (++this.#comparisons > mostComparisons || this.#stops > mostStops) break
      if (mayStop(rule)) parts = parts.flatMap(part => this.#splitBy(rule, part))
    }
    return parts
  }

  #splitBy(rule: Rule, part: RulePart<Rule>): readonly RulePart<Rule>[] {
    const { stops } = part
    // Rules that have cells in common mostly have all of them in common.
    if (isSameList(rule.areas, part.areas)) {
      this.#stops += stops.length + 1
      return [{ areas: part.areas, stops: [...stops, rule] }]
    }
    const inside: Area[] = []
    let outside = part.areas
    for (const cut of rule.areas) {
      this.#comparisons += outside.length
      if (this.#comparisons > mostComparisons) return [part]
      const [hit, missed] = partition(outside, area => overlaps(area, cut))
      if (hit.length === 0) continue
      const pieces = hit.map(area => cutArea(area, cut))
      for (const piece of pieces) inside.push(piece.inside)
      outside = [...missed, ...pieces.flatMap(piece => piece.outside)]
    }
    if (inside.length > 0) this.#stops += stops.length + 1
    return [
      { areas: inside, stops: [...stops, rule] },
      { areas: outside, stops },
    ].filter(one => one.areas.length > 0)
  }
}

/** Written out, as hundreds of rules may have thousands of areas each. */
function isSameList(areas: readonly Area[], others: readonly Area[]): boolean {
  if (areas === others) return true
  if (areas.length !== others.length) return false
  return areas.every(({ top, left, bottom, right }, at) => {
    const other = others[at]!
    return (
      top === other.top && left === other.left && bottom === other.bottom && right === other.right
    )
  })
}
