import type { CellTextDesc } from '../../cell/cell-text-desc.ts'
import type { Axis, Coord, Corners } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { CellModel } from '../cells/cell-model.ts'
import type { CellFormula, CellProperties, ConditionalStyle } from '../cells/cell-properties.ts'
import type { WorkbookParts } from '../workbook/parts.ts'
import type { FeatureJson, RangeJson, SheetSnapshot } from '../workbook/snapshot.ts'
import type {
  ConditionalFormatCommands,
  CopiedFormat,
  DrawingCommands,
  FillCommands,
  FillDirection,
  FilterCommands,
  FreezeCommands,
  GroupCommands,
  HideCommands,
  MergeCommands,
  MergedFormatChanges,
  MoveCommands,
  ResizeCommands,
  SearchCommands,
  SortCommands,
  ValidationCommands,
} from './editing-plugins.ts'

/** What all plugins have in common for those who find them by name. */
export interface NamedPlugin {
  readonly sheet: WorkbookParts['sheet']
  readonly pluginName: string
  /** Nothing may be asked of the plugin afterwards. */
  destroy(): void
}

/** Hears of each cell that is about to be drawn. */
interface CellFollower {
  afterDataRenderer(row: number, col: number, cell: CellModel, properties: CellProperties): unknown
}

/** Reads its section of a snapshot. Answers whether that changes what the sheet shows. */
interface SectionReader {
  initData(snapshot: SheetSnapshot): boolean
}

interface StateOwner {
  getStateJSON(): unknown
}

interface ColorOwner {
  collectColor(colors: Set<string>): unknown
}

export interface ConditionalFormats
  extends NamedPlugin,
    CellFollower,
    SectionReader,
    StateOwner,
    ColorOwner {
  readonly cfs: readonly {
    readonly id: string
    readonly ranges: readonly SheetRange[]
    serialize(): FeatureJson
  }[]
  /** For the snapshot of the sheet */
  serialize(): readonly FeatureJson[]
  /** What is laid over a cell, stored or not. */
  getComputedCfStyle(row: number, col: number): ConditionalStyle | null
}

export interface SheetFilters extends NamedPlugin, SectionReader, StateOwner {
  readonly filter: { readonly range: SheetRange | null; toJSON(): object } | null
  readonly filterView: readonly { toJSON(): object }[]
  isInViewState(): boolean
  /** The filter, or the filter view, that is in use */
  getActiveFilterJSON(): { readonly range?: RangeJson | null } | null | undefined
  hasCondition(col: number): boolean
  /** The cell has the filter's button. */
  hasDropdown(row: number, col: number): boolean
  /** Hidden in the view that is shown. */
  isViewHidden(row: number): boolean
  isFilteredRow(row: number, inView: boolean): boolean
  /** Finds out which rows of the ranges the filter hides, before they are drawn. */
  calcRenderRanges(ranges: readonly SheetRange[]): void
}

/** A formula whose result fills several cells. */
export interface SpillingFormula extends CellFormula {
  readonly row: number
  readonly col: number
  /** Whether it has yet to be found out if the cells are free. Until then `spillError` may be out of date. */
  readonly needCheckSpill: boolean
  /** Why the list isn't shown. */
  readonly spillError: unknown
  readonly spillRange: { getRange(): Corners } | null
  getValue(): unknown
}

export interface FrozenPanes extends NamedPlugin, StateOwner {
  readonly fixedRowsTop: number
  readonly fixedColumnsLeft: number
}

export interface HiddenLines extends NamedPlugin {
  isHiddenRow(row: number): boolean
  isHiddenCol(col: number): boolean
}

/** Whether a header points to hidden lines beside it. */
export interface HeaderArrows {
  /** Hidden rows follow. */
  hasUpArrow(row: number): boolean
  /** Hidden rows come before. */
  hasDownArrow(row: number): boolean
  /** Hidden columns follow. */
  hasLeftArrow(col: number): boolean
  /** Hidden columns come before. */
  hasRightArrow(col: number): boolean
}

export interface Drawings extends NamedPlugin, SectionReader, StateOwner, ColorOwner {
  getImages(): readonly {
    readonly id: string
    /** The file of the picture. */
    readonly path: string
    getPosition(): object
  }[]
  getCharts(): readonly {
    readonly id: string
    getPosition(): object
    readonly infoHandler: { getChartObj(): object }
  }[]
  updateAllChartData(): void
}

export interface MergedCells extends NamedPlugin, StateOwner {
  getMergedRange(row: number, col: number): SheetRange | null | undefined
  /** Grows the range until it cuts through no merged cell. */
  expandSelection(range: SheetRange): SheetRange
  isMultipleCells(range: SheetRange): boolean
  /** Another cell is shown in its place. */
  isMergeHidden(row: number, col: number): boolean
  /** In no order that matters. */
  traverseMergedRange(): Iterable<SheetRange>
  /** Moves the place to the cell that is shown there. */
  beforeGetCell<Place extends Coord>(place: Place): Place
  serialize(): readonly RangeJson[]
}

export interface RenderCache extends NamedPlugin {
  modifyRowHeight(row: number, height: number): number
  /** Whether it is known how high the row's texts are. */
  isMeasured(row: number): boolean
  setRenderHeights(heights: readonly { row: number; col: number; height: number }[]): void
  clearAllHeightCache(): void
  renderData(row: number, col: number, cell: CellModel): unknown
  /** The cell changed. */
  clearCellCache(row: number, col: number): void
  getCellText(row: number, col: number): string
  /** The text that the cell shows, worked out without being kept */
  readCellText(row: number, col: number): string
  getCellTextDesc(row: number, col: number): CellTextDesc
  getModelCellDesc(cell: CellModel): CellTextDesc
  /** The number of cells whose texts wait to be worked out. */
  getNeedRenderSize(): number
  /** Each step works out one of them. */
  calcNeedRenderCell(): Iterable<unknown>
}

export interface Validations extends NamedPlugin, CellFollower, SectionReader, StateOwner {
  readonly validationMap: ReadonlyMap<
    string,
    { cloneConfig(): FeatureJson; readonly ranges: readonly SheetRange[] }
  >
  /** The rule offers a list of values. */
  isDropdownValidation(validId: string): boolean
  /** What a rule says of a cell, in the words of whoever made it. */
  getValidationView(
    validId: string,
    row: number,
    col: number,
  ):
    | {
        readonly showHelp?: boolean | undefined
        readonly message?: string | undefined
        /** The first and second value, or formula, that the rule compares the cell with */
        readonly displayF1: string
        readonly displayF2: string
        readonly displayList: readonly string[]
      }
    | undefined
  /** The rule of a cell, stored or not. */
  getCellValidation(row: number, col: number): { readonly id: string } | undefined
  /** The cell holds what its rule doesn't allow. */
  getCellInvalid(row: number, col: number): boolean
  /** The cell has a button for a list of values. */
  hasDropdown(row: number, col: number): boolean
}

export interface Autofill extends NamedPlugin, FillCommands {
  /** The merged cells that cover a place as they cover the copied block. */
  getMappingMergeRanges(
    from: Coord,
    to: Coord,
    mergeCells: NonNullable<CopiedFormat['mergeCells']>,
    direction: FillDirection,
    source?: string,
  ): MergedFormatChanges['mergeRangeChanges']
}

/** Levels run from 1 to `deepestLineGroup`; 0 is outside all groups, and stands for lines that don't exist. */
export interface LineGroups extends NamedPlugin {
  getRowGroupLevel(row: number): number
  getColGroupLevel(col: number): number
  getMaxRowGroupLevel(): number
  getMaxColGroupLevel(): number
  /** All lines around the line that are in the same group of the level. */
  getGroupRangeWithLevel(axis: Axis, index: number, level: number): { start: number; end: number }
}

/** What the engine asks of each plugin, by its name. The plugin of formulas is added by `declare module`. */
export interface SheetPlugins {
  orliAutofill: Autofill
  orliCellDirection: NamedPlugin & CellFollower
  orliConditionalFormat: ConditionalFormats & ConditionalFormatCommands
  orliDrawingController: Drawings & DrawingCommands
  orliFilter: SheetFilters & FilterCommands
  orliFreezeBar: FrozenPanes & FreezeCommands
  orliGroup: LineGroups & GroupCommands
  orliHideRowCol: HiddenLines & HeaderArrows & HideCommands
  orliManualColumnResize: NamedPlugin & ResizeCommands
  orliManualMove: NamedPlugin & MoveCommands
  orliManualRowResize: NamedPlugin & ResizeCommands
  orliMergeCell: MergedCells & MergeCommands
  orliRenderCache: RenderCache
  orliSearch: NamedPlugin & SearchCommands
  orliSort: NamedPlugin & SortCommands
  orliValidation: Validations & ValidationCommands
}

export type PluginName = keyof SheetPlugins
