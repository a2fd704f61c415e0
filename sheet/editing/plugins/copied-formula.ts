import type { CellValue } from '../../model/cells/cell-model.ts'
import type { Coord } from '../../range/coord.ts'
import { isFormulaText } from '../../shared/input-text.ts'
import { fromA1ToR1C1, fromR1C1ToA1 } from '../../syntax/r1c1.ts'

/** The value as another cell gets it: relative references of a formula keep their distance. */
export function copyFormula(value: CellValue, from: Coord, to: Coord): CellValue {
  if (!isFormulaText(value)) return value
  return fromR1C1ToA1(fromA1ToR1C1(value, from.row, from.col), to.row, to.col)
}
