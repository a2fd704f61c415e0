/*
 * What the spreadsheet engine offers to apps that embed it. `editing/demo/` makes a workbook of these that can be
 * changed. The viewer itself imports single files, so that it loads no more than it shows.
 */

// Workbooks

export { SHEET_PLUGINS } from './features/sheet-plugins.ts'
export { Sheet } from './model/cells/sheet.ts'
export { editableFeatures } from './model/control/editable-features.ts'
export { LocaleHelper } from './model/locale/locale-helper.ts'
export { BridgeNotifier } from './model/workbook/bridge-notifier.ts'
export { loadWorkbook, loadWorkbookAsync } from './model/workbook/load-snapshot.ts'
export { SheetCommentStore } from './model/workbook/sheet-comment-store.ts'
export type { SheetSnapshot, WorkbookSnapshot } from './model/workbook/snapshot.ts'
export { Workbook } from './model/workbook/workbook.ts'

// The grid on the page

export * as sheetViewer from './grid/engine/sheet-engine.ts'
export { GridInstance } from './grid/grid-instance.ts'

// Changing workbooks

export { ViewerWorkbookAction } from './editing/action/viewer-workbook-action.ts'
export { WorkbookAction } from './editing/action/workbook-action.ts'
export { EditingDataBridge } from './editing/bridge/editing-data-bridge.ts'
export { enableEditing } from './editing/editor/enable-editing.ts'
export { editingGridPlugins } from './editing/grid/editing-grid-plugins.ts'
export { PivotTableManager } from './editing/pivot/pivot-table-manager.ts'
export { editingPlugins } from './editing/plugins/editing-plugins.ts'
export { LocalUndoHistory } from './editing/undo/local-undo-history.ts'
export { loadFunctionDescriptions } from './formula/descriptions/function-description.ts'

// Cells, ranges and formulas

export * from './model/plugin/compare-positions.ts'
export { isAbsolute, isOneAnchor, isTwoAnchor } from './model/plugin/drawing-record.ts'
export { mergeBorders } from './model/style/border-sides.ts'
export { clearSameFontAttrs, richTextToText } from './model/style/rich-text.ts'
export {
  borderSides,
  decodeDimensionStyleCommand,
  decodeStyleCommand,
} from './model/style/short-keys.ts'
export * from './range/coord.ts'
export { SheetRange } from './range/sheet-range.ts'
export { changeToken } from './syntax/change-formula.ts'
export { isBooleanValue } from './syntax/constants.ts'

// Values

export * from './shared/list-steps.ts'
export * from './shared/matrix.ts'
export { containsNode, SelectionSaver } from './shared/text-selection.ts'
