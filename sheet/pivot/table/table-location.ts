import { type Axis, type Coord, type Corners, offsetCoord, offsetRange } from '../../range/coord.ts'
import { isInSection, type MoveSections } from '../../range/move-sections.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { PivotLocationJson } from '../pivot-json.ts'

type Range = Readonly<Corners>

/** The top left cell of a table's body. A table without cells may have none, and begins at A1. */
export function findTableCorner({
  coord,
  range,
}: Partial<Pick<PivotLocationJson, 'coord' | 'range'>>): Readonly<Coord> {
  return coord ?? range?.from ?? { row: 0, col: 0 }
}

/** Where a table stands: its body, and above it the page fields with a row between them. */
export class PivotTableLocation {
  sheetId: string
  /** See `findTableCorner`. */
  coord: Readonly<Coord>
  /** Null while there are no cells. */
  range: Range | null
  pageRanges: readonly Range[]
  /** How many page fields stand below each other; the next ones begin another column. All do where it is 0 or missing. */
  readonly pageRowCount: number | undefined

  constructor({ sheetId, coord, range, pageRanges = [], pageRowCount }: PivotLocationJson) {
    this.sheetId = sheetId
    this.coord = findTableCorner({ coord, range })
    this.range = range ?? null
    this.pageRanges = pageRanges
    this.pageRowCount = pageRowCount
  }

  getPartRanges(): SheetRange[] {
    const ranges = this.range ? [this.range, ...this.pageRanges] : this.pageRanges
    return ranges.map(range => SheetRange.fromRange(range))
  }

  /** All parts and what lies between them */
  getBoundRange(): SheetRange | null {
    const [first, ...others] = this.getPartRanges()
    for (const part of others) first!.expandByRange(part)
    return first ?? null
  }

  /** Moves the table with its page fields. */
  setPlace(sheetId: string, coord: Readonly<Coord>): void {
    this.sheetId = sheetId
    this.#shift({ row: coord.row - this.coord.row, col: coord.col - this.coord.col })
  }

  /** As `setPlace`, and further down where there is no room for the page fields above the table. */
  moveTo(sheetId: string, coord: Readonly<Coord>): void {
    this.setPlace(sheetId, coord)
    const top = Math.min(0, ...this.getPartRanges().map(({ from }) => from.row))
    if (top < 0) this.#shift({ row: -top, col: 0 })
  }

  /** Moves the corner alone; the ranges follow when the table is laid out again. */
  shiftCoord(delta: Readonly<Coord>): void {
    this.coord = offsetCoord(this.coord, delta)
  }

  /** Rows or columns came or, with a negative delta, went. True when the table had to follow. */
  onSheetAlterGrid(sheetId: string, axis: Axis, index: number, delta: number): boolean {
    // Page fields lie above the body, so the table's first row is theirs. Its first column is that of the body, too.
    const first = axis === 'row' ? this.getBoundRange()?.from.row : undefined
    if (sheetId !== this.sheetId || (first ?? this.coord[axis]) < index) return false
    this.#shift({ row: 0, col: 0, [axis]: delta })
    return true
  }

  /** Two blocks of rows or columns have changed places. True when the table had to follow. */
  onSheetMoveRowCol(sheetId: string, axis: Axis, { sec }: MoveSections): boolean {
    const line = this.coord[axis]
    const [first, second] = sec
    const isFirst = isInSection(line, first)
    if (sheetId !== this.sheetId || (!isFirst && !isInSection(line, second))) return false
    this.#shift({ row: 0, col: 0, [axis]: isFirst ? second.amount : -first.amount })
    return true
  }

  /** A column of labels and one of values for each group of page fields, with an empty one between groups */
  calcPageRanges(count: number): Range[] {
    // At least 1: files may have any number, and the loop must end.
    const height = Math.max(1, Math.min(this.pageRowCount || count, count))
    const top = this.coord.row - 1 - height
    const ranges: Range[] = []
    for (let placed = 0; placed < count; placed += height) {
      const rows = Math.min(height, count - placed)
      const col = this.coord.col + 3 * ranges.length
      ranges.push({ from: { row: top, col }, to: { row: top + rows - 1, col: col + 1 } })
    }
    return ranges
  }

  setSize(height: number, width: number, pageFieldCount: number): void {
    const to = offsetCoord(this.coord, { row: height - 1, col: width - 1 })
    this.range = height > 0 && width > 0 ? { from: { ...this.coord }, to } : null
    this.pageRanges = this.calcPageRanges(pageFieldCount)
  }

  toJSON(): PivotLocationJson {
    const { sheetId, coord, range, pageRanges, pageRowCount } = this
    // Stored tables have these too, though nothing reads them.
    const unused = { firstDataRow: 0, firstDataCol: 0, firstHeaderRow: 0, pageColCount: 0 }
    return {
      sheetId,
      coord,
      range,
      pageRanges,
      ...(pageRowCount !== undefined && { pageRowCount }),
      ...unused,
    }
  }

  #shift(delta: Readonly<Coord>): void {
    this.coord = offsetCoord(this.coord, delta)
    this.range = this.range && offsetRange(this.range, delta)
    this.pageRanges = this.pageRanges.map(range => offsetRange(range, delta))
  }
}
