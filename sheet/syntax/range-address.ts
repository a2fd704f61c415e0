import { type Coord, type Corners, forEachCoord } from '../range/coord.ts'
import { RangeType } from '../range/range-place.ts'
import { SheetRange } from '../range/sheet-range.ts'
import { getSingleFormulaRange, splitRangeList } from './range-text.ts'
import {
  CellRangeRef,
  ColRangeRef,
  type FormulaRef,
  type PlacedRef,
  RowRangeRef,
} from './references.ts'

/** The sheet of an address. Its name is absent where the label shall not show it. */
export interface SheetInfo {
  readonly sheetId: string
  readonly shName?: string
}

/** What an address asks of a sheet. */
export interface AddressSheet {
  readonly sheetId: string
  getName(): string
  countRows(): number
  countCols(): number
  getWorkbook(): AddressWorkbook
}

/** What an address asks of the workbook. */
export interface AddressWorkbook {
  getSheetById(
    id: string,
  ): Pick<AddressSheet, 'getName' | 'countRows' | 'countCols'> | null | undefined
  getIdByName(name: string): string | null | undefined
  getNameManager(): { get(name: string): string | null | undefined }
}

/** A range on a certain sheet. `from` is its top left corner. */
export class RangeAddress implements Corners {
  constructor(
    readonly sheetInfo: SheetInfo | undefined,
    readonly from: Coord,
    readonly to: Coord,
    readonly type: RangeType = RangeType.cell,
  ) {}

  /** Also takes a name of the workbook. Null when the text names no range on a sheet that exists. */
  static create(text: string, sheet: AddressSheet): RangeAddress | null {
    return RangeAddress.createByWorkbook(text, sheet.getWorkbook(), sheet.sheetId)
  }

  /** As `create`, for a list with commas. What is no range is left out. */
  static createRanges(text: string, sheet: AddressSheet): RangeAddress[] {
    return splitRangeList(text)
      .map(part => RangeAddress.create(part, sheet))
      .filter(address => address !== null)
  }

  static createByWorkbook(
    text: string,
    workbook: AddressWorkbook,
    sheetId: string,
  ): RangeAddress | null {
    const ref = getSingleFormulaRange(workbook.getNameManager().get(text) || text)
    return ref && RangeAddress.createFromRangeByWorkbook(ref, workbook, sheetId)
  }

  /** The given sheet counts where the reference names none. */
  static createFromRangeByWorkbook(
    ref: FormulaRef,
    workbook: AddressWorkbook,
    sheetId: string | null | undefined,
  ): RangeAddress | null {
    if (ref.isNameRange()) return null
    const id = ref.shName === undefined ? sheetId : workbook.getIdByName(ref.shName)
    const sheet = id ? workbook.getSheetById(id) : null
    if (!id || !sheet) return null

    const lastRow = sheet.countRows() - 1
    const lastCol = sheet.countCols() - 1
    const { from, to, type } = toCorners(ref, lastRow, lastCol)
    // "A0" reads as a cell but names none.
    if (from.row < 0 || from.row > lastRow || from.col > lastCol) return null
    to.row = Math.min(to.row, lastRow)
    to.col = Math.min(to.col, lastCol)
    const info = { sheetId: id, shName: ref.shName ?? sheet.getName() }
    if (type !== RangeType.cell) return new RangeAddress(info, from, to, type)

    // Cells from edge to edge of the sheet count as whole rows or columns.
    const coversRows = from.col === 0 && to.col === lastCol
    const coversCols = from.row === 0 && to.row === lastRow
    const covered = (coversRows ? RangeType.row : 0) | (coversCols ? RangeType.col : 0)
    return new RangeAddress(info, from, to, covered as RangeType)
  }

  static createFromRange(ref: FormulaRef, sheet: AddressSheet): RangeAddress | null {
    return RangeAddress.createFromRangeByWorkbook(ref, sheet.getWorkbook(), sheet.sheetId)
  }

  static createFromCoords(row: number, col: number, sheet?: AddressSheet): RangeAddress {
    return new RangeAddress(describe(sheet), { row, col }, { row, col })
  }

  /** "Orli" ranges are the engine's own, `SheetRange`. */
  static createFromOrliRange(range: SheetRange, sheet?: AddressSheet): RangeAddress {
    return new RangeAddress(
      describe(sheet),
      range.getTopLeftCorner(),
      range.getBottomRightCorner(),
      range.type,
    )
  }

  /** With the sheet's name where the sheet is given. */
  static toLabel(range: SheetRange, sheet?: AddressSheet): string {
    return RangeAddress.createFromOrliRange(range, sheet).toLabel()
  }

  static eachCell(
    text: string,
    sheet: AddressSheet,
    callback: (row: number, col: number) => unknown,
  ): void {
    RangeAddress.create(text, sheet)?.eachCell(callback)
  }

  /** Takes no names. */
  static textToRange(text: string, sheet: AddressSheet | null | undefined): SheetRange | null {
    return sheet
      ? RangeAddress.textToRangeByWorkbook(text, sheet.getWorkbook(), sheet.sheetId)
      : null
  }

  static textToRangeByWorkbook(
    text: string,
    workbook: AddressWorkbook,
    sheetId: string,
  ): SheetRange | null {
    const ref = getSingleFormulaRange(text)
    const address = ref && RangeAddress.createFromRangeByWorkbook(ref, workbook, sheetId)
    return address?.toOrliRange() ?? null
  }

  /** A list with commas. What is no range is left out. */
  static textToMultiRanges(text: string, sheet: AddressSheet | null | undefined): SheetRange[] {
    return splitRangeList(text)
      .map(part => RangeAddress.textToRange(part, sheet))
      .filter(range => range !== null)
  }

  /** All cells of a sheet become whole rows. */
  toRange(): PlacedRef {
    const { from, to, type } = this
    const shName = this.sheetInfo?.shName
    if (type === RangeType.cell) return new CellRangeRef({ ...from }, { ...to }, shName)
    return type === RangeType.col
      ? new ColRangeRef(from.col, to.col, shName)
      : new RowRangeRef(from.row, to.row, shName)
  }

  toOrliRange(): SheetRange {
    const { from, to, type } = this
    return new SheetRange(from.row, from.col, to.row, to.col, type)
  }

  toLabel(): string {
    return this.toRange().toLabel()
  }

  getWidth(): number {
    return this.to.col - this.from.col + 1
  }

  getHeight(): number {
    return this.to.row - this.from.row + 1
  }

  /** Visits the cells row by row. Where the callback answers false, the next row follows. */
  eachCell(callback: (row: number, col: number) => unknown): void {
    const { from, to } = this
    for (let row = from.row; row <= to.row; row++) {
      forEachCoord({ row, col: from.col }, { row, col: to.col }, callback)
    }
  }
}

/** The labels of ranges on a sheet that needs no naming. */
export function rangesToLabels(ranges: readonly SheetRange[]): string[] {
  return ranges.map(range => RangeAddress.toLabel(range))
}

function describe(sheet: AddressSheet | undefined): SheetInfo | undefined {
  return sheet && { sheetId: sheet.sheetId, shName: sheet.getName() }
}

/** Whole rows and columns reach to the sheet's end. */
function toCorners(
  ref: PlacedRef,
  lastRow: number,
  lastCol: number,
): { from: Coord; to: Coord; type: RangeType } {
  if (ref instanceof CellRangeRef) {
    return { from: { ...ref.from }, to: { ...ref.to }, type: RangeType.cell }
  }
  if (ref instanceof RowRangeRef) {
    return {
      from: { row: ref.from, col: 0 },
      to: { row: ref.to, col: lastCol },
      type: RangeType.row,
    }
  }
  return { from: { row: 0, col: ref.from }, to: { row: lastRow, col: ref.to }, type: RangeType.col }
}
