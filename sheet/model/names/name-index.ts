import { pushTo } from '#common/push-to.ts'
import type { FormulaRange } from '../../formula/depend/formula-range.ts'
import {
  CellRangeContainer,
  ColRangeContainer,
  RowRangeContainer,
} from '../../formula/depend/range-containers.ts'
import { type AreaContainers, NameRef, type PlacedRef } from '../../syntax/references.ts'
import type { NameDependency } from './name-dependency.ts'
import { workbookScope } from './workbook-scope.ts'

/** The names that refer to an area. */
class NamedArea<Ref extends PlacedRef = PlacedRef> {
  readonly names: NameDependency[] = []
  readonly #range: Ref

  constructor(range: Ref) {
    this.#range = range
  }

  getRange(): Ref {
    return this.#range
  }
}

/** Finds or makes what is kept for an area of its own kind. */
interface NamedAreas {
  getOrCreateFormulaRange(ref: PlacedRef): NamedArea
}

/** What names refer to on one sheet. */
class NamedSheet implements AreaContainers<NamedAreas> {
  readonly #cells = new CellRangeContainer(ref => new NamedArea(ref))
  readonly #rows = new RowRangeContainer(ref => new NamedArea(ref))
  readonly #cols = new ColRangeContainer(ref => new NamedArea(ref))

  add(ref: PlacedRef, dependency: NameDependency): void {
    ref.getContainer<NamedAreas>(this).getOrCreateFormulaRange(ref).names.push(dependency)
  }

  forEachAt(row: number, col: number, visit: (area: NamedArea) => void): void {
    this.#cells.forEachAt(row, col, visit)
    this.#rows.forEachAt(row, col, visit)
    this.#cols.forEachAt(row, col, visit)
  }

  getContainer(): NamedAreas {
    return this.#cells
  }

  getRowContainer(): NamedAreas {
    return this.#rows
  }

  getColContainer(): NamedAreas {
    return this.#cols
  }
}

type UsedNames = ReadonlyMap<string, ReadonlyMap<string, FormulaRange>>

/** Finds the names that a cell or another name matters to, as the names were when it was made. */
export class NameIndex {
  readonly #used: UsedNames
  readonly #getSheetId: (name: string) => string | undefined
  /** By name in lower case; under undefined, areas without a sheet's name, which are on the sheet of each formula. */
  readonly #sheets = new Map<string | undefined, NamedSheet>()
  /** By name: the other names whose formulas use it. */
  readonly #usingNames = new Map<string, { ref: NameRef; dependency: NameDependency }[]>()
  #users = new Map<NameDependency, readonly FormulaRange[]>()

  constructor(
    names: Iterable<NameDependency>,
    used: UsedNames,
    getSheetId: (name: string) => string | undefined,
  ) {
    this.#used = used
    this.#getSheetId = getSheetId
    for (const dependency of names) {
      for (const ref of dependency.deps) {
        if (ref instanceof NameRef) pushTo(this.#usingNames, ref.name, { ref, dependency })
        else this.#getSheet(ref.shName).add(ref, dependency)
      }
    }
  }

  forgetUsers(): void {
    this.#users.clear()
  }

  forEachAt(
    row: number,
    col: number,
    sheetName: string,
    visit: (range: FormulaRange) => void,
  ): void {
    const visitArea = ({ names }: NamedArea) => {
      for (const dependency of names)
        for (const range of this.#getKnownUsers(dependency)) visit(range)
    }
    this.#sheets.get(sheetName.toLowerCase())?.forEachAt(row, col, visitArea)
    this.#sheets.get(undefined)?.forEachAt(row, col, visitArea)
  }

  /** Who uses the name, or another name whose formula needs it. */
  getUsers(name: string, scope: string): FormulaRange[] {
    const names = [{ name, shId: scope }]
    const seen = new Set<NameDependency>()
    const ranges = new Set<FormulaRange>()
    for (const { name: key, shId } of names) {
      const range = this.#used.get(shId)?.get(key)
      if (range) ranges.add(range)
      for (const { ref, dependency } of this.#usingNames.get(key) ?? []) {
        if (seen.has(dependency) || !this.#canMean(ref, shId)) continue
        seen.add(dependency)
        names.push(dependency)
      }
    }
    return [...ranges]
  }

  /** As `getUsers`, but worked out only once for each name. */
  #getKnownUsers(dependency: NameDependency): readonly FormulaRange[] {
    let users = this.#users.get(dependency)
    if (!users) {
      users = this.getUsers(dependency.name, dependency.shId)
      this.#users.set(dependency, users)
    }
    return users
  }

  /**
   * Whether the reference may mean a name of the scope. One without a sheet may mean any: that depends on the formula
   * which uses it.
   */
  #canMean({ shName }: NameRef, scope: string): boolean {
    return shName === undefined || scope === workbookScope || this.#getSheetId(shName) === scope
  }

  #getSheet(name: string | undefined): NamedSheet {
    const key = name?.toLowerCase()
    let sheet = this.#sheets.get(key)
    if (!sheet) {
      sheet = new NamedSheet()
      this.#sheets.set(key, sheet)
    }
    return sheet
  }
}
