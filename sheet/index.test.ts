/*
 * Runs the engine end to end in a browser: workbooks are built from small snapshots, changed
 * through actions, and judged by what is saved, shown or selected afterwards. `createApp` wires
 * workbook, bridges and action together, and `openWorkbook` adds a snapshot that is loaded at
 * once. Tests about loading in steps start from `createApp` instead and hand the snapshot to
 * `asyncInit`, so that they can act while the second sheet is still to come. The last two put
 * plugins of their own into the sheet and into the grid.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import {
  BridgeNotifier,
  disableViewEvent,
  EditingDataBridge,
  editableFeatures,
  editingGridPlugins,
  editingPlugins,
  enableEditing,
  GridInstance,
  GridPlugin,
  LocaleHelper,
  loadWorkbook,
  SHEET_PLUGINS,
  Sheet,
  SheetPlugin,
  SheetRange,
  type SheetSnapshot,
  UIBridge,
  Workbook,
  WorkbookAction,
  WorkbookSerializer,
  type WorkbookSnapshot,
} from './index.ts'

/* As an app does that has nothing but the index */

class AppBridge extends UIBridge {
  getUserInfo() {
    return { uid: 1, gids: [], canOrganize: true }
  }

  onMessage(): void {}
}

type OwnPlugins = readonly (new (sheet: Sheet) => SheetPlugin)[]

/**
 * The bridge for data needs the workbook, so the notifier that joins both bridges can be set only
 * after they exist. The action gets the same two bridges, which lets a test watch its effects
 * through any of the returned objects.
 */
function createApp(ownPlugins: OwnPlugins = []) {
  const plugins = [...SHEET_PLUGINS, ...editingPlugins, ...ownPlugins]
  const constants = { MAX_CELL_COUNT: 1000, PIVOT_TABLE_ENABLED: true }
  const locale = new LocaleHelper()
  const workbook = new Workbook(locale, Sheet, plugins, constants, false, editableFeatures)
  const dataBridge = new EditingDataBridge(workbook)
  const uiBridge = new AppBridge()
  workbook.setNotifier(new BridgeNotifier(dataBridge, uiBridge))
  const action = new WorkbookAction({ dataBridge, uiBridge })
  return { workbook, uiBridge, dataBridge, action }
}

/**
 * The snapshot must have a sheet with the id `sh_1`, as those of `createSnapshot` do.
 */
function openWorkbook(snapshot: WorkbookSnapshot, ownPlugins?: OwnPlugins) {
  const app = createApp(ownPlugins)
  loadWorkbook(app.workbook, snapshot)
  app.workbook.setCurrent('sh_1')
  return app
}

/**
 * Actions name the sheets by id, `sh_1` and `sh_2`, while formulas use the titles A and B. The
 * given parts are spread last, so they may also replace the row and column counts.
 */
function createSnapshot(first: SheetSnapshot, second: SheetSnapshot): WorkbookSnapshot {
  return {
    index: { order: ['sh_1', 'sh_2'], sheets: { sh_1: { title: 'A' }, sh_2: { title: 'B' } } },
    style: { styles: [], fonts: [], fills: [], alignments: [], borders: [], numberFormats: [] },
    sh_1: { rowCount: 20, colCount: 8, ...first },
    sh_2: { rowCount: 5, colCount: 5, ...second },
  }
}

const save = (workbook: Workbook) => new WorkbookSerializer(workbook).getSnapshot()

afterEach(() => document.body.replaceChildren())

it('saves a workbook that was changed, and opens it again', async () => {
  const { workbook, action } = openWorkbook(
    createSnapshot({ cells: { 1: { 0: { v: 2 } } } }, { cells: { 0: { 0: { v: 21 } } } }),
  )
  const range = new SheetRange(0, 0, 3, 1)
  // A3 becomes 2 * 21 = 42, from A2 of this sheet and A1 of the other. The format set next covers
  // A1:B4, hence the text "42.00" below.
  await action.setValues('sh_1', [[2, 0, '=A2*B!A1']], 'edit')
  await action.setFormat('sh_1', range, '0.00')
  await action.mergeCells('sh_1', new SheetRange(5, 0, 6, 1))
  await action.createFilter('sh_1', range)
  await action.createDefinedName('rate', '=B!$A$1')
  const position = { type: 0, top: 10, left: 20, width: 300, height: 200 } as const
  await action.insertChart('sh_1', 'c1', position, { displayRange: 'A1:A3' })
  const saved = save(workbook)
  // The clone keeps the reopened workbook from sharing objects with `saved`, so the comparison
  // below sets two separate snapshots against each other.
  const opened = openWorkbook(structuredClone(saved)).workbook
  expect(opened.getSheetById('sh_1')!.getCellTextDesc(2, 0)?.v).toBe('42.00')
  expect(save(opened)).toEqual(saved)

  const { workbook: later, dataBridge } = createApp()
  // Filled in while loading is under way: at that moment the current sheet is A and the count is
  // 1, as B has not been added yet.
  let first: unknown[] = []
  const loading = await dataBridge.asyncInit(saved, {
    onActiveInit: () => (first = [later.getCurrentSheet()?.getName(), later.getSheetCount()]),
  })
  // There is a chart to draw.
  expect(await loading.processDelayInfo()).toBe(true)
  expect(first).toEqual(['A', 1])
  expect(later.getCurrentSheet()!.getCellTextDesc(2, 0)?.v).toBe('42.00')
})

it('takes what is still to come along with a row that is inserted while the workbook loads', async () => {
  const pos = { type: 1, from: { row: 3, col: 1, rowOffset: 0, colOffset: 0 }, width: 9, height: 9 }
  const drawing = [{ id: 'i', type: 'img', path: 'a.png', pos }]
  const saved = createSnapshot({ drawing }, { cells: { 0: { 0: { v: '=A!A4' } } } })
  const { workbook, dataBridge, action } = createApp()
  let sheetsAtTyping = 0
  // The sheets are counted between the two actions, because the inserted row concerns the other
  // sheet as well and the typed value does not.
  const change = async () => {
    await action.setValues('sh_1', [[0, 0, 'typed']])
    sheetsAtTyping = workbook.getSheetCount()
    await action.applyInsertRowCol('sh_1', 'insert_row', 0, 1, -1)
  }
  // Waits for the changes made inside the callback, not just for `asyncInit`, whose own promise is
  // left alone.
  await new Promise(resolve => {
    void dataBridge.asyncInit(saved, { onActiveInit: () => change().then(resolve) })
  })
  // What is typed doesn't wait.
  expect(sheetsAtTyping).toBe(1)
  const { sh_1, sh_2 } = save(workbook)
  // One row inserted before row 0 moves the anchor from row 3 to 4, and the reference in sheet B
  // from A4 to A5.
  expect(sh_1!.drawing).toMatchObject([{ pos: { from: { row: 4 } } }])
  expect(sh_2!.cells).toEqual({ 0: { 0: { v: '=A!A5' } } })
})

it('changes a workbook whose loading was stopped once all of it is there', async () => {
  const { workbook, dataBridge, action } = createApp()
  const saved = createSnapshot({}, { cells: { 0: { 0: { v: '=A!A4' } } } })
  const loading = await dataBridge.asyncInit(saved, {})
  // Not awaited here, so that the abort comes while this insertion may still be pending.
  const first = action.applyInsertRowCol('sh_1', 'insert_row', 0, 1, -1)
  loading.abort()
  await action.applyInsertRowCol('sh_1', 'insert_row', 0, 1, -1)
  await first
  // Both insertions count, each exactly once: A4 becomes A5, then A6.
  expect(save(workbook).sh_2!.cells).toEqual({ 0: { 0: { v: '=A!A6' } } })
})

it('cuts a link also in the sheets that are still to come', async () => {
  const { workbook, dataBridge, action } = createApp()
  const reading = { cells: { 0: { 0: { v: '=IMPORTRANGE("w","Data!A1")' } } } }
  await dataBridge.asyncInit(createSnapshot({}, reading), {})
  await action.unlinkExternal('w')
  expect(workbook.getSheetById('sh_2')!.getDataAtCell(0, 0)).not.toContain('IMPORTRANGE')
})

it("has an app's own plugin hear of its sheet, and be found by its name", async () => {
  const inserted = vi.fn()
  class RowCounter extends SheetPlugin {
    constructor(sheet: Sheet) {
      super(sheet, 'appRowCounter')
    }

    override enablePlugin(): void {
      // The hook's first argument is passed over; the spy sees the row index and the number of
      // rows, 2 and 3 for the insertion below.
      this.addHook('afterCreateRow', (_, at, count) => inserted(at, count))
    }
  }
  const { workbook, action } = openWorkbook(createSnapshot({}, {}), [RowCounter])
  await action.applyInsertRowCol('sh_1', 'insert_row', 2, 3, -1)
  expect(inserted).toHaveBeenCalledExactlyOnceWith(2, 3)
  expect(workbook.getSheetById('sh_1')!.getPlugin('appRowCounter')).toBeInstanceOf(RowCounter)
})

it("has an app's own plugin take the place of the grid's, and claim presses", async () => {
  const pressed = vi.fn()
  class AppFilters extends GridPlugin {
    /**
     * The same name as the plugin it replaces. It stands after `editingGridPlugins` in the list
     * given to the grid, and the lookup by name then finds this one.
     */
    static override readonly pluginName = 'orliFilter'

    override initHook(): void {
      this.hot.addHook('beforeOnCellMouseDown', (_, event, cell) => {
        pressed(cell, this.getAction())
        // Without this the press would go on to the grid and select the cell at 0, 0 in place of
        // 2, 2.
        disableViewEvent(event)
      })
    }
  }
  const { workbook, uiBridge, action } = openWorkbook(createSnapshot({}, {}))
  const root = document.createElement('div')
  // A fixed place and size make the click at 60, 30 land on the first cell, past the headers.
  root.style.cssText = 'position: fixed; left: 0; top: 0; width: 600px; height: 400px'
  document.body.append(root)
  const grid = new GridInstance(root, [...editingGridPlugins, AppFilters], uiBridge)
  grid.observe({ dataBridge: action.dataBridge, action })
  grid.updateSheet()
  grid.selectCell(2, 2)
  enableEditing(grid, action)
  grid.focusInputField()
  expect(grid.getPlugin('orliFilter')).toBeInstanceOf(AppFilters)
  await userEvent.click(root, { position: { x: 60, y: 30 } })
  expect(pressed).toHaveBeenCalledExactlyOnceWith({ row: 0, col: 0 }, action)
  expect(grid.getSelected()).toEqual([2, 2, 2, 2])

  // Typing goes to the selected cell at 2, 2. `destroyEditor(true)` throws the text away, while
  // the call without an argument stores it, so only "kept" arrives.
  await userEvent.keyboard('dropped')
  await grid.destroyEditor(true)
  await userEvent.keyboard('kept')
  await grid.destroyEditor()
  expect(workbook.getCurrentSheet()!.getDataAtCell(2, 2)).toBe('kept')
  grid.destroy()
})
