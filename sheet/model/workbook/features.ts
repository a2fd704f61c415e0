import type { ExternalSource } from '../../formula/depend/formula-item.ts'
import type { CrossOutput } from '../../formula/depend/rewrite-formulas.ts'
import type { CellRangeRef } from '../../formula/syntax/references.ts'
import type { NameController } from '../control/names/name-controller.ts'
import type { Axis, Coord, Corners } from '../range/coord.ts'
import type { FeatureJson } from './snapshot.ts'
import type { Workbook } from './workbook.ts'

export interface Rules {
  init(json: readonly FeatureJson[]): void
  toJSON(): readonly FeatureJson[]
}

export interface ExternalLinks {
  init(json: FeatureJson | null | undefined): void
  toJSON(): FeatureJson | null
  /** Whether something of a linked workbook's range is known, or asked for. */
  hasExternalValue(linkId: string, range: string): boolean
  getExternalValue(linkId: string, range: string): ExternalValue
  onExternalChanged(handler: (linkId: string, info: unknown) => void): void
}

/** A range of a linked workbook. */
export interface ExternalValue extends ExternalSource {
  /** Waits for the host. */
  isLoading(): boolean
  getValue(): unknown
}

export interface PivotTable {
  toJSON(): FeatureJson
  getCache(): { toJSON(): FeatureJson }
}

export interface PivotTableLocation {
  readonly id: string
  readonly cacheId: string
  readonly location: {
    readonly range?: Readonly<Corners> | null
    readonly pageRanges: readonly Readonly<Corners>[]
  }
}

export interface PivotTables {
  init(json: { caches: readonly FeatureJson[]; tables: readonly FeatureJson[] }): void
  serializeCaches(): readonly FeatureJson[]
  serializeTables(): readonly FeatureJson[]
  isIncompatibleTable(tableId: string): boolean
  /** Marks the cells of the sheet that pivot tables fill. */
  fillSheetMeta(sheetId: string): void
  listPivotTableLocations(sheetId: string): readonly PivotTableLocation[]
  /** Lines came or, with a negative amount, went. */
  onAlterGrid(sheetId: string, axis: Axis, index: number, amount: number): void
  repairSourceRange(sources: readonly (readonly [cacheId: string, source: unknown])[]): void
  getTableById(tableId: string): PivotTable | null | undefined
  createPivotTable(table: FeatureJson, cache: FeatureJson): unknown
  /** Cells were moved, or went, among them perhaps some that tables are made from. */
  moveSourceRange(
    source: CellRangeRef,
    target: CellRangeRef,
    keepMovingPart: boolean,
    out: CrossOutput,
  ): void
  removeSourceRange(range: CellRangeRef, out: CrossOutput): void
}

/** 2 is a refusal. */
export type ProtectionAnswer = 0 | 1 | 2

export interface WorkbookOperations {
  init(): void
  readonly nameController: NameController
  readonly ruleController: {
    checkProtectedCoords(
      sheetId: string,
      cells: readonly Coord[],
      user: unknown,
      options: { readonly warning: boolean },
    ): ProtectionAnswer
  }
}

/** What a workbook has beside cells, styles, names and formulas. */
export interface Features {
  createRuleStore(workbook: Workbook): Rules
  createExternalManager(workbook: Workbook): ExternalLinks
  createPivotTableManager(workbook: Workbook): PivotTables
  createController(workbook: Workbook): WorkbookOperations
}

/**
 * The features that exist. One that isn't listed has no part in a workbook: nothing is asked of it, and
 * its section of a file is neither read nor written.
 */
export const features: Partial<Features> = {}
