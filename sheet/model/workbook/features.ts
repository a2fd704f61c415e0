import type { PlacedRef } from '../../formula/syntax/references.ts'
import type { Sheet } from '../cells/sheet.ts'
import type { FormulaUnit } from '../plugin/formula-unit.ts'
import type { Coord, Corners } from '../range/coord.ts'
import type { FeatureJson } from './snapshot.ts'
import type { Workbook } from './workbook.ts'

/** Evaluates formulas. */
export interface FormulaParser {
  /** Rows of values. An error value where they can't be read. */
  getRangeValues(range: Corners, options: EvaluationOptions, reading: ReadingOptions): unknown
}

export interface EvaluationOptions {
  readonly sheetId: string
  /** Takes the number format of what is read. */
  readonly item: FormatReceiver | undefined
}

/** What a read leaves out, and what it keeps. */
export interface ReadingOptions {
  readonly keepNull?: boolean
  readonly keepNfId?: boolean
  readonly keepLink?: boolean
  readonly skipHiddenRow?: boolean
  readonly skipHiddenCol?: boolean
  readonly skipFiltered?: boolean
}

/** Learns which number format suits a result. */
export interface FormatReceiver {
  readonly nfId?: number | undefined
}

/** Works out what nobody waits for, in slices that leave the page free. */
export interface BackgroundCalculator {
  start(): Promise<unknown> | undefined
}

export interface Rules {
  init(json: readonly FeatureJson[]): void
  toJSON(): readonly FeatureJson[]
}

export interface ExternalLinks {
  init(json: FeatureJson | null | undefined): void
  toJSON(): FeatureJson | null
  onExternalChanged(handler: (linkId: string, info: unknown) => void): void
}

export interface PivotTables {
  init(json: { caches: readonly FeatureJson[]; tables: readonly FeatureJson[] }): void
  serializeCaches(): readonly FeatureJson[]
  serializeTables(): readonly FeatureJson[]
  isIncompatibleTable(tableId: string): boolean
}

/** 2 is a refusal. */
export type ProtectionAnswer = 0 | 1 | 2

export interface WorkbookOperations {
  init(): void
  /** Answers whether the sheet had formulas that missed another one and now find it. */
  recalcUnknownRefs(sheet: Sheet): boolean
  readonly ruleController: {
    checkProtectedCoords(
      sheetId: string,
      cells: readonly Coord[],
      user: unknown,
      options: { readonly warning: boolean },
    ): ProtectionAnswer
  }
}

/** Knows who reads which cells of a sheet, and which cells formulas fill beside their own. */
export interface Dependencies {
  getSpillContainer(): {
    getAllFormulaRanges(): Iterable<{
      /** The formula that fills the range; null when it left. */
      getSpillItem(): object | null
      getRange(): Corners
    }>
  }
}

/** What a workbook and its sheets have beside cells, styles and names. */
export interface Features {
  createParser(workbook: Workbook): FormulaParser
  createFormatReceiver(): FormatReceiver
  createCalculator(workbook: Workbook, withRenderCalculator: boolean): BackgroundCalculator
  createRuleStore(workbook: Workbook): Rules
  createExternalManager(workbook: Workbook): ExternalLinks
  createPivotTableManager(workbook: Workbook): PivotTables
  createController(workbook: Workbook): WorkbookOperations
  createDependencies(workbook: Workbook): Dependencies
  /** Keeps the unit told of what happens around the range of the sheet, until the result is called. */
  watchRange(unit: FormulaUnit, sheet: Sheet, ref: PlacedRef): () => void
}

/**
 * The features that exist. One that isn't listed has no part in a workbook: nothing is asked of it, and
 * its section of a file is neither read nor written.
 */
export const features: Partial<Features> = {}
