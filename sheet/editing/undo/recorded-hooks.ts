import { isEqual } from 'es-toolkit'
import type { Sheet } from '../../model/cells/sheet.ts'
import { isChangeEffective, type ValueChange } from '../../model/cells/value-change.ts'
import { copyRestoreData, type RestoreData } from '../../model/control/sheet/restore-data.ts'
import type { AppliedChanges } from '../../model/control/sheet/sheet-controller.ts'
import type { RawPosition } from '../../model/plugin/drawing-record.ts'
import type { HiddenInfo, LineSize } from '../../model/plugin/editing-plugins.ts'
import type { FilterCondition, FilterConditions } from '../../model/plugin/filter-records.ts'
import type { SheetHookName } from '../../model/plugin/sheet-hooks.ts'
import type { StyleType } from '../../model/style/cell-style-setters.ts'
import type { FeatureJson, HyperlinkJson } from '../../model/workbook/snapshot.ts'
import type { Axis } from '../../range/coord.ts'
import type { MoveSections } from '../../range/move-sections.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { rangesToLabels } from '../../syntax/range-address.ts'
import { toPlainValue } from '../commands/command-record.ts'
import type { Action } from './action.ts'
import {
  type CellChanges,
  ChangeAction,
  DimensionStyleChangeAction,
  GlobalStyleChangeAction,
  type LineChanges,
  LookLossAction,
  MergeCellAction,
  MoveFormulaRangeAction,
  MovePlainCellsAction,
  NoteChangeAction,
  RemoveFormulaRangeAction,
  SortAction,
  StyleChangeAction,
  UnmergeCellAction,
} from './cell-actions.ts'
import {
  AddInternalLinkAction,
  AdjustChartAction,
  CreateCfAction,
  CreateValidAction,
  InsertChartAction,
  InsertImageAction,
  RemoveCfAction,
  RemoveChartAction,
  RemoveImageAction,
  RemoveInternalLinkAction,
  RemoveValidAction,
  ResizeChartAction,
  ResizeImageAction,
  SetChartConfigAction,
  UpdateCfRangesAction,
  UpdateInternalLinkAction,
} from './feature-actions.ts'
import {
  CreateFilterAction,
  CreateFilterViewAction,
  DisableFilterAction,
  DisableFilterViewAction,
  EnableFilterAction,
  EnableFilterViewAction,
  SetActiveFilterViewAction,
  SetFilterAction,
  SetFilterViewConditionAction,
  UpdateFilterRangeAction,
  UpdateFilterViewNameAction,
  UpdateFilterViewRangeAction,
} from './filter-actions.ts'
import {
  CreateColumnAction,
  CreateRowAction,
  FixedColAction,
  FixedRowAction,
  GroupAction,
  HideColsAction,
  HideRowsAction,
  MoveColAction,
  MoveRowAction,
  RemoveColumnAction,
  RemoveRowAction,
  ResizeColumnAction,
  ResizeRowAction,
  SetCollapseAction,
  SetWorksheetRtlAction,
  ShowColsAction,
  ShowRowsAction,
  UngroupAction,
  UpdateGroupAction,
} from './line-actions.ts'
import { collectRemovedBlock } from './removed-block.ts'

/** Makes an action of what a sheet tells, or nothing where there is nothing to undo. */
export type RecordedHook = (sheet: Sheet, ...args: never[]) => Action | undefined

/** Comes back with an undo by itself */
const restored = new Set(['inserted_data', 'pivotTable'])
const toArrayOrNone = (range: SheetRange | null | undefined) => range?.toArray()
const toLabel = (range: SheetRange) => rangesToLabels([range])[0] ?? ''

const styleHook =
  (type: StyleType, unrecorded: ReadonlySet<string> = new Set(['inserted_data'])): RecordedHook =>
  ({ sheetId }: Sheet, changes: CellChanges, overwrite?: boolean, source = '') => {
    if (unrecorded.has(source)) return undefined
    if (source !== 'pivotTable') return new StyleChangeAction(sheetId, type, changes, overwrite)
    // A pivot table comes back with its values, but not with the looks that people gave its cells.
    const lost = changes.filter(([, , old]) => old !== null)
    return lost.length > 0 ? new LookLossAction(sheetId, type, lost, overwrite) : undefined
  }

const resizeHook =
  (SizeAction: typeof ResizeRowAction): RecordedHook =>
  (sheet: Sheet, from: number, to: number, old: LineSize, now: LineSize, source = '') => {
    if (restored.has(source) || sheet.getWorkbook().isReadonly()) return undefined
    return new SizeAction(sheet.sheetId, from, to, old, now)
  }

const createHook =
  (LinesAction: typeof CreateRowAction): RecordedHook =>
  (
    { sheetId }: Sheet,
    index: number,
    amount: number,
    reference: number | undefined,
    isImplicit: boolean,
    data: RestoreData | null | undefined,
  ) => {
    if (isImplicit) return undefined
    // The sheet keeps parts of what it is given back.
    const kept = data && copyRestoreData(data)
    return new LinesAction(sheetId, index, amount, reference, kept)
  }

const removeHook =
  (axis: Axis, LinesAction: typeof RemoveRowAction): RecordedHook =>
  (sheet: Sheet, index: number, amount: number) => {
    // Plugins tell of what they go on changing.
    const block = copyRestoreData(collectRemovedBlock(sheet, axis, index, amount))
    return new LinesAction(sheet.sheetId, index, amount, block)
  }

const spanHook =
  (LinesAction: typeof HideRowsAction, isHiding: boolean): RecordedHook =>
  ({ sheetId }: Sheet, from: number, to: number, source?: string) =>
    isHiding && source === 'inserted_data' ? undefined : new LinesAction(sheetId, from, to)

const updateRangeHook =
  (RangeAction: typeof UpdateFilterRangeAction): RecordedHook =>
  (
    { sheetId }: Sheet,
    filterId: string,
    oldRange: SheetRange | null,
    newRange: SheetRange | null,
    oldConditions: FilterConditions | undefined,
    newConditions: FilterConditions | undefined,
    isPrivate?: boolean,
  ) => {
    const ranges = [toArrayOrNone(oldRange), toArrayOrNone(newRange)] as const
    const conditions = [oldConditions, newConditions] as const
    return new RangeAction(sheetId, filterId, ...ranges, ...conditions, isPrivate)
  }

const placeHook =
  (DrawingAction: typeof ResizeImageAction): RecordedHook =>
  ({ sheetId }: Sheet, drawingId: string, old: RawPosition, now: RawPosition) =>
    isEqual(old, now) ? undefined : new DrawingAction(sheetId, drawingId, old, now)

interface StyledLines {
  readonly rowChanges: LineChanges
  readonly colChanges: LineChanges
  readonly cellChanges: CellChanges
}

const lineStyleHook =
  (axis: Axis): RecordedHook =>
  (
    { sheetId }: Sheet,
    type: StyleType,
    changes: LineChanges,
    revert: boolean | undefined,
    { cellChanges }: StyledLines,
  ) =>
    new DimensionStyleChangeAction(sheetId, axis, type, changes, revert, cellChanges)

/** By the sheet's hook */
export const recordedHooks: readonly (readonly [hook: SheetHookName, record: RecordedHook])[] = [
  [
    'afterChange',
    ({ sheetId }: Sheet, rows: readonly ValueChange[], source = '') => {
      // Formulas that have followed other cells follow them back.
      if (restored.has(source) || source === 'formula') return undefined
      const changes = rows
        .filter(isChangeEffective)
        .map(([row, col, old, now]) => [row, col, toPlainValue(old), toPlainValue(now)] as const)
      return changes.length > 0 ? new ChangeAction(sheetId, changes, [], []) : undefined
    },
  ],
  ['afterRowResize', resizeHook(ResizeRowAction)],
  ['afterColumnResize', resizeHook(ResizeColumnAction)],
  ['afterCreateRow', createHook(CreateRowAction)],
  ['beforeRemoveRow', removeHook('row', RemoveRowAction)],
  ['afterCreateCol', createHook(CreateColumnAction)],
  ['beforeRemoveCol', removeHook('col', RemoveColumnAction)],
  [
    'afterMergeCells',
    ({ sheetId }: Sheet, range: SheetRange, source = '') =>
      restored.has(source) ? undefined : new MergeCellAction(sheetId, range.toArray()),
  ],
  [
    'afterUnmergeCells',
    ({ sheetId }: Sheet, range: SheetRange, source = '') =>
      restored.has(source) ? undefined : new UnmergeCellAction(sheetId, range.toArray()),
  ],
  ['afterFormatChange', styleHook('Format')],
  ['afterFontChange', styleHook('Font')],
  ['afterFillChange', styleHook('Fill')],
  ['afterAlignmentChange', styleHook('Alignment')],
  ['afterBorderChange', styleHook('Border', new Set(['inserted_data', 'alter']))],
  ['afterQuotePrefixChange', styleHook('QuotePrefix', new Set(['pivotTable']))],
  ['afterRowStyleChange', lineStyleHook('row')],
  ['afterColStyleChange', lineStyleHook('col')],
  [
    'afterGlobalStyleChange',
    (
      { sheetId }: Sheet,
      type: StyleType,
      values: readonly [old: unknown, now: unknown],
      revert: boolean | undefined,
      { rowChanges, colChanges, cellChanges }: StyledLines,
    ) => {
      const changes = [rowChanges, colChanges, cellChanges] as const
      return new GlobalStyleChangeAction(sheetId, type, values, revert, ...changes)
    },
  ],
  [
    'afterNoteChange',
    ({ sheetId }: Sheet, changes: CellChanges<string | null>, source?: string) =>
      source === 'inserted_data' ? undefined : new NoteChangeAction(sheetId, changes),
  ],

  [
    'afterFixedRow',
    ({ sheetId }: Sheet, now: number, old: number) => new FixedRowAction(sheetId, now, old),
  ],
  [
    'afterFixedCol',
    ({ sheetId }: Sheet, now: number, old: number) => new FixedColAction(sheetId, now, old),
  ],
  ['afterHideRows', spanHook(HideRowsAction, true)],
  ['afterShowRows', spanHook(ShowRowsAction, false)],
  ['afterHideCols', spanHook(HideColsAction, true)],
  ['afterShowCols', spanHook(ShowColsAction, false)],
  [
    'afterMoveRow',
    ({ sheetId }: Sheet, move: MoveSections, data: unknown, collected: unknown) =>
      new MoveRowAction(sheetId, move, data, collected),
  ],
  [
    'afterMoveCol',
    ({ sheetId }: Sheet, move: MoveSections, data: unknown, collected: unknown) =>
      new MoveColAction(sheetId, move, data, collected),
  ],
  [
    'afterGroup',
    ({ sheetId }: Sheet, type: Axis, from: number, to: number) =>
      new GroupAction(sheetId, type, from, to),
  ],
  [
    'afterUngroup',
    ({ sheetId }: Sheet, type: Axis, from: number, to: number) =>
      new UngroupAction(sheetId, type, from, to),
  ],
  [
    'afterUpdateGroup',
    ({ sheetId }: Sheet, type: Axis, from: number, now: number[], old: number[]) =>
      new UpdateGroupAction(sheetId, type, from, now, old),
  ],
  [
    'afterSetCollapse',
    ({ sheetId }: Sheet, type: Axis, indexes: number[], now: boolean | boolean[], old: boolean[]) =>
      new SetCollapseAction(sheetId, type, indexes, now, old),
  ],
  [
    'afterSetWorksheetRtl',
    ({ sheetId }: Sheet, rtl: boolean) => new SetWorksheetRtlAction(sheetId, rtl),
  ],
  [
    'afterSort',
    (
      { sheetId }: Sheet,
      order: readonly number[],
      range: SheetRange,
      collected: unknown,
      applied: unknown,
    ) => new SortAction(sheetId, order, range.toArray(), collected, applied),
  ],
  [
    'afterMoveFormulaRange',
    (
      { sheetId }: Sheet,
      source: SheetRange,
      targetId: string,
      target: SheetRange,
      keepMovingPart: boolean,
      applied: AppliedChanges | null | undefined,
      collected: AppliedChanges | undefined,
    ) => {
      const ranges = [source.toArray(), targetId, target.toArray()] as const
      return new MoveFormulaRangeAction(sheetId, ...ranges, keepMovingPart, applied, collected)
    },
  ],
  [
    'afterMovePlainCells',
    (
      { sheetId }: Sheet,
      source: SheetRange,
      target: SheetRange,
      applied: AppliedChanges | null | undefined,
      collected: AppliedChanges | undefined,
    ) => new MovePlainCellsAction(sheetId, source.toArray(), target.toArray(), applied, collected),
  ],
  [
    'afterRemoveFormulaRange',
    ({ sheetId }: Sheet, range: SheetRange, applied?: AppliedChanges, collected?: AppliedChanges) =>
      new RemoveFormulaRangeAction(sheetId, range.toArray(), applied, collected),
  ],

  [
    'afterCreateFilter',
    ({ sheetId }: Sheet, range: SheetRange, filterId: string) =>
      new CreateFilterAction(sheetId, range.toArray(), filterId),
  ],
  [
    'afterEnableFilter',
    ({ sheetId }: Sheet, filterId: string, hidden?: HiddenInfo) =>
      new EnableFilterAction(sheetId, filterId, hidden),
  ],
  [
    'afterDisableFilter',
    ({ sheetId }: Sheet, filterId: string, shown?: HiddenInfo) =>
      new DisableFilterAction(sheetId, filterId, shown),
  ],
  [
    'afterSetFilter',
    (
      { sheetId }: Sheet,
      filterId: string,
      col: number,
      now: FilterCondition | null,
      old: FilterCondition | null,
      hidden?: HiddenInfo,
    ) => new SetFilterAction(sheetId, filterId, col, now, old, hidden),
  ],
  ['afterUpdateFilterRange', updateRangeHook(UpdateFilterRangeAction)],
  [
    'afterCreateFilterView',
    ({ sheetId }: Sheet, filterId: string, range: SheetRange, name: string, isPrivate: boolean) =>
      new CreateFilterViewAction(sheetId, filterId, range.toArray(), name, isPrivate),
  ],
  [
    'afterEnableFilterView',
    ({ sheetId }: Sheet, filterId: string) => new EnableFilterViewAction(sheetId, filterId),
  ],
  [
    'afterDisableFilterView',
    ({ sheetId }: Sheet, filterId: string) => new DisableFilterViewAction(sheetId, filterId),
  ],
  ['afterUpdateFilterViewRange', updateRangeHook(UpdateFilterViewRangeAction)],
  [
    'afterUpdateFilterViewName',
    ({ sheetId }: Sheet, filterId: string, old: string, now: string, isPrivate?: boolean) =>
      new UpdateFilterViewNameAction(sheetId, filterId, old, now, isPrivate),
  ],
  [
    'afterSetFilterViewCondition',
    (
      { sheetId }: Sheet,
      filterId: string,
      col: number,
      old: FilterCondition | null,
      now: FilterCondition | null,
      isPrivate?: boolean,
    ) => new SetFilterViewConditionAction(sheetId, filterId, col, old, now, isPrivate),
  ],
  [
    'afterActiveFilterChange',
    ({ sheetId }: Sheet, old: string | null, now: string | null) =>
      new SetActiveFilterViewAction(sheetId, old, now),
  ],

  [
    'afterCreateValidation',
    ({ sheetId }: Sheet, rule: FeatureJson, range: SheetRange) =>
      new CreateValidAction(sheetId, rule, toLabel(range)),
  ],
  [
    'afterRemoveValidation',
    ({ sheetId }: Sheet, validId: string, range: SheetRange) =>
      new RemoveValidAction(sheetId, validId, toLabel(range)),
  ],
  [
    'afterCreateConditionalFormat',
    ({ sheetId }: Sheet, rule: FeatureJson, index: number) =>
      new CreateCfAction(sheetId, rule, index),
  ],
  [
    'afterRemoveConditionalFormat',
    ({ sheetId }: Sheet, _cfId: string, rule: FeatureJson | undefined, index: number) =>
      rule && index !== -1 ? new RemoveCfAction(sheetId, rule, index) : undefined,
  ],
  [
    'afterUpdateCfRanges',
    ({ sheetId }: Sheet, cfId: string, now: string[], old: string[]) =>
      new UpdateCfRangesAction(sheetId, cfId, now, old),
  ],

  [
    'afterInsertImage',
    ({ sheetId }: Sheet, imageId: string, position: RawPosition) =>
      new InsertImageAction(sheetId, imageId, position),
  ],
  [
    'afterRemoveImage',
    ({ sheetId }: Sheet, imageId: string, position: RawPosition) =>
      new RemoveImageAction(sheetId, imageId, position),
  ],
  ['afterResizeImage', placeHook(ResizeImageAction)],
  [
    'afterInsertChart',
    ({ sheetId }: Sheet, chartId: string, position: RawPosition, chart: FeatureJson) =>
      new InsertChartAction(sheetId, chartId, position, chart),
  ],
  [
    'afterRemoveChart',
    ({ sheetId }: Sheet, chartId: string, position: RawPosition, chart: FeatureJson) =>
      new RemoveChartAction(sheetId, chartId, position, chart),
  ],
  ['afterResizeChart', placeHook(ResizeChartAction)],
  [
    'afterAdjustChart',
    ({ sheetId }: Sheet, chartId: string, old: FeatureJson, now: FeatureJson) =>
      new AdjustChartAction(sheetId, chartId, old, now),
  ],
  [
    'afterSetChartConfig',
    (
      { sheetId }: Sheet,
      chartId: string,
      name: string,
      args: unknown,
      steps: readonly { name: string; args: unknown }[],
    ) => new SetChartConfigAction(sheetId, chartId, name, args, steps),
  ],
  [
    'afterAddInternalLink',
    ({ sheetId }: Sheet, link: HyperlinkJson) => new AddInternalLinkAction(sheetId, link),
  ],
  [
    'afterUpdateInternalLink',
    ({ sheetId }: Sheet, now: HyperlinkJson, old: HyperlinkJson) =>
      new UpdateInternalLinkAction(sheetId, now, old),
  ],
  [
    'afterRemoveInternalLink',
    ({ sheetId }: Sheet, link: HyperlinkJson) => new RemoveInternalLinkAction(sheetId, link),
  ],
]
