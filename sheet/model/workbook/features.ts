import type { Emitter } from 'mitt'
import type { NeededScripts } from '#common/text/characters/script-rules.ts'
import type { Axis, Coord, Corners } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { CellRangeRef } from '../../syntax/references.ts'
import type { ConditionalStyle } from '../cells/cell-properties.ts'
import type { CrossOutput } from '../plugin/cross-changes.ts'
import type { SheetPluginClass } from '../plugin/sheet-plugin.ts'
import type { WorkbookParts } from './parts.ts'
import type { FeatureJson, SheetSnapshot } from './snapshot.ts'

/** A range of a linked workbook. */
export interface ExternalValue {
  addFormulaItem(item: WorkbookParts['formula']): void
  deleteFormulaItem(item: WorkbookParts['formula']): void
  /** Waits for the host. */
  isLoading(): boolean
  getValue(): unknown
}

export interface PivotTable {
  readonly cache: { toJSON(): object }
  toJSON(): object
}

/** Where a table stands */
export interface PivotEntry {
  readonly id: string
  readonly cacheId: string
  readonly location: {
    readonly coord?: Readonly<Coord>
    readonly range?: Readonly<Corners> | null
    readonly pageRanges: readonly Readonly<Corners>[]
  }
}

/**
 * What belongs to changing pivot tables and the cells that they are made from. Where tables are only shown, there is none
 * of it.
 */
interface PivotTableUpkeep {
  /** Lines came or, with a negative amount, went. */
  onAlterGrid(sheetId: string, axis: Axis, index: number, amount: number): void
  /** The sources of tables that a removal of the cells would change */
  collectSourceInfo(
    sheetId: string,
    block: SheetRange,
  ): readonly (readonly [cacheId: string, source: unknown])[]
  /** Tells of each command that has changed a table. */
  readonly events: Pick<Emitter<{ afterPivotCommand: unknown }>, 'on'>
  /** Gives tables back the sources that they had before a change. */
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
  listPivotTableLocations(sheetId: string): readonly PivotEntry[]
  /** Where tables stand that have no fields yet. */
  listEmptyPivotRanges(sheetId: string): readonly SheetRange[]
}

/** Sections of sheets whose plugin is only loaded where a sheet has something in them. */
export const sheetSections = ['cfs', 'filter', 'drawing', 'validation'] as const
export type SheetSection = (typeof sheetSections)[number]

type CreateFormulas<Workbook> = (
  workbook: Workbook,
  withRenderCalculator: boolean,
) => WorkbookParts['formulas']

/** Conditional formats that can be shown before there are formulas. */
export interface PlainFormats {
  getStyle(row: number, col: number, readValue: () => unknown): ConditionalStyle | null
}

/** Gives what a name stands for. */
export type FindName = (name: string) => string | undefined

/** What a workbook loads only when it needs it. What can't be loaded is undefined. */
export interface LaterFeatures<Workbook> {
  /** Undefined where a sheet has none, or some that can't be shown without formulas. */
  readPlainFormats(sheet: SheetSnapshot): PlainFormats | undefined
  /** Whether rules of the sheet do more than compare its cells with constants, or with others' values. */
  hasComputingRules(sheet: SheetSnapshot, findName: FindName): boolean
  loadPlugin(section: SheetSection): Promise<SheetPluginClass | undefined>
  loadFormulas(): Promise<
    | { readonly createFormulas: CreateFormulas<Workbook>; readonly Plugin: SheetPluginClass }
    | undefined
  >
  /** The functions of formulas. Those of files may use more than those that are typed here. */
  loadFunctions(hasFileFormulas: boolean): Promise<WorkbookParts['language'] | undefined>
}

/** What a workbook has beside cells, styles and names, as whoever opens it chooses. */
export interface WorkbookFeatures<Workbook> {
  /** What it takes to lay out the texts of the cells */
  readonly scripts: NeededScripts
  createPivotTables(workbook: Workbook): PivotTables
  /** Where it is missing, `later` has it. */
  readonly createFormulas?: CreateFormulas<Workbook>
  /** Without it the workbook can only be read. */
  createControl?(workbook: Workbook): WorkbookParts['control']
  readonly later?: LaterFeatures<Workbook>
}
