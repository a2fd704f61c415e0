import type { Sheet } from '../../model/cells/sheet.ts'
import type { Coord } from '../../range/coord.ts'
import type { DependentItem } from './dependent-item.ts'
import { FormulaItem } from './formula-item.ts'
import type { FormulaRange } from './formula-range.ts'
import type { RuleDependent } from './rule-items.ts'
import { VectorItem } from './vector-item.ts'

/** What a change of some cells concerns. */
export interface ChangedDependents {
  /** The formulas that had a value until now. */
  readonly deps: ReadonlySet<FormulaItem>
  /** Rules and charts */
  readonly conds: ReadonlySet<RuleDependent>
  /** The kept values of ranges in which formulas search */
  readonly vectorSet: ReadonlySet<VectorItem>
  /** The formulas that fill some of the cells, and may have lost their room or got it back. */
  readonly spills: ReadonlySet<FormulaItem>
  /** The formulas whose results may fill more or fewer cells than before. */
  readonly dimMayChange: ReadonlySet<FormulaItem>
}

/** The rules and charts that read one of the cells themselves. */
export function findRulesAt(sheet: Sheet, cells: Iterable<Readonly<Coord>>): Set<RuleDependent> {
  const rules = new Set<RuleDependent>()
  const ranges = new Set<FormulaRange>()
  const addRulesOf = (range: FormulaRange) => {
    if (ranges.has(range)) return
    ranges.add(range)
    range.forEachCond(rule => rules.add(rule))
  }
  for (const { row, col } of cells) {
    sheet.getFormulaDepManager()?.forEachAt(row, col, sheet.getName(), addRulesOf)
  }
  return rules
}

/**
 * Follows a change from cell to cell. A formula that waits to be evaluated has told its readers so
 * before, so nothing is looked for behind it.
 */
export function findDependents(sheet: Sheet, cells: Iterable<Readonly<Coord>>): ChangedDependents {
  const deps = new Set<FormulaItem>()
  const conds = new Set<RuleDependent>()
  const vectorSet = new Set<VectorItem>()
  const spills = new Set<FormulaItem>()
  const dimMayChange = new Set<FormulaItem>()
  const visited = new Set<FormulaRange>()
  const waiting: FormulaRange[] = []

  const addRange = (range: FormulaRange) => {
    if (visited.has(range)) return
    visited.add(range)
    waiting.push(range)
  }
  const addReadersOf = (owner: Sheet, row: number, col: number) => {
    owner.getFormulaDepManager()?.forEachAt(row, col, owner.getName(), addRange)
  }
  const visitItem = (item: DependentItem) => {
    if (item instanceof VectorItem) {
      if (vectorSet.has(item)) return
      vectorSet.add(item)
      item.formulaItems.forEach(visitItem)
      return
    }
    if (!(item instanceof FormulaItem)) return
    if (!item.needUpdate && !deps.has(item)) {
      deps.add(item)
      addReadersOf(item.sheet, item.row, item.col)
    }
    if (!item.needDimension) dimMayChange.add(item)
  }

  for (const { row, col } of cells) addReadersOf(sheet, row, col)
  // Whoever reads one of the cells that a formula fills sees it change with any of them. The list
  // grows meanwhile.
  for (const range of waiting) {
    const item = range.getSpillItem()
    if (!item || item.needCheckSpill || spills.has(item)) continue
    spills.add(item)
    item.forEachSpillCell((row, col) => addReadersOf(item.sheet, row, col))
  }
  for (let range = waiting.pop(); range; range = waiting.pop()) {
    range.forEachItem(visitItem)
    range.forEachCond(cond => conds.add(cond))
  }
  return { deps, conds, vectorSet, spills, dimMayChange }
}
