import { type Axis, type Coord, type Corners, forEachCoord, offsetCoord } from './coord.ts'
import type { MoveSection, MoveSections } from './move-sections.ts'
import { spanAfterMove, spanAfterRemove } from './span.ts'

/** Bits: 1 for whole rows, 2 for whole columns. */
export const RangeType = { cell: 0, row: 1, col: 2, all: 3 } as const
export type RangeType = (typeof RangeType)[keyof typeof RangeType]

/** How much of a place a set of ranges covers. */
export const OverlapType = { none: 0, partial: 1, full: 2 } as const
export type OverlapType = (typeof OverlapType)[keyof typeof OverlapType]

/** From the corner `from` to the corner `to`: top left, top right, bottom right, bottom left first. */
export type RangeDirection = 'NW-SE' | 'NE-SW' | 'SE-NW' | 'SW-NE'
export type RangeSide = 'top' | 'right' | 'bottom' | 'left'

/** Where the cells of a range are after a move; together they are all of them. */
export interface MovedParts {
  remain: SheetRange | null
  /** What was cut off `remain` where the moved block came in. */
  bottom: SheetRange | null
  splited: SheetRange | null
}

/**
 * A rectangle of cells, rows or columns. `from` is where it was begun, so either corner may hold the
 * greater row or column. Whole rows and columns carry the sheet's extent in their corners too. Ranges
 * change in place: clone what others hold.
 */
export class SheetRange implements Corners {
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

  static fromArray([r1, c1, r2, c2]: readonly [number, number, number, number]): SheetRange {
    return new SheetRange(r1, c1, r2, c2)
  }

  static fromRange({ from, to }: Readonly<Corners>): SheetRange {
    return new SheetRange(from.row, from.col, to.row, to.col)
  }

  clone(): SheetRange {
    const { from, to, type } = this
    return new SheetRange(from.row, from.col, to.row, to.col, type)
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
    return { row: this.#low('row'), col: this.#low('col') }
  }

  getTopRightCorner(): Coord {
    return { row: this.#low('row'), col: this.#high('col') }
  }

  getBottomLeftCorner(): Coord {
    return { row: this.#high('row'), col: this.#low('col') }
  }

  getBottomRightCorner(): Coord {
    return { row: this.#high('row'), col: this.#high('col') }
  }

  /** [top, left, bottom, right] */
  toArray(): [number, number, number, number] {
    return [this.#low('row'), this.#low('col'), this.#high('row'), this.#high('col')]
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

  /** One range for each row. */
  sliceRow(): SheetRange[] {
    const [, left, , right] = this.toArray()
    return this.listRows().map(row => new SheetRange(row, left, row, right))
  }

  /** One range for each column. */
  sliceCol(): SheetRange[] {
    const [top, , bottom] = this.toArray()
    return this.listCols().map(col => new SheetRange(top, col, bottom, col))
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
  isEqual(other: SheetRange): boolean {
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
  includesRange(other: SheetRange): boolean {
    return (
      (other.type & ~this.type) === 0 &&
      this.includes(other.getTopLeftCorner()) &&
      this.includes(other.getBottomRightCorner())
    )
  }

  overlaps(other: SheetRange): boolean {
    return (
      (this.isColType() || other.isColType() || this.#sharesLines('row', other)) &&
      (this.isRowType() || other.isRowType() || this.#sharesLines('col', other))
    )
  }

  /** The cells that both cover, or null. */
  getOverlap(other: SheetRange): SheetRange | null {
    if (!this.overlaps(other)) return null
    const [top, left, bottom, right] = this.toArray()
    const [otherTop, otherLeft, otherBottom, otherRight] = other.toArray()
    return new SheetRange(
      Math.max(top, otherTop),
      Math.max(left, otherLeft),
      Math.min(bottom, otherBottom),
      Math.min(right, otherRight),
    )
  }

  /** The sides at which a range inside this one touches the edge. */
  getBordersSharedWith(other: SheetRange): RangeSide[] {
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
  isMergeable(axis: Axis, other: SheetRange, strict = false): boolean {
    return axis === 'row'
      ? this.isVertMergeable(other, strict)
      : this.isHoriMergeable(other, strict)
  }

  /** Whether both together are one rectangle. They may overlap unless `strict` is set. */
  isVertMergeable(other: SheetRange, strict = false): boolean {
    return this.#hasSameLines('col', other) && this.#touches('row', other, strict)
  }

  isHoriMergeable(other: SheetRange, strict = false): boolean {
    return this.#hasSameLines('row', other) && this.#touches('col', other, strict)
  }

  /** Makes `from` the top left corner. */
  normalize(): this {
    return this.#setCorners(this.getTopLeftCorner(), this.getBottomRightCorner())
  }

  setDirection(name: RangeDirection): void {
    switch (name) {
      case 'NW-SE':
        this.normalize()
        break
      case 'NE-SW':
        this.#setCorners(this.getTopRightCorner(), this.getBottomLeftCorner())
        break
      case 'SE-NW':
        this.#setCorners(this.getBottomRightCorner(), this.getTopLeftCorner())
        break
      case 'SW-NE':
        this.#setCorners(this.getBottomLeftCorner(), this.getTopRightCorner())
        break
    }
  }

  /** Grows to hold the cell. Answers whether it had to, and then forgets its direction. */
  expand({ row, col }: Readonly<Coord>): boolean {
    const [top, left, bottom, right] = this.toArray()
    if (top <= row && row <= bottom && left <= col && col <= right) return false
    this.#setCorners(
      { row: Math.min(top, row), col: Math.min(left, col) },
      { row: Math.max(bottom, row), col: Math.max(right, col) },
    )
    return true
  }

  /** Grows to hold the other range. Answers whether it had to. */
  expandByRange(other: SheetRange): boolean {
    if (this.includesRange(other)) return false
    const direction = this.getDirection()
    const [top, left, bottom, right] = this.toArray()
    const [otherTop, otherLeft, otherBottom, otherRight] = other.toArray()
    this.#setCorners(
      { row: Math.min(top, otherTop), col: Math.min(left, otherLeft) },
      { row: Math.max(bottom, otherBottom), col: Math.max(right, otherRight) },
    )
    this.setDirection(direction)
    return true
  }

  expandRowCol(axis: Axis, start: number, end: number): void {
    this.from[axis] = Math.min(start, this.from[axis])
    this.to[axis] = Math.max(end, this.to[axis])
  }

  expandRow(start: number, end: number): void {
    this.expandRowCol('row', start, end)
  }

  expandCol(start: number, end: number): void {
    this.expandRowCol('col', start, end)
  }

  shift(axis: Axis, distance: number): this {
    this.from[axis] += distance
    this.to[axis] += distance
    return this
  }

  shiftOffset(offset: Partial<Coord>): this {
    return this.#setCorners(offsetCoord(this.from, offset), offsetCoord(this.to, offset))
  }

  /** Follows the insertion of lines. Whole columns grow by new rows wherever these come in. */
  createRowCol(axis: Axis, index: number, count: number): void {
    if (this.#spansSheet(axis)) {
      this.to[axis] += count
      return
    }
    if (this.from[axis] >= index) this.from[axis] += count
    if (this.to[axis] >= index) this.to[axis] += count
  }

  /** Follows the removal of lines. False when nothing is left: the range then means nothing more. */
  removeRowCol(axis: Axis, index: number, count: number): boolean {
    const span = spanAfterRemove(this.#low(axis), this.#high(axis), index, count)
    if (span) this.#setLines(axis, span.from, span.to)
    return span !== null
  }

  /** Follows the insertion of lines that don't join the range, and gives the part beyond them. */
  insertAndSplit(axis: Axis, index: number, count: number): SheetRange | null {
    const low = this.#low(axis)
    const high = this.#high(axis)
    if (low >= index) {
      this.shift(axis, count)
      return null
    }
    if (high < index) return null
    const rest = this.clone().normalize()
    rest.#setLines(axis, index + count, high + count)
    this.#setLines(axis, low, index - 1)
    return rest
  }

  /** A copy without the removed lines, or null. */
  diff(axis: Axis, start: number, count: number): SheetRange | null {
    const rest = this.clone().normalize()
    if (count <= 0) return rest
    return rest.removeRowCol(axis, start, count) ? rest : null
  }

  diffRow(start: number, count: number): SheetRange | null {
    return this.diff('row', start, count)
  }

  diffCol(start: number, count: number): SheetRange | null {
    return this.diff('col', start, count)
  }

  /**
   * Follows a move as references in formulas do, staying one rectangle. Gives the lines, in old
   * coordinates, that left the range or came into it.
   */
  move(axis: Axis, sections: MoveSections): SheetRange | null {
    const low = this.#low(axis)
    const high = this.#high(axis)
    const { from, to } = spanAfterMove(low, high, sections)
    if (from === low && to === high) return null

    const [first, second] = sections.sec
    let changed: SheetRange | null = null
    if (to - from !== high - low) {
      const section = from < low || to < high ? first : second
      const start = from < low && to < high ? low : section.start
      const end = from > low && to > high ? high : section.end
      changed = this.clone().normalize()
      changed.#setLines(axis, start, end)
    }
    this.#setLines(axis, from, to)
    return changed
  }

  /** The places to which a move brings the cells of this range, which stays as it is. */
  moveAndSplit(axis: Axis, sections: MoveSections): MovedParts {
    const [first, second] = sections.sec
    const isElsewhere = this.#low(axis) > second.end || this.#high(axis) < first.start
    if (isElsewhere || this.#spansSheet(axis)) {
      return { remain: this, bottom: null, splited: null }
    }

    const [moved, passed] = sections.isBackward ? [second, first] : [first, second]
    const splited = this.#overlapWithLines(axis, moved)
    const remain = this.diff(axis, moved.start, moved.amount)
    const gap = sections.isBackward ? first.start : first.start + passed.amount
    return {
      remain,
      bottom: remain?.insertAndSplit(axis, gap, moved.amount) ?? null,
      splited: splited?.shift(axis, sections.delta) ?? null,
    }
  }

  #low(axis: Axis): number {
    return Math.min(this.from[axis], this.to[axis])
  }

  #high(axis: Axis): number {
    return Math.max(this.from[axis], this.to[axis])
  }

  /** Whether new lines of the axis always belong to the range. */
  #spansSheet(axis: Axis): boolean {
    return axis === 'row' ? this.isColType() : this.isRowType()
  }

  #listLines(axis: Axis): number[] {
    const first = this.#low(axis)
    return Array.from({ length: this.getSize(axis) }, (_, at) => first + at)
  }

  #includesLine(axis: Axis, line: number): boolean {
    return this.#low(axis) <= line && line <= this.#high(axis)
  }

  #hasSameLines(axis: Axis, other: SheetRange): boolean {
    return this.#low(axis) === other.#low(axis) && this.#high(axis) === other.#high(axis)
  }

  #sharesLines(axis: Axis, other: SheetRange): boolean {
    return this.#low(axis) <= other.#high(axis) && other.#low(axis) <= this.#high(axis)
  }

  #touches(axis: Axis, other: SheetRange, strict: boolean): boolean {
    const afterOther = other.#high(axis) + 1
    const afterThis = this.#high(axis) + 1
    if (strict) return this.#low(axis) === afterOther || other.#low(axis) === afterThis
    return this.#low(axis) <= afterOther && other.#low(axis) <= afterThis
  }

  #overlapWithLines(axis: Axis, { start, end }: MoveSection): SheetRange | null {
    const lines = this.clone().normalize()
    lines.#setLines(axis, start, end)
    return this.getOverlap(lines)
  }

  /** Keeps the direction. */
  #setLines(axis: Axis, low: number, high: number): void {
    const isReversed = this.from[axis] > this.to[axis]
    this.from[axis] = isReversed ? high : low
    this.to[axis] = isReversed ? low : high
  }

  #setCorners(from: Coord, to: Coord): this {
    this.from = from
    this.to = to
    return this
  }
}
