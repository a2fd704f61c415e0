/*
 * Builds a workbook from the given snapshots, shows it in a real grid on the page and turns on
 * editing, so that tests can drive it with DOM events. The grid, the action and the returned
 * helpers work on one workbook through the same data bridge. Opened grids are remembered in a
 * module-wide list, which `closeEditableGrids` empties; until then their elements stay in the
 * document.
 */
import { SHEET_PLUGINS } from '../../../features/sheet-plugins.ts'
import { GridInstance } from '../../../grid/grid-instance.ts'
import { BridgeNotifier } from '../../../model/workbook/bridge-notifier.ts'
import type { SheetSnapshot } from '../../../model/workbook/snapshot.ts'
import { createWorkbook } from '../../../model/workbook/testing/create-workbook.ts'
import { UIBridge } from '../../../model/workbook/ui-bridge.ts'
import { coordToLabel, labelToCoord } from '../../../syntax/coord-labels.ts'
import { WorkbookAction } from '../../action/workbook-action.ts'
import { EditingDataBridge } from '../../bridge/editing-data-bridge.ts'
import { editingGridPlugins } from '../../grid/editing-grid-plugins.ts'
import { PivotTableManager } from '../../pivot/pivot-table-manager.ts'
import { editingPlugins } from '../../plugins/editing-plugins.ts'
import { enableEditing } from '../enable-editing.ts'

class TestUIBridge extends UIBridge {
  getUserInfo() {
    return { uid: 1, gids: [], canOrganize: true }
  }

  onMessage(): void {}
}

const grids: GridInstance[] = []

/** A grid of 600 by 400 px at the corner of the page, in which one can type. */
export function openEditableGrid(...sheets: readonly SheetSnapshot[]) {
  const root = document.createElement('div')
  // Fixed at 0, 0, so that a position within the grid is also one in the window, as `press` needs
  // for `clientX` and `clientY`.
  root.style.cssText = 'position: fixed; left: 0; top: 0; width: 600px; height: 400px'
  document.body.append(root)
  // Titles count from 1: two snapshots become "Sheet1" and "Sheet2".
  const titles = sheets.map((sheet, at) => [`Sheet${at + 1}`, sheet] as const)
  const plugins = [...SHEET_PLUGINS, ...editingPlugins]
  const workbook = createWorkbook(Object.fromEntries(titles), {
    plugins,
    maxCellCount: 10_000,
    createPivotTables: one => new PivotTableManager(one),
  })
  const uiBridge = new TestUIBridge()
  const dataBridge = new EditingDataBridge(workbook)
  workbook.setNotifier(new BridgeNotifier(dataBridge, uiBridge))
  workbook.setCurrent('sh_1')
  const grid = new GridInstance(root, editingGridPlugins, uiBridge)
  grids.push(grid)
  const action = new WorkbookAction({ dataBridge, uiBridge })
  grid.observe({ dataBridge, action })
  grid.updateSheet()
  const editor = enableEditing(grid, action)
  grid.focusInputField()

  const toCell = (label: string) => {
    const { row, col } = labelToCoord(label)
    // The label has to name a single cell, with both a column and a row.
    return { row: row!, col: col! }
  }
  return {
    grid,
    editor,
    action,
    dataBridge,
    select(label: string) {
      const { row, col } = toCell(label)
      grid.selectCell(row, col)
    },
    // Reads from "sh_1" even while another sheet is shown. An absent value comes back as null,
    // never undefined.
    read(label: string) {
      const { row, col } = toCell(label)
      return workbook.getSheetById('sh_1')!.getDataAtCell(row, col) ?? null
    },
    active: () => coordToLabel(grid.getHighlightRange()!.from),
    /** In the middle of the cell, in px of the page */
    press(label: string, init: MouseEventInit = {}) {
      const { row, col } = toCell(label)
      const { x, y, width, height } = grid.getCellBound(row, col)
      // A cell at x 100 that is 80 wide is pressed at 140. `init` is spread last, so its own
      // coordinates or flags win.
      const place = { clientX: x + width / 2, clientY: y + height / 2, bubbles: true }
      for (const type of ['mousedown', 'mouseup']) {
        root.dispatchEvent(new MouseEvent(type, { cancelable: true, ...place, ...init }))
      }
    },
  }
}

export function closeEditableGrids(): void {
  // `splice(0)` empties the list as it hands over the grids, so a second call destroys none of
  // them again.
  for (const grid of grids.splice(0)) {
    grid.destroy()
    grid.rootElement.remove()
  }
}
