/*
 * Puts a working spreadsheet page together and starts it as soon as the module loads. The workbook
 * holds the data, the data bridge gives access to it, and the UI bridge brings messages and menus
 * to the page. Edits from the buttons go through `action`, with the sheet and selection of that
 * moment. The order of the steps matters: sheets come before the choice of the current one, the
 * sample pivot tables before the undo history, and the grid is bound to the action before a cell
 * is selected.
 */
import {
  type Bound,
  BridgeNotifier,
  type Coord,
  EditingDataBridge,
  editableFeatures,
  editingGridPlugins,
  editingPlugins,
  enableEditing,
  GridInstance,
  type ListItem,
  LocaleHelper,
  LocalUndoHistory,
  type Message,
  PivotTableManager,
  SHEET_PLUGINS,
  Sheet,
  SheetCommentStore,
  Workbook,
  WorkbookAction,
} from '../../index.ts'
import { ColumnFilterMenu } from './column-filter-menu.ts'
import { createPivotTables } from './create-pivot-tables.ts'
import { DemoUIBridge } from './demo-ui-bridge.ts'
import { type FilteredField, PivotFilterMenu } from './pivot-filter-menu.ts'
import { harvest, sales } from './sample-sheets.ts'
import { setUpSearch } from './search-bar.ts'
import { mountSheetTabs } from './sheet-tabs.ts'
import { SoloTransport } from './solo-transport.ts'
import { ValueList } from './value-list.ts'

const workbook = new Workbook(
  new LocaleHelper(),
  Sheet,
  [...SHEET_PLUGINS, ...editingPlugins],
  { MAX_CELL_COUNT: 100_000, PIVOT_TABLE_ENABLED: true },
  false,
  { ...editableFeatures, createPivotTables: one => new PivotTableManager(one) },
)
const sheets = { Harvest: harvest, Sales: sales, Notes: {} }
// The outer `entries` numbers the pairs in the order they are written: Harvest gets position 0 and
// the id sh_1, Sales 1 and sh_2, Notes 2 and sh_3. The ids used below rely on this order.
for (const [position, [title, snapshot]] of Object.entries(sheets).entries()) {
  workbook.createSheet({ sheetId: `sh_${position + 1}`, snapshot }, position, { title })
}
workbook.setCommentStore(new SheetCommentStore())

const uiBridge = new DemoUIBridge()
const dataBridge = new EditingDataBridge(workbook)
workbook.setNotifier(new BridgeNotifier(dataBridge, uiBridge))
workbook.setCurrent('sh_1')
// An action of its own, without history or transport, builds the tables before the undo history
// exists, so that Undo starts with the user's own edits.
await createPivotTables(new WorkbookAction({ dataBridge, uiBridge }), dataBridge, 'sh_2')
const history = new LocalUndoHistory(dataBridge)
const transport = new SoloTransport()
const action = new WorkbookAction({ dataBridge, uiBridge, undoRedo: history, transport })
const columnMenu = new ColumnFilterMenu(action)
const pivotMenu = new PivotFilterMenu(action, dataBridge)
// Filter buttons of both kinds end up here. A `field` comes with those of pivot tables; without
// one, the cell belongs to an ordinary column filter.
uiBridge.editor.filter = {
  show(...args) {
    const [place, cell, field] = args as [Bound, Coord, FilteredField | undefined]
    if (field) void pivotMenu.show(place, field)
    else columnMenu.show(place, cell)
  },
}

const root = document.querySelector<HTMLElement>('#grid')!
const grid = new GridInstance(root, editingGridPlugins, uiBridge)
// The grid and the action need each other, so the grid is made first, then given to the action,
// and the action is handed back by `observe`.
action.bindHot(grid)
grid.observe({ dataBridge, action })
grid.updateSheet()
grid.selectCell(0, 0)
const editor = enableEditing(grid, action)
const valueList = new ValueList(editor)
// The editor and the bridge's `validationList` below share this one list, so that what the bridge
// shows is also what the editor works with.
editor.setValidMenu(valueList)
uiBridge.editor.validationList = {
  show: (_sheet, _row, _col, items) =>
    valueList.show((items as readonly ListItem[]).map(item => item.text)),
  hide: () => valueList.hide(),
}
setUpSearch(document.querySelector('#search')!, grid, action)
document.querySelector('#formula-bar')!.append(editor.getInputPair().root)
mountSheetTabs(document.querySelector('#tabs')!, dataBridge)
grid.focusInputField()

/**
 * The sheet and the selection are functions, not constants, because they have to be read at the
 * time of the click.
 */
const shown = () => workbook.getCurrentSheet()!.sheetId
/**
 * Normalised, since a selection can be dragged upwards or to the left, and the edits below take
 * `from` as the first row and column.
 */
const selected = () => grid.getMultiSelectedRange().map(range => range.normalize())
/**
 * The keys are the buttons' texts, and their order is that of the buttons. Even '0.00' keeps its
 * place, as it is not an integer key, which JavaScript would move to the front.
 */
const edits: Readonly<Record<string, () => Promise<unknown>>> = {
  Undo: () => history.undo(),
  Redo: () => history.redo(),
  Bold: () => action.setStyleMeta(shown(), selected(), 'Font', 'bold', true),
  Yellow: () => action.setStyleMeta(shown(), selected(), 'Fill', 'bg', 'FFEE99'),
  '0.00': () => action.setFormat(shown(), selected(), '0.00'),
  Border: () => action.setAllBorder(shown(), selected(), '26986E'),
  Merge: () => action.mergeCells(shown(), selected()),
  Split: () => action.unmergeCells(shown(), selected()),
  'Sort up': () => sort(false),
  'Sort down': () => sort(true),
  Filter: toggleFilter,
  'List of values': () =>
    action.createValidation(shown(), { type: 'list', list: 'Pears,Apples,Plums' }, selected()),
  'Insert row': () =>
    action.applyInsertRowCol(shown(), 'insert_row', selected()[0]!.from.row, 1, -1),
  'Remove rows': () => action.removeRowColByRanges(shown(), 'remove_row', selected()),
  'Group rows': () => action.group(shown(), 'row', selected()[0]!),
  Clear: () => action.removeRanges(shown(), selected()),
  'Refresh pivot table': refreshPivotTable,
}

/**
 * Sorts the first of the selected ranges by its own first column. For B2:D9 that is column 1,
 * counted from the sheet's edge and not from the range's.
 */
function sort(descending: boolean): Promise<unknown> {
  const [range] = selected()
  return action.sort(shown(), range!, [{ col: range!.from.col, descending }])
}

/**
 * One button does both: an active filter is disabled, and without one a filter is created over the
 * first selected range.
 */
async function toggleFilter(): Promise<unknown> {
  const filter = await dataBridge.getActiveFilterData(shown())
  return filter
    ? action.disableFilter(shown(), filter.id)
    : action.createFilter(shown(), selected()[0]!)
}

async function refreshPivotTable(): Promise<void> {
  const { row, col } = selected()[0]!.from
  // Outside a pivot table there is no `tableId`, and the click does nothing.
  const tableId = grid.sheet?.getCellProperty(row, col, 'pivot')?.tableId
  if (tableId) await action.refreshPivotTableData(tableId)
}

for (const [name, edit] of Object.entries(edits)) {
  const button = document.createElement('button')
  button.type = 'button'
  button.textContent = name
  button.addEventListener('click', async () => {
    // Clears what the previous click has left in the message line.
    uiBridge.tell(undefined)
    try {
      await edit()
    } catch (refusal) {
      // Refusals arrive as plain objects whose `message` is a code to show. A real `Error` is
      // thrown on and ends up as an unhandled rejection in the browser's console, and the focus
      // then stays where it is.
      if (refusal instanceof Error) throw refusal
      uiBridge.tell((refusal as { message?: Message }).message)
    }
    // The click has put the focus on the button; this gives the keyboard back to the grid.
    grid.focusInputField()
  })
  document.querySelector('#edits')!.append(button)
}
