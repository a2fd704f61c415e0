import { isDefined } from '#common/is-defined.ts'
import type { Coord } from '../../range/coord.ts'
import { coordToLabel, copyCoord, labelToCoord } from '../../syntax/coord-labels.ts'
import * as errors from '../../syntax/error-values.ts'
import { FunctionCallHandler } from './call-handler.ts'
import type { EvalContext } from './eval-context.ts'
import { EvalValue } from './eval-value.ts'
import { type CellCoord, RefValue } from './ref-value.ts'

/**
 * Evaluates a formula as if it were copied to another cell. Rules are written for one cell and hold for
 * many, so that their text needs to be read only once.
 */
export class CopiedFormulaHandler extends FunctionCallHandler {
  readonly #offset: Readonly<Coord>
  /** What a defined name stands for doesn't move with the formula. */
  readonly #plain: FunctionCallHandler

  constructor(context: EvalContext, offset: Readonly<Coord>) {
    super(context)
    this.#offset = offset
    this.#plain = new FunctionCallHandler(context)
  }

  override createCellRefExpr(label: string, sheetPrefix?: string): EvalValue {
    return this.#move(super.createCellRefExpr(label, sheetPrefix))
  }

  override createColRefExpr(label: string, sheetPrefix?: string): EvalValue {
    return this.#createMoved(label, moved => super.createColRefExpr(moved, sheetPrefix))
  }

  override createRowRefExpr(label: string, sheetPrefix?: string): EvalValue {
    return this.#createMoved(label, moved => super.createRowRefExpr(moved, sheetPrefix))
  }

  override getVariableExpr(name: string, sheetPrefix?: string): EvalValue {
    return this.#plain.getVariableExpr(name, sheetPrefix)
  }

  #move(reference: EvalValue): EvalValue {
    if (!(reference instanceof RefValue)) return reference
    const cell = copyCoord(reference.getCells()[0]!, this.#offset)
    return cell ? RefValue.fromCell(cell as CellCoord, reference.shName) : lostReference()
  }

  /** Rows and columns keep no "$", so their text is changed. */
  #createMoved(label: string, create: (moved: string) => EvalValue): EvalValue {
    const parts = label.split(':').map(part => copyCoord(labelToCoord(part), this.#offset))
    if (!parts.every(isDefined)) return lostReference()
    return create(parts.map(coordToLabel).join(':'))
  }
}

function lostReference(): EvalValue {
  return EvalValue.fromValue(errors.ref)
}
