import type { Coord } from '../../model/range/coord.ts'
import {
  columnLabelToIndex,
  extractSheetName,
  rowLabelToIndex,
} from '../syntax/labels.ts'
import { CellRangeRef, ColRangeRef, type PlacedRef, RowRangeRef } from '../syntax/references.ts'
import type { EvalContext } from './eval-context.ts'
import { EvalValue, ExprType } from './eval-value.ts'
import { boundingCoords, noSize, type Size } from './matrix.ts'
import { plainReading, type ReadingOptions } from './reading-options.ts'

/** A cell as a formula writes it: the flags tell where a "$" stood. */
export interface CellCoord extends Coord {
  isRowAbs?: boolean
  isColAbs?: boolean
}

export type RefKind = typeof ExprType.CELL_REF | typeof ExprType.ROW_REF | typeof ExprType.COL_REF

/** What can be read of a reference. */
interface Reader {
  cell(context: EvalContext, options: ReadingOptions): unknown
  range(context: EvalContext, options: ReadingOptions): unknown
}

/** A reference. One of cells holds one corner or more; one of lines holds the first and the last. */
export class RefValue extends EvalValue {
  /**
   * It arose during the evaluation, so the text doesn't tell that the formula depends on what it
   * refers to.
   */
  isImplicit = false

  constructor(
    kind: RefKind,
    value: readonly CellCoord[] | readonly [number, number],
    /** Absent for the sheet that is being evaluated. */
    readonly shName?: string,
  ) {
    super(kind, value)
  }
}
