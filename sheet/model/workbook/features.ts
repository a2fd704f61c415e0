import type { ExternalSource } from '../../formula/depend/formula-item.ts'
import type { CrossOutput } from '../../formula/depend/rewrite-formulas.ts'
import type { FunctionTable } from '../../formula/evaluate/formula-function.ts'
import type { CellRangeRef } from '../../formula/syntax/references.ts'
import type { WorkbookFormulas } from '../../formula/workbook-formulas.ts'
import type { WorkbookControl } from '../control/workbook-control.ts'
import type { SheetPluginClass } from '../plugin/sheet-plugin.ts'
import type { Axis, Coord, Corners } from '../range/coord.ts'
import type { SheetRange } from '../range/sheet-range.ts'
import type { FeatureJson } from './snapshot.ts'
import type { Workbook } from './workbook.ts'

/** A range of a linked workbook. */
export interface ExternalValue extends ExternalSource {
  /** Waits for the host. */
  isLoading(): boolean
  getValue(): unknown
}

export interface PivotTable {
  readonly cache: { toJSON(): object }
  toJSON(): object
}

export interface PivotTableLocation {
  readonly id: string
  readonly cacheId: string
  readonly location: {
    readonly coord?: Readonly<Coord>
    readonly range?: Readonly<Corners> | null
    readonly pageRanges: readonly Readonly<Corners>[]
  }
}

/** What belongs to changing pivot tables and the cells that they are made from. */
interface PivotTableUpkeep {
  /** Lines came or, with a negative amount, went. */
  onAlterGrid(sheetId: string, axis: Axis, index: number, amount: number): void
  /** Of what tables are made from, that which a removal of the cells would change */
  collectSourceInfo(
    sheetId: string,
    block: SheetRange,
  ): readonly (readonly [cacheId: string, source: unknown])[]
  /** Hears the action of each command that has changed a table. */
  onPivotCommand(listener: (action: unknown) => void): void
  repairSourceRange(sources: readonly (readonly [cacheId: string, source: unknown])[]): void
  getTableById(tableId: string): PivotTable | null | undefined
  createPivotTable(table: object, cache: object): unknown
  execCommand(command: { readonly cmd: string }): unknown
  /** Marks the cells of the tables on a sheet that has come with its content. */
  fillSheetMeta(sheetId: string): void
  /** Cells were moved, or went, among them perhaps some that tables are made from. */
  moveSourceRange(
    source: CellRangeRef,
    target: CellRangeRef,
    keepMovingPart: boolean,
    out: CrossOutput,
  ): void
  removeSourceRange(range: CellRangeRef, out: CrossOutput): void
}

export interface PivotTables extends Partial<PivotTableUpkeep> {
  init(json: { caches: readonly FeatureJson[]; tables: readonly FeatureJson[] }): void
  serializeCaches(): readonly FeatureJson[]
  serializeTables(): readonly FeatureJson[]
  isIncompatibleTable(tableId: string): boolean
  /** Marks the cells that pivot tables fill, before they are shown. */
  calcRenderRanges(sheetId: string, ranges: readonly SheetRange[]): void
  listPivotTableLocations(sheetId: string): readonly PivotTableLocation[]
  /** Where tables stand that have no fields yet. */
  listEmptyPivotRanges(sheetId: string): readonly SheetRange[]
}

/** What the first sheet gets only when it stands, as it may refer to all others. */
export const laterSections = ['filter', 'drawing', 'validation', 'cfs'] as const
export type SheetSection = (typeof laterSections)[number]

type CreateFormulas = (workbook: Workbook, withRenderCalculator: boolean) => WorkbookFormulas

/** What no workbook needs before its first sheet stands. */
export interface LaterFeatures {
  /** The plugins are those for formulas and for these sections of sheets. */
  loadRest(sections: ReadonlySet<SheetSection>): Promise<{
    readonly createFormulas: CreateFormulas
    readonly plugins: readonly SheetPluginClass[]
  }>
  loadFunctions(): Promise<FunctionTable>
}

/** What a workbook has beside cells, styles and names, as whoever opens it chooses. */
export interface WorkbookFeatures {
  createPivotTables(workbook: Workbook): PivotTables
  /** Where it is missing, `later` has it. */
  readonly createFormulas?: CreateFormulas
  /** Without it the workbook can only be read. */
  createControl?(workbook: Workbook): WorkbookControl
  readonly later?: LaterFeatures
}
