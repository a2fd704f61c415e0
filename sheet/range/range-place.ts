import { type Axis, type Coord, type Corners, forEachCoord } from './coord.ts'

/** First and last row and column, all inside */
export type RangeArray = [top: number, left: number, bottom: number, right: number]

/** Bits: 1 for whole rows, 2 for whole columns. */
export const RangeType = { cell: 0, row: 1, col: 2, all: 3 } as const
export type RangeType = (typeof RangeType)[keyof typeof RangeType]

/** From the corner `from` to the corner `to`: top left, top right, bottom right, bottom left first. */
export type RangeDirection = 'NW-SE' | 'NE-SW' | 'SE-NW' | 'SW-NE'
type RangeSide = 'top' | 'right' | 'bottom' | 'left'

/**
 * Where a rectangle of cells, rows or columns lies. `from` is where it was begun, so either corner may hold the
 * greater row or column. Whole rows and columns carry the sheet's extent in their corners too.
 */
export abstract class RangePlace implements Corners {
  from: Coord
  to: Coord
  type: RangeType

  constructor(
    fromRow: number,
    fromCol: number,
    toRow: number,
    toCol: number,
    type: RangeType = RangeType.cell,
  ) {
    this.from = { row: fromRow, col: fromCol }
    this.to = { row: toRow, col: toCol }
    this.type = type
  }

  isSingle(): boolean {
    return this.from.row === this.to.row && this.from.col === this.to.col
  }

  isRowType(): boolean {
    return (this.type & RangeType.row) !== 0
  }

  isColType(): boolean {
    return (this.type & RangeType.col) !== 0
  }

  getHeight(): number {
    return Math.abs(this.to.row - this.from.row) + 1
  }

  getWidth(): number {
    return Math.abs(this.to.col - this.from.col) + 1
  }

  getSize(axis: Axis): number {
    return axis === 'row' ? this.getHeight() : this.getWidth()
  }

  getTopLeftCorner(): Coord {
    return { row: this.low('row'), col: this.low('col') }
  }

  getTopRightCorner(): Coord {
    return { row: this.low('row'), col: this.high('col') }
  }

  getBottomLeftCorner(): Coord {
    return { row: this.high('row'), col: this.low('col') }
  }

  getBottomRightCorner(): Coord {
    return { row: this.high('row'), col: this.high('col') }
  }

  toArray(): RangeArray {
    return [this.low('row'), this.low('col'), this.high('row'), this.high('col')]
  }

  getDirection(): RangeDirection {
    const { from, to } = this
    if (from.row <= to.row) return from.col <= to.col ? 'NW-SE' : 'NE-SW'
    return from.col >= to.col ? 'SE-NW' : 'SW-NE'
  }

  listRows(): number[] {
    return this.#listLines('row')
  }

  listCols(): number[] {
    return this.#listLines('col')
  }

  /** Visits the cells row by row until the callback answers false, which is then the answer too. */
  forAll(callback: (row: number, col: number) => unknown): false | undefined {
    return forEachCoord(this.getTopLeftCorner(), this.getBottomRightCorner(), callback)
  }

  *iterateCoords(): Generator<Coord> {
    const [top, left, bottom, right] = this.toArray()
    for (let row = top; row <= bottom; row++) {
      for (let col = left; col <= right; col++) yield { row, col }
    }
  }

  /** Whole rows and columns are equal whatever extent they carry; the direction never matters. */
  isEqual(other: RangePlace): boolean {
    if (this.type !== other.type) return false
    return (
      (this.isColType() || this.#hasSameLines('row', other)) &&
      (this.isRowType() || this.#hasSameLines('col', other))
    )
  }

  /** The headers, row and column -1, count as the first line unless `clampNegative` is off. */
  includes({ row, col }: Readonly<Coord>, clampNegative = true): boolean {
    const least = clampNegative ? 0 : Number.NEGATIVE_INFINITY
    return (
      (this.isColType() || this.#includesLine('row', Math.max(row, least))) &&
      (this.isRowType() || this.#includesLine('col', Math.max(col, least)))
    )
  }

  /** Cells never include whole rows or columns, even where they cover them. */
  includesRange(other: RangePlace): boolean {
    return (
      (other.type & ~this.type) === 0 &&
      this.includes(other.getTopLeftCorner()) &&
      this.includes(other.getBottomRightCorner())
    )
  }

  overlaps(other: RangePlace): boolean {
    return (
      (this.isColType() || other.isColType() || this.#sharesLines('row', other)) &&
      (this.isRowType() || other.isRowType() || this.#sharesLines('col', other))
    )
  }

  /** The sides at which a range inside this one touches the edge. */
  getBordersSharedWith(other: RangePlace): RangeSide[] {
    if (!this.includesRange(other)) return []
    const [top, left, bottom, right] = this.toArray()
    const [otherTop, otherLeft, otherBottom, otherRight] = other.toArray()
    const sides: RangeSide[] = []
    if (top === otherTop) sides.push('top')
    if (right === otherRight) sides.push('right')
    if (bottom === otherBottom) sides.push('bottom')
    if (left === otherLeft) sides.push('left')
    return sides
  }

  /** Whether both together are one rectangle, side by side in the axis. See `isVertMergeable`. */
  isMergeable(axis: Axis, other: RangePlace, strict = false): boolean {
    return axis === 'row'
      ? this.isVertMergeable(other, strict)
      : this.isHoriMergeable(other, strict)
  }

  /** Whether both together are one rectangle. They may overlap unless `strict` is set. */
  isVertMergeable(other: RangePlace, strict = false): boolean {
    return this.#hasSameLines('col', other) && this.#touches('row', other, strict)
  }

  isHoriMergeable(other: RangePlace, strict = false): boolean {
    return this.#hasSameLines('row', other) && this.#touches('col', other, strict)
  }

  protected low(axis: Axis): number {
    return Math.min(this.from[axis], this.to[axis])
  }

  protected high(axis: Axis): number {
    return Math.max(this.from[axis], this.to[axis])
  }

  /** Whether new lines of the axis always belong to the range. */
  protected spansSheet(axis: Axis): boolean {
    return axis === 'row' ? this.isColType() : this.isRowType()
  }

  #listLines(axis: Axis): number[] {
    const first = this.low(axis)
    return Array.from({ length: this.getSize(axis) }, (_, at) => first + at)
  }

  #includesLine(axis: Axis, line: number): boolean {
    return this.low(axis) <= line && line <= this.high(axis)
  }

  #hasSameLines(axis: Axis, other: RangePlace): boolean {
    return this.low(axis) === other.low(axis) && this.high(axis) === other.high(axis)
  }

  #sharesLines(axis: Axis, other: RangePlace): boolean {
    return this.low(axis) <= other.high(axis) && other.low(axis) <= this.high(axis)
  }

  #touches(axis: Axis, other: RangePlace, strict: boolean): boolean {
    const afterOther = other.high(axis) + 1
    const afterThis = this.high(axis) + 1
    if (strict) return this.low(axis) === afterOther || other.low(axis) === afterThis
    return this.low(axis) <= afterOther && other.low(axis) <= afterThis
  }
}
