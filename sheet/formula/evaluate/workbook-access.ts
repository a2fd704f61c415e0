import type { LocaleHelper } from '../../model/locale/locale-helper.ts'
import type { CellStyle } from '../../model/style/cell-style.ts'
import type { FileFormulas } from '../../model/workbook/snapshot.ts'
import type { Coord } from '../../range/coord.ts'
import type { CellRangeRef, FormulaRef } from '../../syntax/references.ts'
import type { VectorIndexes } from '../functions/vector-indexes.ts'
import type { PreValidateCell } from './evaluation.ts'
import type { ReadingOptions, VisibleReadingOptions } from './reading-options.ts'
import type { WorkBudget } from './work-budget.ts'

/** What evaluation asks of a workbook. */
export interface EvalWorkbook {
  getSheetById(id: string): EvalSheet | undefined
  /** In any letter case, unless another sheet is called just that. */
  getSheetByName(name: string): EvalSheet | undefined
  getNameById(sheetId: string): string | undefined
  listSheets(): readonly EvalSheet[]
  getNameManager(): {
    /** The formula text of a defined name in a sheet's scope, or without one in the workbook's. */
    get(name: string, scope?: string): string | undefined
  }
  getLocale(): LocaleHelper
  readonly fileFormulas: FileFormulas | undefined
  getStyleManager(): { getNumberFormat(id: number): { readonly fc: string | null } }
}

export interface EvalSheet {
  readonly sheetId: string
  countRows(): number
  countCols(): number
  /** The style that the cell has, or would have if it were stored. */
  getComputedCellStyle(row: number, col: number): CellStyle
  /** There whenever formulas are evaluated */
  readonly formula: FormulaReader | undefined
}

export const formulaPluginName = 'orliFormula'

/** What the reading of cells asks of the evaluation that reads them. */
export interface ReadingContext {
  /** The formula that depends on what is read */
  readonly item: EvalItem | undefined
  readonly preValidateCell: PreValidateCell | undefined
  /** What the reading may still cost */
  readonly budget: WorkBudget
}

/** Reads the cells of one sheet, each formula among them brought up to date first. */
export interface FormulaReader {
  cellValue(row: number, col: number, context: ReadingContext, options: ReadingOptions): unknown
  /** Rows of values. The area may reach beyond the sheet. */
  rangeValue(from: Coord, to: Coord, context: ReadingContext, options: ReadingOptions): unknown[][]
  visibleCellValue(
    row: number,
    col: number,
    context: ReadingContext,
    options: VisibleReadingOptions,
  ): unknown
  visibleRangeValue(
    from: Coord,
    to: Coord,
    context: ReadingContext,
    options: VisibleReadingOptions,
  ): unknown[][]
  /** These fail for a range outside the sheet. */
  createRowVector(range: CellRangeRef, context: ReadingContext, options: ReadingOptions): LineVector
  createColumnVector(
    range: CellRangeRef,
    context: ReadingContext,
    options: ReadingOptions,
  ): LineVector
  createRangeVector(
    range: CellRangeRef,
    context: ReadingContext,
    options: ReadingOptions,
  ): BlockVector
  /** The formula must be evaluated anew when these cells change, though its text doesn't name them. */
  addImplicitDep(item: EvalItem, range: FormulaRef): void
  getExternalValue(linkId: string, range: string, context: ReadingContext): unknown
  /** As it stands in the cell, with its "=" */
  getFormulaText(row: number, col: number): string | undefined
  getNumberFormatHint(row: number, col: number): number | undefined
}

/** One row or column of a sheet, read as far as it is asked for. */
export interface LineVector {
  getLength(): number
  getValue(index: number): unknown
  /** The sheet's column or row at which it starts. */
  getStartOffset(): number
  /** Kept with the values of a large range, which are then not walked for each search. */
  readonly indexes?: VectorIndexes | undefined
}

/** A block of a sheet, read as far as it is asked for. Rows and columns are those of the sheet. */
export interface BlockVector {
  getWidth(): number
  getHeight(): number
  getRowOffset(): number
  getColOffset(): number
  getCellValue(row: number, col: number): unknown
  /** Whether most of its cells are empty, as far as that can be told without a look at each. */
  isSparse(): boolean
  /** Row by row, without most of the empty cells. */
  forEachHeldCell(visit: (row: number, col: number) => void): void
  /**
   * The nearest row in the direction, this one included, in which any cell of the sheet may hold something.
   * Beyond all rows where there is none.
   */
  findHeldRow(row: number, step: 1 | -1): number
  readonly indexes?: VectorIndexes | undefined
}

/** The formula that is being evaluated: what it learns of itself on the way. */
export interface EvalItem {
  href?: string | undefined
  /** The number format hint of the result. */
  readonly nfId?: number | undefined
  readonly circularRef: boolean
  /** Keeps the first hint that isn't 0, unless forced. */
  setNfIdHint(hint: number, isForced?: boolean): void
  resetNfIdHint(): void
  markSubtotal(): void
  markCircularReference(): void
  /** Evaluated anew once a sheet of that name exists. */
  setUnknownName(sheetName: string): void
  /** The result depends on the formula's own place. */
  setSelfImplicit(): void
  /** Missing where the formula belongs to no cell. */
  getPosition?(): Coord
}
