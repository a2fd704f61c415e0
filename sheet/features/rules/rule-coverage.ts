import { type AreaEntry, CellRangeContainer } from '../../formula/depend/range-containers.ts'
import { sheetLimits } from '../../model/cells/sheet-limits.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { CellRangeRef } from '../../syntax/references.ts'

interface CoveringRule {
  readonly ranges: readonly SheetRange[]
}

/** An area with the places of its rules in the list. */
class CoveredArea implements AreaEntry<CellRangeRef> {
  readonly places: number[] = []
  readonly #range: CellRangeRef

  constructor(range: CellRangeRef) {
    this.#range = range
  }

  getRange(): CellRangeRef {
    return this.#range
  }
}

/**
 * Finds the rules that cover a cell. Nothing is kept for single cells, so a rule for whole columns costs
 * as much as one for a cell.
 */
export class RuleCoverage<Rule extends CoveringRule> {
  readonly #listRules: () => Iterable<Rule>
  #rules: readonly Rule[] = []
  #areas: CellRangeContainer<CoveredArea> | undefined

  constructor(listRules: () => Iterable<Rule>) {
    this.#listRules = listRules
  }

  /** The rules or their ranges changed. */
  clear(): void {
    this.#areas = undefined
  }

  /** In the order of the list. */
  at(row: number, col: number): Rule[] {
    const areas = this.#areas ?? this.#build()
    const places = new Set<number>()
    areas.forEachAt(row, col, area => {
      for (const place of area.places) places.add(place)
    })
    return [...places].sort((a, b) => a - b).map(place => this.#rules[place]!)
  }

  /** The last one in the list. */
  lastAt(row: number, col: number): Rule | undefined {
    const areas = this.#areas ?? this.#build()
    let last = -1
    areas.forEachAt(row, col, area => {
      last = Math.max(last, area.places.at(-1)!)
    })
    return this.#rules[last]
  }

  #build(): CellRangeContainer<CoveredArea> {
    const areas = new CellRangeContainer(range => new CoveredArea(range))
    this.#rules = [...this.#listRules()]
    for (const [place, { ranges }] of this.#rules.entries()) {
      for (const range of ranges) areas.getOrCreateFormulaRange(toArea(range)).places.push(place)
    }
    this.#areas = areas
    return areas
  }
}

/** Whole rows and columns also cover what the sheet may get later. */
function toArea(range: SheetRange): CellRangeRef {
  const [top, left, bottom, right] = range.toArray()
  return new CellRangeRef(
    { row: top, col: left },
    {
      row: range.isColType() ? sheetLimits.rows - 1 : bottom,
      col: range.isRowType() ? sheetLimits.cols - 1 : right,
    },
  )
}
