/*
 * Tests how saved workbooks are loaded: step by step through `loadSheets`, through the handle of
 * `loadWorkbookAsync`, which can stop, resume and end, and in one go with `loadWorkbook`. Small
 * builders make a snapshot, each test loads it into a new workbook, and the outcome is read from
 * the workbook itself or from what `WorkbookSerializer` writes back. Several tests depend on the
 * exact order of steps and promise callbacks, so a change in the loader's awaits can affect them.
 */
import { expect, it, vi } from 'vitest'
import { sleep } from '#common/waiting/sleep.ts'
import { asComputing } from '../../formula/computing.ts'
import { Sheet } from '../cells/sheet.ts'
import { editableFeatures } from '../control/editable-features.ts'
import { LocaleHelper } from '../locale/locale-helper.ts'
import { loadSheets } from './load-sheets.ts'
import { loadWorkbook, loadWorkbookAsync } from './load-snapshot.ts'
import type { SheetSnapshot, SheetTabJson, WorkbookSnapshot } from './snapshot.ts'
import { Workbook } from './workbook.ts'
import { WorkbookSerializer } from './workbook-serializer.ts'

const constants = { MAX_CELL_COUNT: 0, PIVOT_TABLE_ENABLED: false }

function createWorkbook(): Workbook {
  return new Workbook(new LocaleHelper(), Sheet, [], constants, false, editableFeatures)
}

/** A sheet as it is saved, with some members changed. */
function createSheetJson(changes: SheetSnapshot = {}): SheetSnapshot {
  // Lists members even where they are empty, because one test expects a saved sheet to equal this
  // object member for member.
  return {
    cfs: [],
    colCount: 30,
    rowCount: 100,
    rows: {},
    cols: {},
    colSpans: [],
    global: null,
    drawing: [],
    filter: {},
    fixedColumnLeft: 0,
    fixedRowTop: 0,
    mergeCells: [],
    validation: {},
    hyperlinks: [],
    cells: {},
    notes: [],
    ...changes,
  }
}

const styleLists = {
  styles: [
    [0, 1, 1, 1, 1, 1, 0],
    [0, 0, 0, 0, 0, 0, 1],
  ],
  fonts: [{ n: 'Calibri', sz: 11, b: true, c: 'FF0000' }],
  fills: [{ bg: '4472C4' }],
  alignments: [{ h: 'center', v: 'bottom', w: 'wrap' }],
  borders: [{ b: [null, null, '#000000', null] }],
  numberFormats: [{ fc: '#,##0.00' }],
} as unknown as WorkbookSnapshot['style']

function createSnapshot(
  sheets: Record<string, SheetTabJson>,
  contents: Record<string, SheetSnapshot> = {},
): WorkbookSnapshot {
  const order = Object.keys(sheets)
  // Cloned because loading takes the snapshot apart and replaces `index.order`. Without the clone,
  // tests would share changed style lists, and comparing saved data with `styleLists` or `sales`
  // would prove nothing.
  return structuredClone({
    ...Object.fromEntries(order.map(id => [id, contents[id] ?? createSheetJson()])),
    index: { maxIndex: 3, order, schemaVersion: 5, sheets },
    style: styleLists,
  }) as WorkbookSnapshot
}

async function loadAll(workbook: Workbook, snapshot: WorkbookSnapshot, activeId?: string) {
  // The generator is driven by hand because `for await` would drop its return value, which tells
  // what the end of the loading changed on the first sheet.
  const steps = loadSheets(workbook, snapshot, activeId)
  const states: number[] = []
  let step = await steps.next()
  for (; !step.done; step = await steps.next()) states.push(step.value.state)
  return { states, result: step.value }
}

it('loads sheets step by step and saves them as they were', async () => {
  const sales = createSheetJson({
    rows: { 0: { h: 40 }, 3: { hidden: true, s: 0 }, 4: { s: 2, outlineLevel: 1 } },
    colSpans: [
      { start: 1, end: 2, w: 96, s: 1 },
      { start: 4, end: 16384, s: 1 },
    ],
    global: { s: 1, h: 20, w: 64 },
    cells: {
      0: { 0: { s: 1, v: 'Item' }, 2: { v: true } },
      5: {
        1: {
          s: 2,
          v: { t: 'r', v: [{ tx: 'Red ', s: { b: true, c: 'FF0000' } }, { tx: 'apple' }] },
        },
        29: { v: -12.5 },
      },
      7: { 0: {} },
    },
    notes: [{ row: 5, col: 1, text: 'Fresh' }],
    hyperlinks: [{ id: 'l1', row: 0, col: 0, display: 'Item', location: 'Lists!A1:B2' }],
    rightToLeft: true,
  })
  const snapshot = createSnapshot(
    {
      sh_1: { title: 'Hidden', hidden: true },
      sh_2: { title: 'Sales', tabColor: '4472C4' },
      sh_7: { title: 'Lists' },
    },
    { sh_2: sales },
  )
  const comment = {
    id: 'c1',
    author: 4,
    status: 0,
    text: 'Check',
    timestamp: 1,
    lastModified: 2,
    type: 0,
    replies: [],
    row: 1,
    col: 1,
    sheetId: 'sh_2',
    cellText: '12.50',
  }
  const extras = { define: { global: { Prices: 'Sales!$B$2' } }, comment: [comment] }
  const workbook = createWorkbook()
  const { states } = await loadAll(workbook, { ...snapshot, ...structuredClone(extras) })
  // The first sheet gives 0. The two others then take three rounds of one step each, for cells,
  // formulas and plugins, which makes six times 1, and 2 marks the end.
  expect(states).toEqual([0, 1, 1, 1, 1, 1, 1, 2])
  expect(workbook.getCurrentSheet()?.getName()).toBe('Sales')
  expect(workbook.getOrder()).toEqual(['sh_1', 'sh_2', 'sh_7'])
  // The saved location names the sheet by its title, `Lists`, while the link refers to it by the
  // number in `sh_7`. That sheet is loaded after the one that holds the link.
  expect(workbook.getCurrentSheet()?.getCellHyperlinkState(0, 0)).toMatchObject({
    href: '#tid=7&range=A1:B2',
  })

  const serializer = new WorkbookSerializer(workbook)
  const saved = workbook.getWorksheetSnapshotSync(workbook.getCurrentSheet()!)
  expect(JSON.parse(saved)).toEqual(sales)
  // Loading renames the short keys of fonts and alignments, such as `sz`, so this also shows that
  // saving turns them back.
  expect(serializer.getStyle()).toEqual(styleLists)
  expect(serializer.getDefine()).toEqual(extras.define)
  expect(serializer.getComment()).toEqual(extras.comment)
  // Saving states `deleted: false` for each sheet, though the snapshot had no such member.
  expect(serializer.getIndex().sheets).toEqual({
    sh_1: { deleted: false, title: 'Hidden', hidden: true },
    sh_2: { deleted: false, title: 'Sales', tabColor: '4472C4' },
    sh_7: { deleted: false, title: 'Lists' },
  })
})

// Only `sh_2` and `sh_4` are visible. A hidden or unknown `activeId` is no error but leads to a
// visible sheet instead.
it.each([
  { name: 'the wanted sheet', activeId: 'sh_4', current: 'sh_4' },
  { name: 'a visible one before a hidden one', activeId: 'sh_3', current: 'sh_2' },
  { name: 'a visible one after hidden ones', activeId: 'sh_1', current: 'sh_2' },
  { name: 'the first visible one for an unknown sheet', activeId: 'sh_9', current: 'sh_2' },
])('shows $name first', async ({ activeId, current }) => {
  const workbook = createWorkbook()
  const snapshot = createSnapshot({
    sh_1: { title: 'A', hidden: true },
    sh_2: { title: 'B' },
    sh_3: { title: 'C', hidden: true },
    sh_4: { title: 'D' },
  })
  await loadAll(workbook, snapshot, activeId)
  expect(workbook.getCurrentSheet()?.sheetId).toBe(current)
  // The current sheet is loaded ahead of the others, yet the order of tabs must stay as saved.
  expect(workbook.getOrder()).toEqual(['sh_1', 'sh_2', 'sh_3', 'sh_4'])
})

it('loads a workbook of hidden sheets without a current one', async () => {
  const workbook = createWorkbook()
  const snapshot = createSnapshot({ sh_1: { title: 'A', hidden: true } })
  // With no sheet to show, state 0 never comes. The hidden sheet goes through the three rounds
  // like any other, and there is no first sheet that could have changed.
  expect(await loadAll(workbook, snapshot)).toEqual({ states: [1, 1, 1, 2], result: false })
  expect(workbook.getCurrentSheet()).toBeNull()
})

it('can only be saved once all of it is there', async () => {
  const workbook = createWorkbook()
  const snapshot = createSnapshot({ sh_1: { title: 'A' }, sh_2: { title: 'B' } })
  const serializer = new WorkbookSerializer(workbook)
  // A failed expectation inside the callback rejects `loaded`, and `processDelayInfo` passes that
  // on, so it fails the test instead of getting lost.
  const loading = loadWorkbookAsync(workbook, snapshot, {
    onActiveInit: () => expect(() => serializer.getSnapshot()).toThrow('still loading'),
  })
  await loading.processDelayInfo()
  expect(Object.keys(serializer.getSnapshot())).toEqual(expect.arrayContaining(['sh_1', 'sh_2']))
})

it('stops at the next step when it is aborted, and goes on when it is asked to finish', async () => {
  const workbook = createWorkbook()
  const snapshot = createSnapshot({
    sh_1: { title: 'A' },
    sh_2: { title: 'B' },
    sh_3: { title: 'C' },
  })
  // The callback may use `loading` because it first runs after an await, when the constant has
  // been assigned.
  const loading = loadWorkbookAsync(workbook, snapshot, { onActiveInit: () => loading.abort() })
  // Long enough for one sheet too many
  await sleep(50)
  expect(workbook.getSheetCount()).toBeLessThan(3)

  const finished = loading.processDelayInfo()
  // Comes in the same turn as the call before it, so a new stop is set before the waiting loader
  // wakes. Its loop looks at the stop again and goes on waiting; a single check there would let
  // the loading run on.
  loading.abort()
  await sleep(50)
  expect(workbook.getSheetCount()).toBeLessThan(3)
  await loading.processDelayInfo()
  // Both calls of `processDelayInfo` share one promise, so the first caller gets its answer only
  // after the second call has lifted the stop. It is false since nothing on the first sheet
  // changed late.
  expect(await finished).toBe(false)
  expect(new WorkbookSerializer(workbook).getSnapshot().index.order).toHaveLength(3)
})

it('computes nothing for a workbook that is given up while it finishes', async () => {
  const workbook = asComputing(createWorkbook())
  const start = vi.spyOn(workbook.getAsyncCalculator(), 'start')
  const snapshot = createSnapshot({ sh_1: { title: 'A' }, sh_2: { title: 'B' } })
  const loading = loadWorkbookAsync(workbook, snapshot)
  await loading.loaded
  const finished = loading.processDelayInfo()
  // One microtask is just enough for the finishing to pass its first check. `end` then comes in
  // the middle of it, and only the check after the last step keeps the calculator from starting.
  await Promise.resolve()
  loading.end()
  expect(await finished).toBe(false)
  expect(start).not.toHaveBeenCalled()
})

it('shows a cell whose rich text is damaged, and all others', () => {
  // The first cell claims to be rich text but lacks its list of pieces. Loading must not throw
  // over it, and its neighbour must still be read.
  const cells = { 0: { 0: { v: { t: 'r' } }, 1: { v: 5 } } } as unknown as SheetSnapshot['cells']
  const workbook = createWorkbook()
  loadWorkbook(
    workbook,
    createSnapshot({ sh_1: { title: 'A' } }, { sh_1: createSheetJson({ cells }) }),
  )
  expect(workbook.getSheetById('sh_1')!.getDataAtCell(0, 1)).toBe(5)
})

it('loads all at once, but for sheets without cells', () => {
  const snapshot = createSnapshot({
    sh_1: { title: 'A' },
    sh_2: { title: 'B' },
    sh_3: { title: 'C' },
  })
  // The index still lists the sheet, but its contents are gone. `loadWorkbook` filters out such
  // ids before it creates sheets.
  Reflect.deleteProperty(snapshot, 'sh_2')
  const workbook = createWorkbook()
  loadWorkbook(workbook, snapshot, { runCalculator: false })
  expect(workbook.listSheets().map(sheet => sheet.getName())).toEqual(['A', 'C'])
})

it('tells who waits that a sheet is missing', async () => {
  const snapshot = createSnapshot({ sh_1: { title: 'A' }, sh_2: { title: 'B' } })
  Reflect.deleteProperty(snapshot, 'sh_2')
  // The gap that `loadWorkbook` passes over is a failure here. It rejects `loaded`, which stays
  // quiet until `processDelayInfo` waits for it and hands the error to its caller.
  const loading = loadWorkbookAsync(createWorkbook(), snapshot)
  await expect(loading.processDelayInfo()).rejects.toThrow('sh_2')
})

it('leaves out damaged comments and cells that no sheet can have', async () => {
  const workbook = createWorkbook()
  // Column indexes start at 0, so 16384 is one past the last of 16384 columns.
  const cells = { 4294967294: { 0: { v: 1 } }, 149: { 0: { v: 1 }, 16384: { v: 2 } } }
  const snapshot = createSnapshot({ sh_1: { title: 'A' } }, { sh_1: { cells } })
  const place = { row: 0, col: 0, sheetId: 'sh_1' }
  // The first comment lacks a status and is dropped whole. The second stays but loses its
  // incomplete reply, and the third has an object where a list belongs, which reads as no replies.
  const comment = [
    { ...place, id: 'c1' },
    { ...place, id: 'c2', status: 0, replies: [{ id: 'r1' }] },
    { ...place, id: 'c3', status: 0, replies: {} },
  ] as never
  await loadAll(workbook, { ...snapshot, comment })
  // The snapshot states no size. 150 rows just hold row index 149, so neither the huge row nor the
  // column beyond the limit has stretched the sheet.
  expect(workbook.getSheetDimension('sh_1')).toEqual({ rowCount: 150, colCount: 30 })
  expect(workbook.getSheetById('sh_1')!.getDataModel().getRow(149)!.getColLength()).toBe(1)
  expect(workbook.getCommentStore()!.toJSON()).toMatchObject([
    { id: 'c2', replies: [] },
    { id: 'c3', replies: [] },
  ])
})

it('goes on to read formulas as the file means them when its workbook is changed and saved', () => {
  const names = ['made here', 'from a file'].map((title, at) => {
    const snapshot = createSnapshot({ sh_1: { title } })
    const workbook = createWorkbook()
    loadWorkbook(workbook, {
      ...snapshot,
      index: { ...snapshot.index, ...(at === 1 && { fileFormulas: { isDayFirst: true } }) },
    })
    // Loads what the first workbook saves, so `fileFormulas` has to survive the round trip to have
    // an effect here.
    const again = createWorkbook()
    loadWorkbook(again, new WorkbookSerializer(workbook).getSnapshot())
    const { result, error } = asComputing(again)
      .getFormulaParser()
      .exec('SWITCH(2,1,"one",2,"two")', { sheetId: 'sh_1' })
    return result ?? error?.message
  })
  // `SWITCH` compares 2 with 1, then with 2, and gives "two", but only where the index carries
  // `fileFormulas`. Without it the name is unknown and the error's text is returned.
  expect(names).toEqual(['#NAME?', 'two'])
})
