import type { Size } from '#common/size.ts'
import { boundingCoords, type Coord, type Corners } from '../../range/coord.ts'
import { labelToCoord, rangeToCoords } from '../../syntax/coord-labels.ts'
import { CellRangeRef, ColRangeRef, type PlacedRef, RowRangeRef } from '../../syntax/references.ts'
import type { EvalContext } from './eval-context.ts'
import { EvalValue, ExprType } from './eval-value.ts'
import { noSize } from './matrix.ts'
import { plainReading, type ReadingOptions, type VisibleReadingOptions } from './reading-options.ts'

/** A cell as a formula writes it: the flags tell where a "$" stood. */
export interface CellCoord extends Coord {
  readonly isRowAbs?: boolean | undefined
  readonly isColAbs?: boolean | undefined
}

const farthest = Number.MAX_VALUE

type RefKind = typeof ExprType.CELL_REF | typeof ExprType.ROW_REF | typeof ExprType.COL_REF

/**
 * A reference. One to cells holds one cell, or several that stand for the smallest rectangle around
 * them; one to whole rows or columns holds the first and the last in either order.
 */
export class RefValue extends EvalValue {
  /** Becomes that of an error when something else than a cell is joined to the reference. */
  declare kind: ExprType
  declare value: CellCoord[] | readonly [number, number]
  /**
   * It arose during the evaluation, so that the formula's text doesn't tell what the formula depends
   * on. Reading it does.
   */
  isImplicit = false

  constructor(
    kind: RefKind,
    value: CellCoord[] | readonly [number, number],
    /** Absent for the sheet that is being evaluated. */
    readonly shName?: string,
  ) {
    super(kind, value)
  }

  static fromCell(coord: CellCoord, shName?: string, isImplicit = false): RefValue {
    return RefValue.#create(ExprType.CELL_REF, [coord], shName, isImplicit)
  }

  static fromRange({ from, to }: Readonly<Corners>, shName?: string, isImplicit = false): RefValue {
    return RefValue.#create(ExprType.CELL_REF, [from, to], shName, isImplicit)
  }

  static createCellRef(label: string, shName?: string): RefValue {
    return new RefValue(ExprType.CELL_REF, [readLabel(label)], shName)
  }

  static createRangeRef(text: string, shName?: string): RefValue {
    return new RefValue(ExprType.CELL_REF, text.split(':').map(readLabel), shName)
  }

  static createRowRef(text: string, shName?: string): RefValue {
    const [from, to] = rangeToCoords(text)
    return new RefValue(ExprType.ROW_REF, [from.row!, to.row!], shName)
  }

  static createColRef(text: string, shName?: string): RefValue {
    const [from, to] = rangeToCoords(text)
    return new RefValue(ExprType.COL_REF, [from.col!, to.col!], shName)
  }

  static #create(
    kind: RefKind,
    value: CellCoord[],
    shName: string | undefined,
    isImplicit: boolean,
  ) {
    const reference = new RefValue(kind, value, shName)
    reference.isImplicit = isImplicit
    return reference
  }

  override copy(): RefValue {
    const copy = new RefValue(this.kind as RefKind, this.value, this.shName)
    copy.isImplicit = this.isImplicit
    return copy
  }

  setImplicit(): void {
    this.isImplicit = true
  }

  isSingleCell(): boolean {
    return this.isCellRef() && this.value.length === 1
  }

  getCells(): readonly CellCoord[] {
    return this.value as CellCoord[]
  }

  /** First and last line, in order. */
  getLines(): readonly [number, number] {
    const [one, other] = this.value as readonly [number, number]
    return one <= other ? [one, other] : [other, one]
  }

  /** Whole rows and columns reach beyond any sheet. */
  getCorners(): Corners {
    if (this.isCellRef()) return boundingCoords(this.getCells())
    const [first, last] = this.getLines()
    return this.isRowRef()
      ? { from: { row: first, col: 0 }, to: { row: last, col: farthest } }
      : { from: { row: 0, col: first }, to: { row: farthest, col: last } }
  }

  override resolve(context: EvalContext, options: ReadingOptions = plainReading): unknown {
    if (this.isSingleCell()) return context.cellValue(this, options)
    return this.isRef() ? context.rangeValue(this, options) : this.value
  }

  override resolveDimension(context: EvalContext): Size {
    if (this.isSingleCell()) return noSize
    return this.isRef() ? context.rangeDimension(this) : noSize
  }

  /** A formula that is a reference and nothing else looks like what it refers to. */
  override finalize(context: EvalContext): unknown {
    const { keepNull } = context
    return this.resolve(context, { keepNfId: true, keepLink: this.isSingleCell(), keepNull })
  }

  override addCellRef(other: EvalValue): void {
    if (!this.isCellRef() || !(other instanceof RefValue) || !other.isCellRef()) {
      super.addCellRef(other)
      return
    }
    this.value = [...this.getCells(), ...other.getCells()]
    // With a sheet before each end, as in Data!A1:Data!B2, the text counts as two cells. In A1:(B2:B3) it doesn't name A3.
    this.isImplicit ||= other.isImplicit || other.shName !== undefined || !other.isSingleCell()
  }

  toRange(): PlacedRef {
    if (this.isCellRef()) {
      const { from, to } = this.getCorners()
      return new CellRangeRef(from, to, this.shName)
    }
    if (!this.isRowRef() && !this.isColRef()) throw new Error('unexpected expr type')
    const LineRef = this.isRowRef() ? RowRangeRef : ColRangeRef
    return new LineRef(...this.getLines(), this.shName)
  }

  /** The same area by its corners, as far as the sheet reaches. Undefined when there is no such sheet. */
  toCellRef(context: Pick<EvalContext, 'getInstance'>): RefValue | undefined {
    const sheet = context.getInstance(this)
    if (!sheet) return undefined
    const { from, to } = this.getCorners()
    if (this.isRowRef()) to.col = sheet.countCols() - 1
    if (this.isColRef()) to.row = sheet.countRows() - 1
    return RefValue.fromRange({ from, to }, this.shName, this.isImplicit)
  }

  toVisibleRefExpr(): VisibleRefValue {
    const visible = new VisibleRefValue(this.kind as RefKind, this.value, this.shName)
    visible.isImplicit = this.isImplicit
    return visible
  }
}

/** Leaves out what the sheet hides. */
export class VisibleRefValue extends RefValue {
  override resolve(context: EvalContext, options: VisibleReadingOptions = plainReading): unknown {
    if (this.isSingleCell()) return context.visibleCellValue(this, options)
    return this.isRef() ? context.visibleRangeValue(this, options) : this.value
  }
}

/** -1 is outside every sheet: a label such as "A" names no cell. */
function readLabel(label: string): CellCoord {
  const { row = -1, col = -1, isRowAbs, isColAbs } = labelToCoord(label)
  return { row, col, isRowAbs, isColAbs }
}
