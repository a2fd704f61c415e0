import type { Size } from '#common/size.ts'
import type { Corners } from '../../range/coord.ts'
import type { ErrorValue } from '../../syntax/error-values.ts'
import * as errors from '../../syntax/error-values.ts'
import type { CellRangeRef } from '../../syntax/references.ts'
import type { PreValidateCell } from './evaluation.ts'
import type { ReadingOptions, VisibleReadingOptions } from './reading-options.ts'
import type { RefValue } from './ref-value.ts'
import type { WorkBudget } from './work-budget.ts'
import type {
  BlockVector,
  EvalItem,
  EvalSheet,
  FormulaReader,
  LineVector,
  ReadingContext,
} from './workbook-access.ts'

/** What reading a cell costs, in steps of the `WorkBudget` */
const readSteps = 5

/** The half of an `EvalContext` that reads the cells which references name. Where there is no such sheet, the value is #REF!. */
export abstract class ReferenceReader implements ReadingContext {
  abstract readonly item: EvalItem | undefined
  abstract readonly preValidateCell: PreValidateCell | undefined
  abstract readonly budget: WorkBudget

  /** The sheet that references without a name mean */
  abstract getCurrentInstance(): EvalSheet

  /** The sheet that a reference is to */
  abstract getInstance(ref: Pick<RefValue, 'shName'>): EvalSheet | undefined

  cellValue(ref: RefValue, options: ReadingOptions): unknown {
    const reader = this.#open(ref)
    if (!reader) return errors.ref
    const { row, col } = ref.getCells()[0]!
    return reader.cellValue(row, col, this, options)
  }

  /** Rows of values; whole rows and columns end with the sheet. */
  rangeValue(ref: RefValue, options: ReadingOptions): unknown {
    const corners = ref.getCorners()
    this.#payFor(ref, corners, options)
    const reader = this.#open(ref)
    return reader ? reader.rangeValue(corners.from, corners.to, this, options) : errors.ref
  }

  visibleCellValue(ref: RefValue, options: VisibleReadingOptions): unknown {
    const reader = this.#open(ref)
    if (!reader) return errors.ref
    const { row, col } = ref.getCells()[0]!
    return reader.visibleCellValue(row, col, this, options)
  }

  visibleRangeValue(ref: RefValue, options: VisibleReadingOptions): unknown {
    const corners = ref.getCorners()
    this.#payFor(ref, corners, options)
    const reader = this.#open(ref)
    return reader ? reader.visibleRangeValue(corners.from, corners.to, this, options) : errors.ref
  }

  /** Lends a view of one row, which reads only the cells that are asked for. */
  createRowVector<Result>(
    ref: RefValue,
    options: ReadingOptions,
    use: (vector: LineVector) => Result,
  ): Result | ErrorValue {
    const reader = this.#open(ref)
    return reader ? use(reader.createRowVector(this.#getCells(ref), this, options)) : errors.ref
  }

  createColumnVector<Result>(
    ref: RefValue,
    options: ReadingOptions,
    use: (vector: LineVector) => Result,
  ): Result | ErrorValue {
    const reader = this.#open(ref)
    return reader ? use(reader.createColumnVector(this.#getCells(ref), this, options)) : errors.ref
  }

  createRangeVector<Result>(
    ref: RefValue,
    options: ReadingOptions,
    use: (vector: BlockVector) => Result,
  ): Result | ErrorValue {
    const reader = this.#open(ref)
    return reader ? use(reader.createRangeVector(this.#getCells(ref), this, options)) : errors.ref
  }

  /** The formula of a single cell, with its "=". */
  getFormulaText(ref: RefValue): string | undefined {
    const { row, col } = ref.getCells()[0]!
    return this.#open(ref)?.getFormulaText(row, col)
  }

  getExternalRange(linkId: string, range: string): unknown {
    return this.getCurrentInstance().formula!.getExternalValue(linkId, range, this)
  }

  rangeDimension(ref: RefValue): Size {
    const sheet = this.getInstance(ref)
    if (!sheet) return { height: 1, width: 1 }
    const { from, to } = ref.getCorners()
    return {
      height: ref.isColRef() ? sheet.countRows() : to.row - from.row + 1,
      width: ref.isRowRef() ? sheet.countCols() : to.col - from.col + 1,
    }
  }

  /** Where empty cells count, a range costs what it spans inside the sheet. */
  #payFor(ref: RefValue, { from, to }: Corners, { skipEmpty }: ReadingOptions): void {
    const sheet = this.getInstance(ref)
    if (!sheet || skipEmpty) return
    const height = Math.min(to.row, sheet.countRows() - 1) - from.row + 1
    const width = Math.min(to.col, sheet.countCols() - 1) - from.col + 1
    this.budget.spend(readSteps * Math.max(height, 0) * Math.max(width, 0))
  }

  /**
   * The reader of the reference's sheet, if there is such a sheet. The formula under evaluation depends on what a
   * reference names that its text doesn't have.
   */
  #open(ref: RefValue): FormulaReader | undefined {
    const sheet = this.getInstance(ref)
    const item = ref.isImplicit ? this.item : undefined
    if (!sheet) {
      item?.setUnknownName(ref.shName!)
      return undefined
    }
    const reader = sheet.formula!
    if (item) reader.addImplicitDep(item, ref.toRange())
    return reader
  }

  /** Only for a reference whose sheet exists, as `#open` has made sure. */
  #getCells(ref: RefValue): CellRangeRef {
    return ref.toCellRef(this)!.toRange() as CellRangeRef
  }
}
