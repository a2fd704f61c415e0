import { isEqual } from 'es-toolkit'
import type { Sheet } from '../../model/cells/sheet.ts'
import { isChangeEffective } from '../../model/cells/value-change.ts'
import { copyRestoreData } from '../../model/plugin/restore-data.ts'
import type { SheetHookName, SheetHooks } from '../../model/plugin/sheet-hooks.ts'
import type { StyleType } from '../../model/style/cell-style-setters.ts'
import type { Axis } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { RangeAddress } from '../../syntax/range-address.ts'
import { toPlainValue } from '../commands/command-record.ts'
import type { Action } from './action.ts'
import {
  ChangeAction,
  DimensionStyleChangeAction,
  GlobalStyleChangeAction,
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
type RecordedHook<Name extends SheetHookName> = (
  sheet: Sheet,
  ...args: SheetHooks[Name]
) => Action | undefined

export type RecordedHooks = { readonly [Name in SheetHookName]?: RecordedHook<Name> }

/** Sources of changes that another action brings back, together with lines or with a pivot table */
const restored = new Set<string | undefined>(['inserted_data', 'pivotTable'])
const toArrayOrNone = (range: SheetRange | null) => range?.toArray()

const styleHook =
  (
    type: StyleType,
    unrecorded: ReadonlySet<string> = new Set(['inserted_data']),
  ): RecordedHook<'afterFontChange'> =>
  ({ sheetId }, changes, overwrite, source = '') => {
    if (unrecorded.has(source)) return undefined
    if (source !== 'pivotTable') return new StyleChangeAction(sheetId, type, changes, overwrite)
    // A pivot table comes back with its values, but not with the looks that people gave its cells.
    const lost = changes.filter(([, , old]) => old !== null)
    return lost.length > 0 ? new LookLossAction(sheetId, type, lost, overwrite) : undefined
  }

const resizeHook =
  (SizeAction: typeof ResizeRowAction): RecordedHook<'afterRowResize'> =>
  (sheet, from, to, old, now, source) => {
    // Those who may only read can resize lines, too, but have nothing to undo.
    if (restored.has(source) || sheet.getWorkbook().isReadonly()) return undefined
    return new SizeAction(sheet.sheetId, from, to, old, now)
  }

const createHook =
  (LinesAction: typeof CreateRowAction): RecordedHook<'afterCreateRow'> =>
  ({ sheetId }, index, amount, reference, isImplicit, data) => {
    if (isImplicit) return undefined
    // A copy, as the sheet goes on using parts of the data.
    const kept = data && copyRestoreData(data)
    return new LinesAction(sheetId, index, amount, reference, kept)
  }

const removeHook =
  (axis: Axis, LinesAction: typeof RemoveRowAction): RecordedHook<'beforeRemoveRow'> =>
  (sheet, index, amount) => {
    // A copy, as plugins report objects that they go on changing.
    const block = copyRestoreData(collectRemovedBlock(sheet, axis, index, amount))
    return new LinesAction(sheet.sheetId, index, amount, block)
  }

/**
 * Removed lines that come back are hidden again where they were. That is a part of their return, not an action of its
 * own.
 */
const spanHook =
  (LinesAction: typeof HideRowsAction, isHiding: boolean): RecordedHook<'afterHideRows'> =>
  ({ sheetId }, from, to, source) =>
    isHiding && source === 'inserted_data' ? undefined : new LinesAction(sheetId, from, to)

const updateRangeHook =
  (RangeAction: typeof UpdateFilterRangeAction): RecordedHook<'afterUpdateFilterViewRange'> =>
  ({ sheetId }, filterId, oldRange, newRange, oldConditions, newConditions, isPrivate) => {
    const ranges = [toArrayOrNone(oldRange), toArrayOrNone(newRange)] as const
    const conditions = [oldConditions, newConditions] as const
    return new RangeAction(sheetId, filterId, ...ranges, ...conditions, isPrivate)
  }

const placeHook =
  (DrawingAction: typeof ResizeImageAction): RecordedHook<'afterResizeImage'> =>
  ({ sheetId }, drawingId, old, now) =>
    isEqual(old, now) ? undefined : new DrawingAction(sheetId, drawingId, old, now)

const lineStyleHook =
  (axis: Axis): RecordedHook<'afterRowStyleChange'> =>
  ({ sheetId }, type, changes, revert, { cellChanges }) =>
    new DimensionStyleChangeAction(sheetId, axis, type, changes, revert, cellChanges)

export const recordedHooks: RecordedHooks = {
  afterChange: ({ sheetId }, rows, source) => {
    // Formulas that have followed other cells follow them back.
    if (restored.has(source) || source === 'formula') return undefined
    const changes = rows
      .filter(isChangeEffective)
      .map(([row, col, old, now]) => [row, col, toPlainValue(old), toPlainValue(now)] as const)
    // `ActionAccumulator` fills the two lists.
    return changes.length > 0 ? new ChangeAction(sheetId, changes, [], []) : undefined
  },
  afterRowResize: resizeHook(ResizeRowAction),
  afterColumnResize: resizeHook(ResizeColumnAction),
  afterCreateRow: createHook(CreateRowAction),
  beforeRemoveRow: removeHook('row', RemoveRowAction),
  afterCreateCol: createHook(CreateColumnAction),
  beforeRemoveCol: removeHook('col', RemoveColumnAction),
  afterMergeCells: ({ sheetId }, range, source) =>
    restored.has(source) ? undefined : new MergeCellAction(sheetId, range.toArray()),
  afterUnmergeCells: ({ sheetId }, range, source) =>
    restored.has(source) ? undefined : new UnmergeCellAction(sheetId, range.toArray()),
  afterFormatChange: styleHook('Format'),
  afterFontChange: styleHook('Font'),
  afterFillChange: styleHook('Fill'),
  afterAlignmentChange: styleHook('Alignment'),
  // Nothing here passes "alter". Apps can, for borders that aren't to be undone.
  afterBorderChange: styleHook('Border', new Set(['inserted_data', 'alter'])),
  // Unlike other styles, one that comes back with its line is recorded too, and one lost to a pivot table isn't.
  afterQuotePrefixChange: styleHook('QuotePrefix', new Set(['pivotTable'])),
  afterRowStyleChange: lineStyleHook('row'),
  afterColStyleChange: lineStyleHook('col'),
  afterGlobalStyleChange: ({ sheetId }, type, values, revert, changed) => {
    const changes = [changed.rowChanges, changed.colChanges, changed.cellChanges] as const
    return new GlobalStyleChangeAction(sheetId, type, values, revert, ...changes)
  },
  afterNoteChange: ({ sheetId }, changes, source) =>
    source === 'inserted_data' ? undefined : new NoteChangeAction(sheetId, changes),

  afterFixedRow: ({ sheetId }, ...counts) => new FixedRowAction(sheetId, ...counts),
  afterFixedCol: ({ sheetId }, ...counts) => new FixedColAction(sheetId, ...counts),
  afterHideRows: spanHook(HideRowsAction, true),
  afterShowRows: spanHook(ShowRowsAction, false),
  afterHideCols: spanHook(HideColsAction, true),
  afterShowCols: spanHook(ShowColsAction, false),
  afterMoveRow: ({ sheetId }, move, data, collected) =>
    new MoveRowAction(sheetId, move, data, collected),
  afterMoveCol: ({ sheetId }, move, data, collected) =>
    new MoveColAction(sheetId, move, data, collected),
  afterGroup: ({ sheetId }, ...lines) => new GroupAction(sheetId, ...lines),
  afterUngroup: ({ sheetId }, ...lines) => new UngroupAction(sheetId, ...lines),
  afterUpdateGroup: ({ sheetId }, ...change) => new UpdateGroupAction(sheetId, ...change),
  afterSetCollapse: ({ sheetId }, ...change) => new SetCollapseAction(sheetId, ...change),
  afterSetWorksheetRtl: ({ sheetId }, isRtl) => new SetWorksheetRtlAction(sheetId, isRtl),
  afterSort: ({ sheetId }, order, range, collected, applied) =>
    new SortAction(sheetId, order, range.toArray(), collected, applied),
  afterMoveFormulaRange: ({ sheetId }, source, targetId, target, ...how) =>
    new MoveFormulaRangeAction(sheetId, source.toArray(), targetId, target.toArray(), ...how),
  afterMovePlainCells: ({ sheetId }, source, target, applied, collected) =>
    new MovePlainCellsAction(sheetId, source.toArray(), target.toArray(), applied, collected),
  afterRemoveFormulaRange: ({ sheetId }, range, applied, collected) =>
    new RemoveFormulaRangeAction(sheetId, range.toArray(), applied, collected),

  afterCreateFilter: ({ sheetId }, range, filterId) =>
    new CreateFilterAction(sheetId, range.toArray(), filterId),
  afterEnableFilter: ({ sheetId }, filterId, hidden) =>
    new EnableFilterAction(sheetId, filterId, hidden),
  afterDisableFilter: ({ sheetId }, filterId, shown) =>
    new DisableFilterAction(sheetId, filterId, shown),
  afterSetFilter: ({ sheetId }, ...change) => new SetFilterAction(sheetId, ...change),
  afterUpdateFilterRange: updateRangeHook(UpdateFilterRangeAction),
  afterCreateFilterView: ({ sheetId }, filterId, range, name, isPrivate) =>
    new CreateFilterViewAction(sheetId, filterId, range.toArray(), name, isPrivate),
  afterEnableFilterView: ({ sheetId }, filterId) => new EnableFilterViewAction(sheetId, filterId),
  afterDisableFilterView: ({ sheetId }, filterId) => new DisableFilterViewAction(sheetId, filterId),
  afterUpdateFilterViewRange: updateRangeHook(UpdateFilterViewRangeAction),
  afterUpdateFilterViewName: ({ sheetId }, ...change) =>
    new UpdateFilterViewNameAction(sheetId, ...change),
  afterSetFilterViewCondition: ({ sheetId }, ...change) =>
    new SetFilterViewConditionAction(sheetId, ...change),
  afterActiveFilterChange: ({ sheetId }, old, now) =>
    new SetActiveFilterViewAction(sheetId, old, now),

  afterCreateValidation: ({ sheetId }, rule, range) =>
    new CreateValidAction(sheetId, rule, RangeAddress.toLabel(range)),
  afterRemoveValidation: ({ sheetId }, validId, range) =>
    new RemoveValidAction(sheetId, validId, RangeAddress.toLabel(range)),
  afterCreateConditionalFormat: ({ sheetId }, rule, index) =>
    new CreateCfAction(sheetId, rule, index),
  afterRemoveConditionalFormat: ({ sheetId }, _cfId, rule, index) =>
    rule && index !== -1 ? new RemoveCfAction(sheetId, rule, index) : undefined,
  afterUpdateCfRanges: ({ sheetId }, ...change) => new UpdateCfRangesAction(sheetId, ...change),

  afterInsertImage: ({ sheetId }, ...image) => new InsertImageAction(sheetId, ...image),
  afterRemoveImage: ({ sheetId }, ...image) => new RemoveImageAction(sheetId, ...image),
  afterResizeImage: placeHook(ResizeImageAction),
  afterInsertChart: ({ sheetId }, ...chart) => new InsertChartAction(sheetId, ...chart),
  afterRemoveChart: ({ sheetId }, ...chart) => new RemoveChartAction(sheetId, ...chart),
  afterResizeChart: placeHook(ResizeChartAction),
  afterAdjustChart: ({ sheetId }, ...change) => new AdjustChartAction(sheetId, ...change),
  afterSetChartConfig: ({ sheetId }, ...change) => new SetChartConfigAction(sheetId, ...change),
  afterAddInternalLink: ({ sheetId }, link) => new AddInternalLinkAction(sheetId, link),
  afterUpdateInternalLink: ({ sheetId }, now, old) =>
    new UpdateInternalLinkAction(sheetId, now, old),
  afterRemoveInternalLink: ({ sheetId }, link) => new RemoveInternalLinkAction(sheetId, link),
}
