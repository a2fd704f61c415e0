import type { CellRangeRef } from '../../syntax/references.ts'
import { VectorIndexes } from '../functions/vector-indexes.ts'
import { DependentItem } from './dependent-item.ts'
import type { FormulaItem } from './formula-item.ts'
import type { FormulaRange } from './formula-range.ts'

/** Values of a page */
const pageSize = 1024

/** The values of a large range, shared by the formulas that search in it, until one of them changes. */
export class VectorItem extends DependentItem {
  readonly range: FormulaRange<CellRangeRef>
  /** The formulas that read through it. */
  readonly formulaItems = new Set<FormulaItem>()
  /** False once it was cleared: whoever still reads through it must depend on what is read itself. */
  isLive = true
  readonly #width: number
  readonly #onClear: ((item: VectorItem) => void) | undefined
  /** Row by row. Pages without a value that anyone asked for don't exist. */
  #pages: (unknown[] | undefined)[] = []
  #indexes: VectorIndexes | undefined

  /** `onClear` tells whoever keeps the item that it is of no use any more. */
  constructor(range: FormulaRange<CellRangeRef>, onClear?: (item: VectorItem) => void) {
    super(false)
    const { from, to } = range.getRange()
    this.#width = to.col - from.col + 1
    this.range = range
    this.#onClear = onClear
    this.register([range])
  }

  get indexes(): VectorIndexes {
    this.#indexes ??= new VectorIndexes()
    return this.#indexes
  }

  /** Offsets count from the corner of the range. */
  getValueAt(rowOffset: number, colOffset: number, compute: () => unknown): unknown {
    const at = rowOffset * this.#width + colOffset
    // Without bitwise operators, which know 32 bits alone: a sheet can have 2 ** 34 cells.
    const pageAt = Math.floor(at / pageSize)
    const place = at % pageSize
    const known = this.#pages[pageAt]?.[place]
    if (known !== undefined) return known
    // What is read may clear the item, whose new pages must not get the value then.
    const pages = this.#pages
    const value = compute()
    let page = pages[pageAt]
    if (!page) {
      page = new Array(pageSize)
      pages[pageAt] = page
    }
    page[place] = value
    return value
  }

  clear(): void {
    this.isLive = false
    this.#pages = []
    this.#indexes = undefined
    this.formulaItems.clear()
    this.unregisterAll()
    this.#onClear?.(this)
  }

  /** Gives up the values, though they are still right, to make room. Their readers go on depending on the same cells. */
  release(): void {
    for (const range of this.implicitDeps ?? []) {
      for (const item of this.formulaItems) item.registerImplicit(range)
    }
    this.clear()
  }
}
