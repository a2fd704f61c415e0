import { BoundedCache } from '#common/bounded-cache.ts'
import type {
  ConditionFormulaItem,
  ConditionResultFormulaItem,
} from '../../formula/depend/rule-items.ts'
import type { PreValidateCell } from '../../formula/evaluate/evaluation.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { Coord } from '../../range/coord.ts'
import { getFirstValue } from '../../shared/first-value.ts'
import { CopiedReferences } from '../../syntax/copied-references.ts'
import { isError } from '../../syntax/error-values.ts'
import { isSameSheetName } from '../../syntax/labels.ts'
import { getSingleFormulaRange } from '../../syntax/range-text.ts'
import { CellRangeRef, type FormulaRef, NameRef, type PlacedRef } from '../../syntax/references.ts'
import { type Comparison, compareWithCell } from './compare-by-operator.ts'

/** What a rule asks of one cell. */
export interface RuleCondition extends Comparison {
  /** `formula1` is a formula, written for another cell than the tested one when `delta` is there. */
  readonly isFormula: boolean
  /** From the cell for which the formula is written to the tested one. */
  readonly delta?: Coord | undefined
  /** Hears of changes in the cells that the formula reads. */
  readonly item?: ConditionFormulaItem | undefined
  /** A value that is tried before the cell gets it. */
  readonly preValidateCell?: PreValidateCell | undefined
}

const noDistance: Coord = { row: 0, col: 0 }

// Enough for the rules of one screen, whose references are asked for with each of its cells.
const referencesByFormula = new BoundedCache<string, CopiedReferences>(256)

/**
 * Whether a condition holds, be it that of a validation, a filter or a conditional format. A comparison takes `value`
 * or, without one, what the cell holds. Formulas read the cell themselves.
 */
export function testValidationRule(
  sheet: Sheet,
  row: number,
  col: number,
  condition: RuleCondition,
  value?: unknown,
): boolean {
  if (!condition.isFormula) {
    return compareWithCell(value ?? sheet.getCellFormulaValue(row, col), condition)
  }
  const { formula1, delta = noDistance, item, preValidateCell } = condition
  const workbook = sheet.getWorkbook()
  if (typeof formula1 !== 'string' || !workbook.canCompute()) return false
  item?.unregisterImplicit()
  const { error, result } = workbook
    .getFormulaParser()
    .exec(formula1, { sheetId: sheet.sheetId, item, preValidateCell, offset: delta })
  if (item?.needUpdate) registerReferences(sheet, formula1, delta, item)
  const first = getFirstValue(result)
  return !error && !isError(first) && Boolean(first)
}

/** Whether a cell meets a formula that is written for A1: the cell's place is also its distance from there. */
export function meetsFormulaForA1(
  sheet: Sheet,
  row: number,
  col: number,
  formula1: string,
): boolean {
  return testValidationRule(sheet, row, col, { isFormula: true, formula1, delta: { row, col } })
}

/** The range that a formula means for a cell, or nothing where it means none. */
export function resolveListRangeFormula(
  sheet: Sheet,
  formula: string,
  delta: Coord,
  item?: ConditionResultFormulaItem,
): PlacedRef | null {
  const workbook = sheet.getWorkbook()
  if (!workbook.canCompute()) return findPlainRange(sheet, formula, delta)
  item?.unregisterImplicit()
  item?.unregisterResult()
  const options = { sheetId: sheet.sheetId, item, offset: delta }
  const range = workbook.getFormulaParser().parseRange(formula, options)
  if (!item) return range
  if (item.needUpdate) registerReferences(sheet, formula, delta, item)
  if (range && !isCell(range, item, sheet)) {
    const [source] = sheet.formula?.mapFormulaRange([range]) ?? []
    if (source) item.registerResult(source)
  }
  return range
}

/** Workbooks without formulas still have ranges, and names for them. */
function findPlainRange(sheet: Sheet, formula: string, delta: Coord): PlacedRef | null {
  const [ref] = readReferences(formula).at(delta)
  if (!(ref instanceof NameRef)) return ref ?? null
  const names = sheet.getWorkbook().getNameManager()
  return getSingleFormulaRange(names.find(ref.name, sheet.sheetId) ?? '')
}

/** Not on the cell itself: its changes reach all rules anyway. */
function registerReferences(
  sheet: Sheet,
  formula: string,
  delta: Coord,
  item: ConditionFormulaItem,
): void {
  const others = readReferences(formula)
    .at(delta)
    .filter(ref => !isCell(ref, item, sheet))
  const formulas = sheet.formula
  if (!formulas || formulas.checkCrossRefError(others) !== undefined) return
  item.register(formulas.mapFormulaRange(others))
}

function readReferences(formula: string): CopiedReferences {
  let references = referencesByFormula.get(formula)
  if (!references) {
    references = new CopiedReferences(formula)
    referencesByFormula.set(formula, references)
  }
  return references
}

function isCell(ref: FormulaRef, { row, col }: Coord, sheet: Sheet): boolean {
  return (
    ref instanceof CellRangeRef &&
    isSameSheetName(ref.shName ?? sheet.getName(), sheet.getName()) &&
    ref.from.row === row &&
    ref.from.col === col &&
    ref.to.row === row &&
    ref.to.col === col
  )
}
