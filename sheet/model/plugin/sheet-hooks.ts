import type { Axis, Coord } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import type { ChangeRow, ValueChange } from '../cells/value-change.ts'
import type { StyleType } from '../style/cell-style-setters.ts'
import type { CellStyleChange, LineStyleChange } from '../style/style-changes.ts'
import type { WorkbookParts } from '../workbook/parts.ts'
import type { FeatureJson, HyperlinkJson, SheetSnapshot } from '../workbook/snapshot.ts'
import type { CrossOutput } from './cross-changes.ts'
import type { RawPosition } from './drawing-position.ts'
import type { HiddenInfo, LineSize } from './editing-plugins.ts'
import type { FilterCondition, FilterConditions } from './filter-records.ts'
import type { LinkContent } from './hyperlink.ts'
import type { AppliedChanges, RemovedInfo, RestoreData } from './restore-data.ts'

/** `source` tells who made a change: "undo" and the like. */
type Source = string | undefined

type NewLines = [
  index: number,
  count: number,
  /** The line whose look they take on. */
  reference: number | undefined,
  /** The lines only make room for a value. */
  isImplicit: boolean,
  restored: RestoreData | null | undefined,
]
type GoneLines = [index: number, count: number]
/** What a plugin keeps of a move, by its name. */
export type MoveRecord = Record<string, unknown> | null | undefined
/** `saved` comes with an undo; what another one will need goes into `collected`. */
type MovingLines = [sections: MoveSections, saved: MoveRecord, collected: CrossOutput]
type MovedLines = [sections: MoveSections, saved?: MoveRecord, collected?: CrossOutput]
type RemovedContent = [removed: RemovedInfo[], start: number, count: number]
type LineSpan = [first: number, last: number, source?: Source]

type RestyledCells = [changes: readonly CellStyleChange[], replace?: boolean, source?: Source]
type RestyledLines = [
  type: StyleType,
  changes: readonly LineStyleChange[],
  replace: boolean,
  /** Cells that keep their look, or take on the new one. */
  affected: { readonly cellChanges: readonly CellStyleChange[] },
  source: Source,
]

type ResizedLines = [
  first: number,
  last: number,
  old: readonly (number | null)[],
  now: LineSize,
  source: Source,
]
type GroupedLines = [axis: Axis, first: number, last: number]
type MergedCells = [range: SheetRange, source: Source]
type FixedLines = [count: number, former: number]

type ChangedFilterRange = [
  filterId: string,
  old: SheetRange | null,
  now: SheetRange | null,
  oldConditions: FilterConditions | undefined,
  conditions: FilterConditions | undefined,
]
type PlacedDrawing = [id: string, position: RawPosition]
type ResizedDrawing = [id: string, old: RawPosition, now: RawPosition]
type CommentThread = [thread: object]

/** What a sheet tells those who listen, by the hook's name. Some give the old value first, others the new one. */
export interface SheetHooks {
  /** Plugins add their hooks. There are no cells yet. */
  beforeInit: []
  /** The cells are there. */
  init: []
  /** The plugins' own sections of the file. */
  afterInit: [snapshot: SheetSnapshot]
  beforeDestroy: []
  afterDestroy: []

  /** Null in place of a row refuses it. */
  beforeChangeForValid: [rows: (ChangeRow | null)[], source?: Source]
  afterChange: [rows: readonly ValueChange[], source: string]
  /** The cells show something else, as they or what they read has changed. */
  afterChangeResolve: [cells: readonly Readonly<Coord>[]]
  afterNoteChange: [
    changes: readonly (readonly [row: number, col: number, old: string, now: string])[],
    source: Source,
  ]
  afterSort: [
    /** The new place of each row of the range, from its top. */
    order: readonly number[],
    range: SheetRange,
    /** Those that changed as they moved, as they were before. */
    formulas: readonly (readonly [row: number, col: number, formula: string])[],
    /** The `formulas` of the sort that this one undoes */
    saved: unknown,
  ]
  /** Brings back what a change of another sheet did to this one: by the owners' names. */
  repairCross: [changes: Readonly<Record<string, unknown>>]

  beforeCreateRow: NewLines
  beforeCreateCol: NewLines
  afterCreateRow: NewLines
  afterCreateCol: NewLines
  beforeRemoveRow: GoneLines
  beforeRemoveCol: GoneLines
  afterRemoveRow: GoneLines
  afterRemoveCol: GoneLines
  beforeMoveRow: MovingLines
  beforeMoveCol: MovingLines
  afterMoveRow: MovedLines
  afterMoveCol: MovedLines
  /** Listeners add what the lines hold. */
  collectRemovedRowInfo: RemovedContent
  collectRemovedColInfo: RemovedContent

  afterFontChange: RestyledCells
  afterFillChange: RestyledCells
  afterAlignmentChange: RestyledCells
  afterBorderChange: RestyledCells
  afterFormatChange: RestyledCells
  afterQuotePrefixChange: RestyledCells
  afterRowStyleChange: RestyledLines
  afterColStyleChange: RestyledLines
  afterGlobalStyleChange: [
    type: StyleType,
    values: readonly [old: unknown, now: unknown],
    replace: boolean,
    affected: {
      readonly rowChanges: readonly LineStyleChange[]
      readonly colChanges: readonly LineStyleChange[]
      readonly cellChanges: readonly CellStyleChange[]
    },
    source: Source,
  ]

  afterShowRows: LineSpan
  afterShowCols: LineSpan
  afterHideRows: LineSpan
  afterHideCols: LineSpan
  afterRowResize: ResizedLines
  afterColumnResize: ResizedLines
  afterGroup: GroupedLines
  afterUngroup: GroupedLines
  afterUpdateGroup: [axis: Axis, start: number, now: readonly number[], old: readonly number[]]
  afterSetCollapse: [
    axis: Axis,
    indexes: readonly number[],
    now: boolean | readonly boolean[],
    old: readonly boolean[],
  ]
  afterFixedRow: FixedLines
  afterFixedCol: FixedLines
  afterSetWorksheetRtl: [isRtl: boolean]
  afterMergeCells: MergedCells
  afterUnmergeCells: MergedCells

  // Of moved and removed cells, `applied` is what an undo brought back; else `collected` is what one will need.
  afterMovePlainCells: [
    source: SheetRange,
    target: SheetRange,
    applied: AppliedChanges | null | undefined,
    collected: AppliedChanges | undefined,
  ]
  afterMoveFormulaRange: [
    source: SheetRange,
    targetSheetId: string,
    target: SheetRange,
    keepMovingPart: boolean,
    applied: AppliedChanges | null | undefined,
    collected: AppliedChanges | undefined,
  ]
  afterRemoveFormulaRange: [
    range: SheetRange,
    applied: AppliedChanges | null | undefined,
    collected: AppliedChanges | undefined,
  ]

  afterCreateFilter: [range: SheetRange, filterId: string]
  afterEnableFilter: [filterId: string, changed: HiddenInfo | undefined]
  afterDisableFilter: [filterId: string, changed: HiddenInfo | undefined]
  afterSetFilter: [
    filterId: string,
    col: number,
    now: FilterCondition | null,
    old: FilterCondition | null,
    changed: HiddenInfo | undefined,
  ]
  afterUpdateFilterRange: ChangedFilterRange
  afterCreateFilterView: [filterId: string, range: SheetRange, name: string, isPrivate: boolean]
  afterEnableFilterView: [filterId: string]
  afterDisableFilterView: [filterId: string]
  afterUpdateFilterViewRange: [...ChangedFilterRange, isPrivate?: boolean]
  afterUpdateFilterViewName: [
    filterId: string,
    old: string,
    now: string,
    isPrivate: boolean | undefined,
  ]
  afterSetFilterViewCondition: [
    filterId: string,
    col: number,
    old: FilterCondition | null,
    now: FilterCondition | null,
    isPrivate: boolean | undefined,
  ]
  afterActiveFilterChange: [old: string | null, now: string | null]
  /** Between these rows a filter may hide others than before. */
  filterHiddenChange: LineSpan

  afterCreateValidation: [rule: FeatureJson, range: SheetRange]
  afterRemoveValidation: [validId: string, range: SheetRange]
  afterCreateConditionalFormat: [rule: FeatureJson, index: number | undefined]
  afterRemoveConditionalFormat: [cfId: string, rule: FeatureJson | undefined, index: number]
  afterUpdateCfRanges: [cfId: string, now: string[], old: string[]]

  afterInsertImage: PlacedDrawing
  afterRemoveImage: PlacedDrawing
  afterResizeImage: ResizedDrawing
  afterInsertChart: [...PlacedDrawing, chart: FeatureJson]
  afterRemoveChart: [...PlacedDrawing, chart: FeatureJson]
  afterResizeChart: ResizedDrawing
  afterAdjustChart: [id: string, old: FeatureJson, now: FeatureJson]
  /** `inverse` are the settings that bring back the former ones. */
  afterSetChartConfig: [
    id: string,
    name: string,
    args: unknown,
    inverse: readonly { readonly name: string; readonly args?: unknown }[],
  ]

  afterAddInternalLink: [link: HyperlinkJson]
  afterUpdateInternalLink: [now: LinkContent, old: LinkContent]
  afterRemoveInternalLink: [link: HyperlinkJson]

  afterCreateComment: CommentThread
  afterReplyComment: CommentThread
  afterRemoveComment: CommentThread
  afterResolveComment: CommentThread
  afterReopenComment: CommentThread
}

export type SheetHookName = keyof SheetHooks

/** Called with the sheet before the hook's own arguments. */
export type SheetHookListener<Name extends SheetHookName> = (
  sheet: WorkbookParts['sheet'],
  ...args: SheetHooks[Name]
) => unknown
