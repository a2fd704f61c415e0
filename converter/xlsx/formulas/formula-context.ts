import type { Area } from '../area.ts'

/** A table of the workbook: formulas name it and its columns. */
export interface WorkbookTable {
  readonly name: string
  readonly sheetName: string
  /** headers and totals included */
  readonly area: Area
  readonly headerRows: number
  readonly totalsRows: number
  /** the place of each by its name in lower case */
  readonly columns: ReadonlyMap<string, number>
}

/** A formula that fills as many cells as it gives values. */
export interface SpillingFormula {
  /** As the engine reads it in its own cell. */
  writeHome(): string | undefined
}

/** What the formulas of a workbook refer to. */
export interface FormulaContext {
  /** by name in lower case */
  readonly tables: ReadonlyMap<string, WorkbookTable>
  /** in the order of their tabs */
  readonly sheetNames: readonly string[]
  /** As its tab has it: formulas may write it in other letters. Undefined for a sheet that doesn't exist. */
  findSheetName(name: string): string | undefined
  /** Those that are known so far, by sheet and cell ("Data!B2"): formulas name all that they fill as "B2#". */
  readonly spills: Map<string, SpillingFormula>
  /** What a name stands for on a sheet, written for the sheet's first cell. */
  definitionOf(name: string, sheetName: string): string | undefined
}

/** Names that stand for names: longer chains come from damaged files. */
export const mostNestedNames = 100

/** The cell that a formula stands in. */
export interface FormulaPlace {
  readonly sheetName: string
  readonly row: number
  readonly col: number
}
