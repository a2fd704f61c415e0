import { type Axis, type Coord, type Corners, offsetCoord } from './coord.ts'
import type { MoveSection, MoveSections } from './move-sections.ts'
import { type RangeArray, type RangeDirection, RangePlace } from './range-place.ts'
import { spanAfterMove, spanAfterRemove } from './span.ts'

/** Where the cells of a range are after a move; together they are all of them. */
interface MovedParts {
  remain: SheetRange | null
  /** What was cut off `remain` where the moved block came in. */
  bottom: SheetRange | null
  /** What moved, at its new place. */
  splited: SheetRange | null
}

/** A range that follows the changes of its sheet. It changes in place: clone what others hold. */
export class SheetRange extends RangePlace {
  static fromArray([r1, c1, r2, c2]: Readonly<RangeArray>): SheetRange {
    return new SheetRange(r1, c1, r2, c2)
  }

  static fromRange({ from, to }: Readonly<Corners>): SheetRange {
    return new SheetRange(from.row, from.col, to.row, to.col)
  }

  clone(): SheetRange {
    const { from, to, type } = this
    return new SheetRange(from.row, from.col, to.row, to.col, type)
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

  /** Grows to hold the lines. `from` must be the top left corner. */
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
    if (this.spansSheet(axis)) {
      this.to[axis] += count
      return
    }
    if (this.from[axis] >= index) this.from[axis] += count
    if (this.to[axis] >= index) this.to[axis] += count
  }

  /** Follows the removal of lines. False when nothing is left: the range then means nothing more. */
  removeRowCol(axis: Axis, index: number, count: number): boolean {
    const span = spanAfterRemove(this.low(axis), this.high(axis), index, count)
    if (span) this.#setLines(axis, span.from, span.to)
    return span !== null
  }

  /** Follows the insertion of lines that don't join the range, and gives the part beyond them. */
  insertAndSplit(axis: Axis, index: number, count: number): SheetRange | null {
    const low = this.low(axis)
    const high = this.high(axis)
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
    const low = this.low(axis)
    const high = this.high(axis)
    const { from, to } = spanAfterMove(low, high, sections)
    if (from === low && to === high) return null

    const [first, second] = sections.sec
    let changed: SheetRange | null = null
    if (to - from !== high - low) {
      // An end that went up has let the first block pass, one that went down the second: that block came in or left. Where
      // each end lies in one of the blocks, only the range's own part of that block has left.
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
    const isElsewhere = this.low(axis) > second.end || this.high(axis) < first.start
    if (isElsewhere || this.spansSheet(axis)) {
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
