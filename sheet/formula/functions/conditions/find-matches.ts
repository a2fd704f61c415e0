import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import type { Plain } from '../../evaluate/argument.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import type { EvalValue } from '../../evaluate/eval-value.ts'
import type { WorkBudget } from '../../evaluate/work-budget.ts'
import { type CellArea, type Extent, hasSameHeight, hasSameWidth, useArea } from '../cell-area.ts'
import type { IndexKey } from '../value-index.ts'
import type { VectorIndexes } from '../vector-indexes.ts'
import type { CreateCriterion, Criterion } from './criterion.ts'

/** The cells that pass, by their places in the range: row x width + column. */
export interface Matches extends Extent {
  readonly places: readonly number[]
}

/** What a cell is to meet, as a formula gives it */
export type Condition = Plain | ErrorValue

/** Ranges and their conditions take turns. All ranges must have the same size, that of `extent` where it is given. */
export function findMatches(
  pairs: readonly (EvalValue | Condition)[],
  create: CreateCriterion,
  context: EvalContext,
  extent?: Extent,
): Matches | ErrorValue {
  const tests: AreaTest[] = []
  for (let at = 0; at < pairs.length; at += 2) {
    const criterion = create(pairs[at + 1], context)
    tests.push({
      source: pairs[at] as EvalValue,
      criterion,
      takesEmpty: criterion.test(null),
    })
  }
  // First those that only few cells can pass.
  tests.sort((one, other) => Number(one.takesEmpty) - Number(other.takesEmpty))

  let matches: Matches | undefined
  for (const { source, criterion, takesEmpty } of tests) {
    const known = matches
    const found = useArea(source, context, area => {
      const size = known ?? extent ?? area
      if (!hasSameHeight(area, size) || !hasSameWidth(area, size)) return errors.value
      const find = takesEmpty ? findAmongAll : findAmongHeld
      const places = known
        ? filterPlaces(known, criterion, area, context.budget)
        : find(criterion, area, context.budget)
      const { height, width, hasAllRows, hasAllCols } = known ?? area
      return { height, width, hasAllRows, hasAllCols, places }
    })
    if (isError(found)) return found
    matches = found
  }
  return matches!
}

interface AreaTest {
  readonly source: EvalValue
  readonly criterion: Criterion
  /** Empty cells pass, of which there may be millions. */
  readonly takesEmpty: boolean
}

/** Counts the cells that fail a criterion which empty cells meet, so that only those with a value are looked at. */
export function countFailing(
  criterion: Criterion,
  { getValue, forEachHeld }: CellArea,
  budget: WorkBudget,
): number {
  let count = 0
  forEachHeld((row, col) => {
    budget.pass()
    if (!criterion.test(getValue(row, col))) count++
  })
  return count
}

/** For a criterion that empty cells meet. Only cells with a value are tested: whole columns have a million others. */
function findAmongAll(
  criterion: Criterion,
  { height, width, getValue, forEachHeld }: CellArea,
  budget: WorkBudget,
): readonly number[] {
  const count = height * width
  budget.spend(count)
  const failing: number[] = []
  forEachHeld((row, col) => {
    budget.pass()
    if (!criterion.test(getValue(row, col))) failing.push(row * width + col)
  })
  const places: number[] = new Array(count - failing.length)
  let failed = 0
  for (let place = 0; place < count; place++) {
    if (place === failing[failed]) failed++
    else places[place - failed] = place
  }
  return places
}

function findAmongHeld(
  criterion: Criterion,
  area: CellArea,
  budget: WorkBudget,
): readonly number[] {
  if (criterion.key !== undefined && area.indexes) {
    return findByIndex(criterion.key, area, area.indexes)
  }
  const places: number[] = []
  area.forEachHeld((row, col) => {
    budget.spend(1)
    if (criterion.test(area.getValue(row, col))) places.push(row * area.width + col)
  })
  return places
}

/**
 * Ranges that differ only beyond the end of their sheet share an index. Its places are therefore
 * row x `usedWidth` + column.
 */
function findByIndex(key: IndexKey, area: CellArea, indexes: VectorIndexes): readonly number[] {
  const { width, usedHeight, usedWidth } = area
  const getValue = (at: number) => area.getValue(Math.floor(at / usedWidth), at % usedWidth)
  if (indexes.heldPlaces === undefined) {
    indexes.heldPlaces = area.isSparse() ? listHeldPlaces(area) : null
  }
  const held = indexes.heldPlaces
  const found = indexes.conditions.findAll(key, {
    getLength: () => held?.length ?? usedHeight * usedWidth,
    getValue: held ? at => getValue(held[at]!) : getValue,
  })
  const places = held ? found.map(at => held[at]!) : found
  if (usedWidth === width) return places
  return places.map(at => Math.floor(at / usedWidth) * width + (at % usedWidth))
}

function listHeldPlaces({ usedWidth, forEachHeld }: CellArea): readonly number[] {
  const places: number[] = []
  forEachHeld((row, col) => places.push(row * usedWidth + col))
  return places
}

function filterPlaces(
  { places, width }: Matches,
  criterion: Criterion,
  area: CellArea,
  budget: WorkBudget,
): readonly number[] {
  return places.filter(at => {
    budget.spend(1)
    return criterion.test(area.getValue(Math.floor(at / width), at % width))
  })
}
