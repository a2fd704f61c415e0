import { escapeSheetName } from '../../../syntax/labels.ts'
import { fromR1C1ToA1 } from '../../../syntax/r1c1.ts'
import { getSingleFormulaRange, tokenToRange } from '../../../syntax/range-text.ts'
import {
  CellRangeRef,
  type FormulaRef,
  type PlacedRef,
  RowRangeRef,
} from '../../../syntax/references.ts'
import { tokenizeFormula } from '../../../syntax/token-list.ts'
import type { EvalContext } from '../../evaluate/eval-context.ts'
import { ExprType } from '../../evaluate/eval-value.ts'
import { RefValue } from '../../evaluate/ref-value.ts'

/** The cells that a text names, itself or through a defined name. */
export function readAddress(
  address: string,
  isA1: boolean,
  context: EvalContext,
): RefValue | undefined {
  const formula = isA1 ? address : readR1C1(address, context)
  const range = readRange(formula)
  if (!range) return undefined
  if (!range.isNameRange()) {
    // "D2" is no cell in R1C1 form.
    return isA1 || formula !== address ? toReference(range as PlacedRef) : undefined
  }
  const prefix = range.shName === undefined ? undefined : escapeSheetName(range.shName)
  const named = getSingleFormulaRange(context.getVariable(range.name, prefix) ?? '')
  return named ? toReference(named) : undefined
}

/** Unchanged when it holds no reference. "C4" alone is a whole column, "R4" a row. */
function readR1C1(address: string, context: EvalContext): string {
  // Without a cell of its own the formula counts from the first one.
  const { row, col } = context.item?.getPosition?.() ?? { row: 0, col: 0 }
  const range = address.replace(/(^|!)([RC](?:\[-?\d+\]|\d*))$/i, '$1$2:$2')
  return fromR1C1ToA1(range, row, col)
}

/** What the text names when it is one token. */
function readRange(formula: string): FormulaRef | undefined {
  const tokens = tokenizeFormula(formula)
  return (tokens.size() === 1 && tokenToRange(tokens.get(0)!)) || undefined
}

function toReference(range: PlacedRef): RefValue | undefined {
  const { from, to, shName } = range
  if (!(range instanceof CellRangeRef)) {
    // "1:0" names a row before the first one.
    if (Math.min(from as number, to as number) < 0) return undefined
    const kind = range instanceof RowRangeRef ? ExprType.ROW_REF : ExprType.COL_REF
    return new RefValue(kind, [from as number, to as number], shName)
  }
  // "A0" comes from formulas in the first row that ask for the cell above.
  if (Math.min(range.from.row, range.to.row) < 0) return undefined
  if (range.from.row === range.to.row && range.from.col === range.to.col) {
    return RefValue.fromCell(range.from, shName)
  }
  return RefValue.fromRange(range, shName)
}
