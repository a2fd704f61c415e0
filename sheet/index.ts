/*
 * What the spreadsheet engine offers to apps that embed it. `editing/demo/` makes a workbook of these that can be
 * changed. The viewer itself imports single files, so that it loads no more than it shows.
 */

// Workbooks

export type { FilterPlugin } from './features/filters/filter-plugin.ts'
export { SHEET_PLUGINS } from './features/sheet-plugins.ts'
export type { ListItem } from './features/validation/validation-json.ts'
export type { CellValue } from './model/cells/cell-model.ts'
export { Sheet } from './model/cells/sheet.ts'
export { editableFeatures } from './model/control/editable-features.ts'
export { SheetPlugin } from './model/plugin/sheet-plugin.ts'
export { loadWorkbook, loadWorkbookAsync } from './model/workbook/load-snapshot.ts'
export { SheetCommentStore } from './model/workbook/sheet-comment-store.ts'
export type { SheetSnapshot, WorkbookSnapshot } from './model/workbook/snapshot.ts'
export { Workbook } from './model/workbook/workbook.ts'
export { WorkbookSerializer } from './model/workbook/workbook-serializer.ts'

// What the engine tells the app, and asks of it

export { BridgeNotifier } from './model/workbook/bridge-notifier.ts'
export { Message } from './model/workbook/message.ts'
export { UIBridge } from './model/workbook/ui-bridge.ts'

// The grid on the page

export * as sheetViewer from './grid/engine/sheet-engine.ts'
export type { Bound } from './grid/geometry.ts'
export { GridInstance, type GridPluginClass } from './grid/grid-instance.ts'
export type { GridOptions } from './grid/grid-options.ts'
export { GridPlugin } from './grid/grid-plugin.ts'
export { GRID_PLUGINS } from './grid/grid-plugins.ts'
export { disableViewEvent, isViewEventDisabled } from './grid/input/view-event.ts'
export { SimpleTabBar } from './grid/panel/simple-tab-bar.tsx'
export type { TabRecord } from './grid/panel/tab-record.ts'

// Changing workbooks

export type { Transport, UndoHistory } from './editing/action/action-options.ts'
export type { ValidationSettings } from './editing/action/validation-settings.ts'
export { ViewerWorkbookAction } from './editing/action/viewer-workbook-action.ts'
export { WorkbookAction } from './editing/action/workbook-action.ts'
export { EditingDataBridge } from './editing/bridge/editing-data-bridge.ts'
export type { CellEditor } from './editing/editor/cell-editor.ts'
// Leaves the keys of menu commands to the app: Delete and Backspace (`WorkbookAction.removeRanges`), Ctrl+Z and
// Ctrl+Y (`UndoHistory`).
export { enableEditing } from './editing/editor/enable-editing.ts'
export type { FormulaMenu, FormulaSyntaxTip } from './editing/editor/input-companions.ts'
export type { ValidationListMenu } from './editing/editor/validation-list-menu.ts'
export { editingGridPlugins } from './editing/grid/editing-grid-plugins.ts'
export type { PeerRecord } from './editing/grid/online-peer-plugin.ts'
export { PivotTableManager } from './editing/pivot/pivot-table-manager.ts'
export { editingPlugins } from './editing/plugins/editing-plugins.ts'
export { LocalUndoHistory } from './editing/undo/local-undo-history.ts'
export { loadFunctionDescriptions } from './formula/descriptions/function-description.ts'
export { ProtectionResult } from './model/control/protection/protection-result.ts'

// Cells, ranges and formulas

export * from './model/plugin/compare-positions.ts'
export {
  DrawingAnchorType,
  isAbsolute,
  isDrawingPosition,
  isOneAnchor,
  isTwoAnchor,
} from './model/plugin/drawing-position.ts'
export { mergeBorders } from './model/style/border-sides.ts'
export { clearSameFontAttrs, richTextToText } from './model/style/rich-text.ts'
export {
  alignmentKeysByShort,
  borderSides,
  decodeDimensionStyleCommand,
  decodeStyleCommand,
  fontKeysByShort,
  renameKeys,
} from './model/style/short-keys.ts'
export * from './range/coord.ts'
export { SheetRange } from './range/sheet-range.ts'
export { changeToken } from './syntax/change-formula.ts'
export {
  coordToLabel,
  coordToR1C1,
  labelToCoord,
  rangeToBound,
  rangeToCoords,
} from './syntax/coord-labels.ts'
export {
  columnIndexToLabel,
  columnLabelToIndex,
  escapeSheetName,
  extractSheetName,
  rowIndexToLabel,
  rowLabelToIndex,
} from './syntax/labels.ts'
export { isBooleanValue } from './syntax/plain-values.ts'
export { extractString } from './syntax/string-literal.ts'

// Languages

export { NumberFormatter } from '#common/number-format/number-formatter.ts'
export { getDateParser } from './model/locale/date-parser.ts'
export { getInputParser } from './model/locale/input-parser.ts'
export { getLocaleConverter } from './model/locale/locale-converter.ts'
export { LocaleHelper } from './model/locale/locale-helper.ts'
export { getPivotLocale } from './pivot/values/pivot-locale.ts'

// Values

export * from './shared/list-steps.ts'
export * from './shared/matrix.ts'
export { containsNode, SelectionSaver } from './shared/text-selection.ts'
