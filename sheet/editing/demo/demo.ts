import { sheetPlugins } from '../../features/sheet-plugins.ts'
import { GridInstance } from '../../grid/grid-instance.ts'
import { Sheet } from '../../model/cells/sheet.ts'
import { LocaleHelper } from '../../model/locale/locale-helper.ts'
import { BridgeNotifier } from '../../model/workbook/bridge-notifier.ts'
import { Message } from '../../model/workbook/message.ts'
import { SheetCommentStore } from '../../model/workbook/sheet-comment-store.ts'
import { UIBridge } from '../../model/workbook/ui-bridge.ts'
import { Workbook } from '../../model/workbook/workbook.ts'
import { WorkbookAction } from '../action/workbook-action.ts'
import { EditingDataBridge } from '../bridge/editing-data-bridge.ts'
import { enableEditing } from '../editor/enable-editing.ts'
import { editingGridPlugins } from '../grid/editing-grid-plugins.ts'
import { editingPlugins } from '../plugins/editing-plugins.ts'
import { LocalUndoHistory } from './undo-history.ts'

const sheetId = 'sh_1'
const message = document.querySelector('#message')!

function tell(code: Message | undefined): void {
  const [name] = Object.entries(Message).find(([, value]) => value === code) ?? ['']
  message.textContent = name
}

class DemoUIBridge extends UIBridge {
  getUserInfo() {
    return { uid: 1, gids: [], canOrganize: true }
  }

  override async onAlert(code: Message): Promise<void> {
    tell(code)
  }

  override async onConfirm(code: Message): Promise<boolean> {
    const [name] = Object.entries(Message).find(([, value]) => value === code) ?? ['']
    return window.confirm(name)
  }

  onMessage(code: Message): void {
    tell(code)
  }
}

const workbook = new Workbook(new LocaleHelper(), Sheet, [...sheetPlugins, ...editingPlugins], {
  MAX_CELL_COUNT: 100_000,
  PIVOT_TABLE_ENABLED: false,
})
const texts = [
  ['Fruit', 'Crates', 'Price', 'Total'],
  ['Pears', 12, 4.5, '=B2*C2'],
  ['Apples', 30, 3.2, '=B3*C3'],
  ['Plums', 7, 6, '=B4*C4'],
]
const rows = texts.map((row, at) => [at, Object.fromEntries(row.map((v, col) => [col, { v }]))])
const snapshot = { rowCount: 100, colCount: 26, cells: Object.fromEntries(rows) }
workbook.createSheet({ sheetId, snapshot }, 0, { title: 'Harvest' })
workbook.createSheet({ sheetId: 'sh_2', snapshot: {} }, 1, { title: 'Notes' })
workbook.setCommentStore(new SheetCommentStore())

const uiBridge = new DemoUIBridge()
const dataBridge = new EditingDataBridge(workbook)
workbook.setNotifier(new BridgeNotifier(dataBridge, uiBridge))
workbook.setCurrent(sheetId)
const history = new LocalUndoHistory(dataBridge)
const action = new WorkbookAction({ dataBridge, uiBridge, undoRedo: history })
const root = document.querySelector<HTMLElement>('#grid')!
const hot = new GridInstance(root, editingGridPlugins, uiBridge)
action.bindHot(hot)
hot.observe(dataBridge, action)
hot.updateSheet()
hot.selectCell(0, 0)
const editor = enableEditing(hot, action)
document.querySelector('#formula-bar')!.append(editor.getInputPair().root)
hot.focusInputField()

const selected = () => hot.getMultiSelectedRange().map(range => range.normalize())
const edits: Readonly<Record<string, () => Promise<unknown>>> = {
  Undo: () => history.undo(),
  Redo: () => history.redo(),
  Bold: () => action.setStyleMeta(sheetId, selected(), 'Font', 'bold', true),
  Yellow: () => action.setStyleMeta(sheetId, selected(), 'Fill', 'bg', 'FFEE99'),
  '0.00': () => action.setFormat(sheetId, selected(), '0.00'),
  Border: () => action.setAllBorder(sheetId, selected(), '26986E'),
  Merge: () => action.mergeCells(sheetId, selected()),
  Split: () => action.unmergeCells(sheetId, selected()),
  'Sort up': () => sort(false),
  'Sort down': () => sort(true),
  'Insert row': () =>
    action.applyInsertRowCol(sheetId, 'insert_row', selected()[0]!.from.row, 1, -1),
  'Remove rows': () => action.removeRowColByRanges(sheetId, 'remove_row', selected()),
  'Group rows': () => action.group(sheetId, 'row', selected()[0]!),
  Clear: () => action.removeRanges(sheetId, selected()),
}

function sort(descending: boolean): Promise<unknown> {
  const [range] = selected()
  return action.sort(sheetId, range!, [{ col: range!.from.col, descending }])
}

for (const [name, edit] of Object.entries(edits)) {
  const button = document.createElement('button')
  button.type = 'button'
  button.textContent = name
  button.addEventListener('click', async () => {
    message.textContent = ''
    try {
      await edit()
    } catch (refusal) {
      if (refusal instanceof Error) throw refusal
      tell((refusal as { message?: Message }).message)
    }
    hot.focusInputField()
  })
  document.querySelector('#edits')!.append(button)
}
