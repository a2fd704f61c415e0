import { boundingCoords } from '../../../range/coord.ts'
import * as errors from '../../../syntax/error-values.ts'
import { type ErrorValue, isError } from '../../../syntax/error-values.ts'
import {
  anything,
  keepNull,
  optional,
  type Plain,
  reference,
  withErrors,
} from '../../evaluate/argument.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import type { EvalValue } from '../../evaluate/eval-value.ts'
import {
  defineFunction,
  type FormulaFunction,
  type FunctionFamily,
} from '../../evaluate/formula-function.ts'
import { RefValue } from '../../evaluate/ref-value.ts'
import type { WorkBudget } from '../../evaluate/work-budget.ts'
import {
  type CellArea,
  type Extent,
  getExtent,
  hasSameHeight,
  hasSameWidth,
  useArea,
} from '../cell-area.ts'
import { getLargest, getMean, getSmallest, sum } from '../statistics/numeric-values.ts'
import type { IndexKey } from '../value-index.ts'
import type { VectorIndexes } from '../vector-indexes.ts'
import { type CreateCriterion, type Criterion, createCriterion } from './criterion.ts'

/** The cells that pass, by their places in the range: row x width + column. */
interface Matches extends Extent {
  readonly places: readonly number[]
}

type Condition = Plain | ErrorValue

const range = withErrors(reference)
/** An empty cell comes as null, for which `createCriterion` matches nothing. */
const condition = keepNull(withErrors(anything))

export const conditionalFunctions = defineConditional(createCriterion)

/**
 * The functions that count, sum up or compare the cells which meet conditions. `create` reads a condition, and `pick`
 * the cells that are summed up.
 */
export function defineConditional(
  create: CreateCriterion,
  pick: PickNumber = pickNumber,
): FunctionFamily {
  return {
    COUNTIF: defineFunction({
      args: [range, condition],
      hint: 'none',
      call(source, wanted) {
        const criterion = create(wanted, this)
        if (!criterion.test(null)) return countMatches(findMatches([source, wanted], create, this))
        return useArea(
          source,
          this,
          area => area.height * area.width - countFailing(criterion, area, this.budget),
        )
      },
    }),
    COUNTIFS: defineFunction({
      args: [range, condition],
      repeat: [range, condition],
      hint: 'none',
      call(...pairs) {
        return countMatches(findMatches(pairs, create, this))
      },
    }),

    SUMIF: defineForOne(sum, create, pick),
    AVERAGEIF: defineForOne(getMean, create, pick),

    SUMIFS: defineForAll(sum, create, pick),
    AVERAGEIFS: defineForAll(getMean, create, pick),
    MAXIFS: defineForAll(getLargest, create, pick),
    MINIFS: defineForAll(getSmallest, create, pick),
  }
}

type Summary = (numbers: readonly number[]) => number | ErrorValue
/** Undefined for a cell that doesn't count. An error becomes the result. */
type PickNumber = (value: unknown) => number | ErrorValue | undefined

function pickNumber(value: unknown): number | undefined {
  return typeof value === 'number' ? value : undefined
}

/** An empty cell as the condition matches empty cells. The numbers may stand in another range. */
function defineForOne(
  summarize: Summary,
  create: CreateCriterion,
  pick: PickNumber,
): FormulaFunction {
  return defineFunction({
    args: [range, withErrors(anything), optional(range)],
    hint: 'none',
    call(tested, wanted, source = tested) {
      const matches = findMatches([tested, wanted], create, this)
      if (isError(matches)) return matches
      const numbers = readNumbers(stretch(source, matches), matches, pick, this)
      return isError(numbers) ? numbers : summarize(numbers)
    },
  })
}

function defineForAll(
  summarize: Summary,
  create: CreateCriterion,
  pick: PickNumber,
): FormulaFunction {
  return defineFunction({
    args: [range, range, condition],
    repeat: [range, condition],
    hint: 'none',
    call(source, ...pairs) {
      const extent = getExtent(source, this)
      if (isError(extent)) return extent
      const matches = findMatches(pairs, create, this, extent)
      if (isError(matches)) return matches
      const numbers = readNumbers(source, matches, pick, this)
      return isError(numbers) ? numbers : summarize(numbers)
    },
  })
}

/** Ranges and their conditions take turns. All ranges must have the same size, that of `extent` where it is given. */
function findMatches(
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
function countFailing(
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

function readNumbers(
  source: EvalValue,
  { places, width }: Matches,
  pick: PickNumber,
  context: EvalContext,
): number[] | ErrorValue {
  return useArea(source, context, area => {
    const numbers: number[] = []
    for (const at of places) {
      const number = pick(area.getValue(Math.floor(at / width), at % width))
      if (isError(number)) return number
      if (number !== undefined) numbers.push(number)
    }
    return numbers
  })
}

/**
 * Makes a range as large as the tested one: =SUMIF(A1:A9,1,B1) adds up cells of B1:B9. The formula's text doesn't name
 * these, so the reference is implicit.
 */
function stretch(source: EvalValue, { height, width }: Extent): EvalValue {
  if (!(source instanceof RefValue) || !source.isCellRef()) return source
  const { from, to } = boundingCoords(source.getCells())
  const end = { row: from.row + height - 1, col: from.col + width - 1 }
  if (end.row <= to.row && end.col <= to.col) return source
  return RefValue.fromRange({ from, to: end }, source.shName, true)
}

function countMatches(matches: Matches | ErrorValue): number | ErrorValue {
  return isError(matches) ? matches : matches.places.length
}
