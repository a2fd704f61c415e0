import { getFormulaRanges } from '../../syntax/formula-ranges.ts'
import { type FormulaRef, NameRef, type PlacedRef } from '../../syntax/references.ts'

/** What a defined name refers to. */
export class NameDependency {
  /** In lower case. */
  readonly name: string
  /** The sheet that the name belongs to, or `workbookScope`. */
  readonly shId: string
  readonly #formula: string
  #deps: readonly FormulaRef[] | undefined

  constructor(name: string, shId: string, formula: string) {
    this.name = name
    this.shId = shId
    this.#formula = formula
  }

  static createId(name: string, shId: string): string {
    return `${shId},${name}`
  }

  get id(): string {
    return NameDependency.createId(this.name, this.shId)
  }

  /** In the order of the formula. */
  get deps(): readonly FormulaRef[] {
    this.#deps ??= getFormulaRanges(this.#formula)
    return this.#deps
  }
}

export function isPlacedRef(ref: FormulaRef): ref is PlacedRef {
  return !(ref instanceof NameRef)
}
