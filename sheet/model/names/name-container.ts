import type { DependentItem } from '../../formula/depend/dependent-item.ts'
import { FormulaItem } from '../../formula/depend/formula-item.ts'
import { FormulaRange, listRangesAt } from '../../formula/depend/formula-range.ts'
import type { RuleDependent } from '../../formula/depend/rule-items.ts'
import { type FormulaRef, NameRef, type PlacedRef } from '../../syntax/references.ts'
import { isPlacedRef, NameDependency } from './name-dependency.ts'
import { NameIndex } from './name-index.ts'
import { workbookScope } from './workbook-scope.ts'

/** What the container asks of a workbook. */
export interface SheetNames {
  getIdByName(name: string): string | undefined
}

/**
 * Knows what the defined names refer to and which formulas use them, so that a change of a cell reaches
 * the formulas that read it by a name.
 */
export class NameContainer {
  readonly itemCollection = new Map<string, NameDependency>()
  /** By scope, then by name: who uses the name there. */
  readonly blocks = new Map<string, Map<string, FormulaRange<NameRef>>>()
  readonly #sheets: SheetNames
  /** Made when it is first needed after a change: many files have thousands of names and use few. */
  #index: NameIndex | undefined

  constructor(sheets: SheetNames) {
    this.#sheets = sheets
  }

  update(name: string, formula: string, scope: string): void {
    const dependency = new NameDependency(name.toLowerCase(), scope, formula)
    this.itemCollection.set(dependency.id, dependency)
    this.#index = undefined
  }

  remove(name: string, scope: string): void {
    this.itemCollection.delete(NameDependency.createId(name.toLowerCase(), scope))
    this.#index = undefined
  }

  /**
   * Where a formula of the sheet finds the name: with the sheet that stands before the name, else with its
   * own sheet, and if that has none of the kind, with the workbook.
   */
  getIdByRange(ref: NameRef, ownSheetId: string): string {
    const sheetId = this.#getSheetId(ref, ownSheetId)
    const isOwn =
      sheetId !== undefined && this.itemCollection.has(NameDependency.createId(ref.name, sheetId))
    return isOwn ? sheetId : workbookScope
  }

  /**
   * Where the users of the name are registered. These are all places where it may be found, since a name
   * of a sheet may come or go later.
   */
  getOrCreateFormulaRanges(ref: NameRef, ownSheetId: string): FormulaRange<NameRef>[] {
    const sheetId = this.#getSheetId(ref, ownSheetId)
    const scopes = sheetId === undefined ? [workbookScope] : [sheetId, workbookScope]
    return scopes.map(scope => this.#getOrCreate(ref.name, scope))
  }

  getOrCreateFormulaRange(ref: NameRef): FormulaRange<NameRef> {
    return this.#getOrCreate(ref.name, this.#getSheetId(ref) ?? workbookScope)
  }

  getFormulaRange(name: string, scope: string): FormulaRange<NameRef> | undefined {
    return this.blocks.get(scope)?.get(name)
  }

  /** Visits the users of the names that depend on a cell. */
  forEachAt(
    row: number,
    col: number,
    sheetName: string,
    visit: (range: FormulaRange) => void,
  ): void {
    if (this.blocks.size > 0) this.#getIndex().forEachAt(row, col, sheetName, visit)
  }

  matchFormulaRanges(row: number, col: number, sheetName: string): FormulaRange[] {
    return listRangesAt(this, row, col, sheetName)
  }

  /** Whoever uses the name, or another name that stands for it. */
  getNameDependencies(
    name: string,
    scope: string,
  ): { deps: FormulaItem[]; conds: RuleDependent[] } {
    const deps = new Set<DependentItem>()
    const conds = new Set<RuleDependent>()
    for (const range of this.#getIndex().getUsers(name.toLowerCase(), scope)) {
      range.forEachItem(item => deps.add(item))
      range.forEachCond(cond => conds.add(cond))
    }
    return { deps: [...deps].filter(item => item instanceof FormulaItem), conds: [...conds] }
  }

  getRefItemsToRow(first: number, last: number): FormulaRange[] {
    return this.#listUsersOf(ref => ref.isBetweenRow(first, last))
  }

  getRefItemsToColumn(first: number, last: number): FormulaRange[] {
    return this.#listUsersOf(ref => ref.isBetweenCol(first, last))
  }

  getAllFormulaRanges(): FormulaRange<NameRef>[] {
    return [...this.blocks.values()].flatMap(names => [...names.values()])
  }

  /** Where the callback answers false, the next name follows. */
  forAllRange(visit: (ref: FormulaRef, dependency: NameDependency) => unknown): void {
    for (const dependency of this.itemCollection.values()) {
      for (const ref of dependency.deps) if (visit(ref, dependency) === false) break
    }
  }

  /** All that the name refers to, itself and by the names that it uses, as a formula of the sheet has it. */
  resolveRange(ref: NameRef, ownSheetId: string): FormulaRef[] {
    const found: FormulaRef[] = []
    const seen = new Set<NameDependency>()
    const waiting = [ref]
    for (const name of waiting) {
      const scope = this.getIdByRange(name, ownSheetId)
      const dependency = this.itemCollection.get(NameDependency.createId(name.name, scope))
      if (!dependency || seen.has(dependency)) continue
      seen.add(dependency)
      for (const one of dependency.deps) {
        found.push(one)
        if (one instanceof NameRef) waiting.push(one)
      }
    }
    return found
  }

  #getIndex(): NameIndex {
    this.#index ??= new NameIndex(this.itemCollection.values(), this.blocks, name =>
      this.#sheets.getIdByName(name),
    )
    return this.#index
  }

  #getSheetId({ shName }: NameRef, ownSheetId?: string): string | undefined {
    return shName === undefined ? ownSheetId : this.#sheets.getIdByName(shName)
  }

  #getOrCreate(name: string, scope: string): FormulaRange<NameRef> {
    const found = this.getFormulaRange(name, scope)
    if (found) return found
    const range = new FormulaRange(new NameRef(name))
    const names = this.blocks.get(scope)
    if (names) names.set(name, range)
    else this.blocks.set(scope, new Map([[name, range]]))
    this.#index?.forgetUsers()
    return range
  }

  #listUsersOf(test: (ref: PlacedRef) => boolean): FormulaRange[] {
    if (this.blocks.size === 0) return []
    const found = new Set<FormulaRange>()
    this.forAllRange((ref, { name, shId }) => {
      if (!isPlacedRef(ref) || !test(ref)) return true
      for (const range of this.#getIndex().getUsers(name, shId)) found.add(range)
      return false
    })
    return [...found]
  }
}
