import type { Axis, Coord } from '../range/coord.ts'
import type { MoveSections } from '../range/move-sections.ts'
import {
  expandsOnInsert,
  type Span,
  spanAfterInsert,
  spanAfterMove,
  spanAfterRemove,
} from '../range/span.ts'
import { columnIndexToLabel, rowIndexToLabel, toSheetPrefix } from './labels.ts'

/** Keeps something for areas of a sheet, with one container for each kind of them. */
export interface AreaContainers<Container> {
  getContainer(): Container
  getRowContainer(): Container
  getColContainer(): Container
}

/** Keeps something for all that a formula can refer to. */
export interface RefContainers<Container> extends AreaContainers<Container> {
  getNameContainer(): Container
}

/** The place never changes: where lines come, go or move, methods give a new reference. Its sheet can be renamed. */
abstract class RefRange<End> {
  constructor(
    /** First cell, row or column. */
    readonly from: End,
    /** The last one, which belongs to the range. */
    readonly to: End,
    /** Without quotes and "!". Absent for the formula's own sheet. */
    public shName?: string,
  ) {}

  abstract clone(): RefRange<End>
  abstract _toLabel(): string

  /** Whether both cover the same lines or cells; their sheets may differ. */
  equals(other: RefRange<End>): boolean {
    return this.from === other.from && this.to === other.to
  }

  toLabel(): string {
    return toSheetPrefix(this.shName) + this._toLabel()
  }

  /** The sheet's name */
  setName(name: string | undefined): void {
    this.shName = name
  }

  isNameRange(): this is NameRef {
    return false
  }
}

/** A block of cells, or one. `from` is its top left corner. */
export class CellRangeRef extends RefRange<Readonly<Coord>> {
  getContainer<Container>(containers: AreaContainers<Container>): Container {
    return containers.getContainer()
  }

  key(): string {
    const { from, to } = this
    return `${from.row},${from.col},${to.row},${to.col}`
  }

  override clone(): CellRangeRef {
    return new CellRangeRef({ ...this.from }, { ...this.to }, this.shName)
  }

  override equals({ from, to }: CellRangeRef): boolean {
    return (
      this.from.row === from.row &&
      this.from.col === from.col &&
      this.to.row === to.row &&
      this.to.col === to.col
    )
  }

  includes(row: number, col: number): boolean {
    const { from, to } = this
    return from.row <= row && row <= to.row && from.col <= col && col <= to.col
  }

  /** Whether any of its rows is one of these. */
  isBetweenRow(first: number, last: number): boolean {
    return this.from.row <= last && first <= this.to.row
  }

  isBetweenCol(first: number, last: number): boolean {
    return this.from.col <= last && first <= this.to.col
  }

  /** Whether all of its rows are among these. */
  isWithinRow(first: number, last: number): boolean {
    return first <= this.from.row && this.to.row <= last
  }

  isWithinCol(first: number, last: number): boolean {
    return first <= this.from.col && this.to.col <= last
  }

  /** New rows and columns go through the whole sheet, and so never lie in a block of cells alone. */
  isInsertionWithin(_axis: Axis, _pos: number): boolean {
    return false
  }

  /** Whether lines that are inserted at `pos` come to lie in it. */
  willBeExpanded(axis: Axis, pos: number): boolean {
    return expandsOnInsert(this.from[axis], this.to[axis], pos)
  }

  /** `templateIndex` is the line that the new ones are made like; -1 for none. */
  insert(axis: Axis, pos: number, count: number, templateIndex = -1): CellRangeRef {
    const { from, to } = this
    return this.#withSpan(axis, spanAfterInsert(from[axis], to[axis], pos, count, templateIndex))
  }

  /** Null when nothing is left. */
  remove(axis: Axis, pos: number, count: number): CellRangeRef | null {
    const span = spanAfterRemove(this.from[axis], this.to[axis], pos, count)
    return span && this.#withSpan(axis, span)
  }

  move(axis: Axis, sections: MoveSections): CellRangeRef {
    return this.#withSpan(axis, spanAfterMove(this.from[axis], this.to[axis], sections))
  }

  override _toLabel(): string {
    const { from, to } = this
    const first = columnIndexToLabel(from.col) + rowIndexToLabel(from.row)
    if (from.row === to.row && from.col === to.col) return first
    return `${first}:${columnIndexToLabel(to.col)}${rowIndexToLabel(to.row)}`
  }

  #withSpan(axis: Axis, { from, to }: Span): CellRangeRef {
    return new CellRangeRef({ ...this.from, [axis]: from }, { ...this.to, [axis]: to }, this.shName)
  }
}

/** What whole rows and whole columns have in common. */
abstract class LineRangeRef<Self extends LineRangeRef<Self>> extends RefRange<number> {
  protected abstract readonly axis: Axis
  protected abstract withSpan(span: Span): Self

  key(): string {
    return `${this.from},${this.to}`
  }

  override clone(): Self {
    return this.withSpan(this)
  }

  isInsertionWithin(axis: Axis, pos: number): boolean {
    return axis === this.axis && expandsOnInsert(this.from, this.to, pos)
  }

  /** Lines reach over the whole sheet, so they grow with it in the other direction. */
  willBeExpanded(axis: Axis, pos: number): boolean {
    return axis !== this.axis || expandsOnInsert(this.from, this.to, pos)
  }

  insert(axis: Axis, pos: number, count: number, templateIndex = -1): Self {
    if (axis !== this.axis) return this.clone()
    return this.withSpan(spanAfterInsert(this.from, this.to, pos, count, templateIndex))
  }

  /** Null when nothing is left. */
  remove(axis: Axis, pos: number, count: number): Self | null {
    if (axis !== this.axis) return this.clone()
    const span = spanAfterRemove(this.from, this.to, pos, count)
    return span && this.withSpan(span)
  }

  move(axis: Axis, sections: MoveSections): Self {
    if (axis !== this.axis) return this.clone()
    return this.withSpan(spanAfterMove(this.from, this.to, sections))
  }

  /** Whole columns have cells in all rows, and whole rows in all columns. */
  isBetweenRow(first: number, last: number): boolean {
    return this.axis === 'col' || this.overlaps(first, last)
  }

  isBetweenCol(first: number, last: number): boolean {
    return this.axis === 'row' || this.overlaps(first, last)
  }

  isWithinRow(first: number, last: number): boolean {
    return this.axis === 'col' || this.#liesIn(first, last)
  }

  isWithinCol(first: number, last: number): boolean {
    return this.axis === 'row' || this.#liesIn(first, last)
  }

  protected overlaps(first: number, last: number): boolean {
    return this.from <= last && first <= this.to
  }

  #liesIn(first: number, last: number): boolean {
    return first <= this.from && this.to <= last
  }
}

export class RowRangeRef extends LineRangeRef<RowRangeRef> {
  protected override get axis(): Axis {
    return 'row'
  }

  getContainer<Container>(containers: AreaContainers<Container>): Container {
    return containers.getRowContainer()
  }

  includes(row: number, _col: number): boolean {
    return this.overlaps(row, row)
  }

  override _toLabel(): string {
    return `${rowIndexToLabel(this.from)}:${rowIndexToLabel(this.to)}`
  }

  protected override withSpan({ from, to }: Span): RowRangeRef {
    return new RowRangeRef(from, to, this.shName)
  }
}

export class ColRangeRef extends LineRangeRef<ColRangeRef> {
  protected override get axis(): Axis {
    return 'col'
  }

  getContainer<Container>(containers: AreaContainers<Container>): Container {
    return containers.getColContainer()
  }

  includes(_row: number, col: number): boolean {
    return this.overlaps(col, col)
  }

  override _toLabel(): string {
    return `${columnIndexToLabel(this.from)}:${columnIndexToLabel(this.to)}`
  }

  protected override withSpan({ from, to }: Span): ColRangeRef {
    return new ColRangeRef(from, to, this.shName)
  }
}

/** A defined name. It has no place of its own, so changes of the sheet pass it by. */
export class NameRef {
  constructor(
    /** In lower case. */
    readonly name: string,
    /** The sheet of a name that belongs to one. */
    readonly shName?: string,
  ) {}

  getContainer<Container>(containers: RefContainers<Container>): Container {
    return containers.getNameContainer()
  }

  includes(_row: number, _col: number): boolean {
    return false
  }

  isBetweenRow(_first: number, _last: number): boolean {
    return false
  }

  isBetweenCol(_first: number, _last: number): boolean {
    return false
  }

  isNameRange(): this is NameRef {
    return true
  }
}

export type PlacedRef = CellRangeRef | RowRangeRef | ColRangeRef
export type FormulaRef = PlacedRef | NameRef
