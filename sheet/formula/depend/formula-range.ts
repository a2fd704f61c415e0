import type { FormulaRef } from '../../syntax/references.ts'
import type { DependentItem } from './dependent-item.ts'
import { addMember, type Few, forEachMember, listMembers, removeMember } from './few.ts'
import type { FormulaItem } from './formula-item.ts'
import type { FormulaUnitItem } from './formula-unit-item.ts'
import type { RuleDependent } from './rule-items.ts'

/** An area that formulas read, with everything that reads exactly it. */
export class FormulaRange<Ref extends FormulaRef = FormulaRef> {
  readonly #range: Ref
  /** Formulas of cells, and values that several of these share: worked out anew when a value in the area changes */
  #items: Few<DependentItem>
  /** Outcomes of rules and charts, which are told when a value changes */
  #conds: Few<RuleDependent>
  /** Rules, charts and links whose formulas name the area: told when its cells move, so that they change their texts */
  #units: Few<FormulaUnitItem>
  #spillItem: FormulaItem | null = null

  constructor(range: Ref) {
    this.#range = range
  }

  getRange(): Ref {
    return this.#range
  }

  hasCoord(row: number, col: number): boolean {
    return this.#range.includes(row, col)
  }

  register(item: DependentItem): void {
    this.#items = addMember(this.#items, item)
  }

  unregister(item: DependentItem): void {
    this.#items = removeMember(this.#items, item)
  }

  /** For apps. The engine goes by `forEachItem`, which makes no list. */
  getRegisteredItems(): DependentItem[] {
    return listMembers(this.#items)
  }

  forEachItem(visit: (item: DependentItem) => void): void {
    forEachMember(this.#items, visit)
  }

  registerCond(cond: RuleDependent): void {
    this.#conds = addMember(this.#conds, cond)
  }

  unregisterCond(cond: RuleDependent): void {
    this.#conds = removeMember(this.#conds, cond)
  }

  /** For apps, as `getRegisteredItems` */
  getRegisteredConds(): RuleDependent[] {
    return listMembers(this.#conds)
  }

  forEachCond(visit: (cond: RuleDependent) => void): void {
    forEachMember(this.#conds, visit)
  }

  registerUnit(unit: FormulaUnitItem): void {
    this.#units = addMember(this.#units, unit)
  }

  unregisterUnit(unit: FormulaUnitItem): void {
    this.#units = removeMember(this.#units, unit)
  }

  getRegisteredUnits(): FormulaUnitItem[] {
    return listMembers(this.#units)
  }

  /** The formula whose list fills the area. */
  getSpillItem(): FormulaItem | null {
    return this.#spillItem
  }

  registerSpillItem(item: FormulaItem): void {
    if (this.#spillItem) throw new Error('need unregister spill item first')
    this.#spillItem = item
  }

  unregisterSpillItem(): void {
    this.#spillItem = null
  }
}

/** Knows of areas that include a cell, or depend on it, and may visit one several times. */
interface RangeFinder {
  forEachAt(row: number, col: number, sheetName: string, visit: (range: FormulaRange) => void): void
}

/** What the finder visits for the cell, each once. */
export function listRangesAt(
  finder: RangeFinder,
  row: number,
  col: number,
  sheetName: string,
): FormulaRange[] {
  const found = new Set<FormulaRange>()
  finder.forEachAt(row, col, sheetName, range => found.add(range))
  return [...found]
}
