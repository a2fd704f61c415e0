/*
 * Runs `init` and the viewer's commands in a real page and checks what a person would find there:
 * tabs, the current sheet, marks, charts and copied text. `createSnapshot` makes the workbooks.
 * Tests of a finished workbook go through `open`, which waits for all of it. Tests of what happens
 * during loading call `init` themselves and step in from `onReady`, or hold back `whole`. They
 * share one element on the page, so a key goes into `keys` and is destroyed after its test, before
 * another workbook moves in.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { sendClipboardEvent } from '#common/testing/clipboard-event.ts'
import { Deferred } from '#common/waiting/deferred.ts'
import { sleep } from '#common/waiting/sleep.ts'
import type { SheetTabJson, WorkbookSnapshot } from '../../model/workbook/snapshot.ts'
import { Workbook } from '../../model/workbook/workbook.ts'
import {
  destroy,
  type InstanceKey,
  init,
  scrollOffset,
  setZoom,
  takeKey,
  updateHighlight,
} from './sheet-engine.ts'

const place = document.createElement('div')
place.style.cssText = 'position: fixed; left: 0; top: 0; width: 600px; height: 400px'
document.body.append(place)

const keys: InstanceKey[] = []
afterEach(() => {
  // `splice(0)` empties the list, so that no later hook sees these keys again. Some were already
  // destroyed by their test, which `destroy` has to bear.
  for (const key of keys.splice(0)) destroy(key)
})

/**
 * `index` is spread last and so overrides what is made here. Two tabs give the order `sh_1`,
 * `sh_2`, each with 100 rows, 26 columns and no cells.
 */
function createSnapshot(tabs: readonly SheetTabJson[], index: object = {}): WorkbookSnapshot {
  const ids = tabs.map((_, at) => `sh_${at + 1}`)
  return {
    index: {
      maxIndex: ids.length,
      schemaVersion: 5,
      order: ids,
      sheets: Object.fromEntries(ids.map((id, at) => [id, tabs[at]])),
      ...index,
    },
    style: { styles: [], fonts: [], fills: [], alignments: [], borders: [], numberFormats: [] },
    ...Object.fromEntries(ids.map(id => [id, { rowCount: 100, colCount: 26, cells: {} }])),
  } as unknown as WorkbookSnapshot
}

const titles = (count: number) =>
  Array.from({ length: count }, (_, at) => ({ title: `T${at + 1}` }))
const tabTitles = () => [...place.querySelectorAll('[role="tab"]')].map(tab => tab.textContent)
const activeTab = () => place.querySelector('[aria-selected="true"]')?.textContent
const press = (title: string) =>
  [...place.querySelectorAll('[role="tab"]')]
    .find(tab => tab.textContent === title)!
    .dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true }))

/**
 * The spy sits on the prototype and calls through, so it also sees a workbook that replaces
 * another during a test.
 */
const setCurrent = vi.spyOn(Workbook.prototype, 'setCurrent')
const shownSheet = () => setCurrent.mock.lastCall?.[0]

async function open(snapshot: WorkbookSnapshot, onZoom?: (factor: number) => void) {
  const key = await init(place, snapshot, {}, () => {}, {}, onZoom).next()
  keys.push(key)
  return key
}

it.each([
  ['no sheets', { order: [] }, 'WRONG_FORMAT'],
  ['an older form', { schemaVersion: 4 }, 'SCHEMA_VERSION'],
])('refuses a workbook with %s', async (_, index, reason) => {
  // `init` refuses before it mounts anything, so the element stays empty, and `next` rejects with
  // the bare text instead of an `Error`.
  const loading = init(place, createSnapshot(titles(1), index), {}, () => {})
  await expect(loading.next()).rejects.toBe(reason)
  expect(place.childElementCount).toBe(0)
})

it('gives every workbook a key of its own, and tabs to the sheets that show', async () => {
  const first = await open(createSnapshot(titles(1)))
  destroy(first)
  const tabs = [{ title: 'A' }, { title: 'B', hidden: true }, { title: 'C' }]
  expect(await open(createSnapshot(tabs))).toBe(first + 1)
  expect([tabTitles(), activeTab()]).toEqual([['A', 'C'], 'A'])
})

it('draws charts in a workbook without formulas', async () => {
  const pos = { type: 0, top: 20, left: 20, width: 200, height: 120 }
  const chartObj = { displayRange: 'A1:B2' }
  const snapshot = createSnapshot(titles(1), { needsFormulas: false })
  Object.assign(snapshot.sh_1!, {
    cells: { 0: { 1: { v: 'Sold' } }, 1: { 0: { v: 'Beans' }, 1: { v: 5 } } },
    drawing: [{ id: 'c', type: 'chart', pos, chartObj }],
  })
  await open(snapshot)
  const chart = () => place.querySelector('.orli-o-sh-chart-overlay canvas')
  await expect.poll(chart).toBeTruthy()
})

it('opens a sheet whose tab was pressed before it was there', async () => {
  // Tabs come from the index alone, so T12 can be pressed when no more than the first sheet is
  // sure to be there.
  const loading = init(place, createSnapshot(titles(12)), {}, () => press('T12'))
  keys.push(await loading.next())
  await expect.poll(shownSheet).toBe('sh_12')
})

it('shows a marked cell whose sheet was not there yet', async () => {
  const mark = { type: 'sheet_note', sheetId: 'sh_2', row: 90, col: 0 }
  // `showFirstSheet` awaits the grid before it calls back, so `init` has returned and `loading` is
  // set by then.
  const loading = init(place, createSnapshot(titles(2)), {}, () => {
    void updateHighlight(loading.key!, [mark])
  })
  keys.push(await loading.next())
  // `finishLoading` awaits the scroll to the mark, so the sheet has changed when `next` resolves
  // and needs no polling.
  expect(shownSheet()).toBe('sh_2')
  await expect.poll(() => place.querySelector('.orli-o-sh-cell-highlight')).toBeTruthy()
})

it('tells of every zoom once, and does nothing for the zoom that it has', async () => {
  const onZoom = vi.fn()
  const key = await open(createSnapshot(titles(1)), onZoom)
  // Factors are rounded to two places and capped at 5: 1.234 becomes 1.23, the 1.23 after it
  // changes nothing, and 7 becomes 5.
  for (const factor of [1.234, 1.23, 7]) await setZoom(key, factor)
  expect(onZoom.mock.calls).toEqual([[1.23], [5]])
})

it('goes over from the top of a workbook to all of it, and to the sheet that was asked for', async () => {
  const top: Partial<WorkbookSnapshot> = createSnapshot(titles(2))
  // The index still lists the second sheet, so it has a tab but no content until `whole` arrives.
  delete top.sh_2
  const whole = new Deferred<WorkbookSnapshot>()
  const press2 = () => press('T2')
  const loading = init(place, top as WorkbookSnapshot, { whole: whole.promise }, press2)
  const end = loading.next()
  // The tab that was pressed has its mark at once.
  await expect.poll(activeTab).toBe('T2')
  expect(shownSheet()).toBe('sh_1')
  whole.resolve(createSnapshot(titles(2)))
  keys.push(await end)
  // `replaceWorkbook` starts the change of sheet without waiting for it, so `next` may resolve
  // earlier.
  await expect.poll(shownSheet).toBe('sh_2')
  expect(activeTab()).toBe('T2')
})

it('copies of a workbook that is still loading what is there, and the rest as soon as it can', async () => {
  const whole = new Deferred<WorkbookSnapshot>()
  const shown = new Deferred<unknown>()
  const createRows = (count: number) => {
    // Row n, counted from 0, holds the number n in its first column. With 2 filled rows the sheet
    // still claims 9, so a selection can reach rows whose cells haven't come.
    const cells = Array.from({ length: count }, (_, row) => [row, { 0: { v: row } }])
    const sh_1 = { rowCount: Math.max(count, 9), cells: Object.fromEntries(cells) }
    return { ...createSnapshot(titles(1)), sh_1 } as unknown as WorkbookSnapshot
  }
  const loading = init(place, createRows(2), { whole: whole.promise }, shown.resolve)
  const end = loading.next()
  await shown.promise
  const copied: string[] = []
  const copy = () => {
    copied.push(sendClipboardEvent('copy', document).getData('text/plain'))
    return true
  }
  vi.spyOn(navigator.clipboard, 'write').mockImplementation(async ([item]) => {
    await item!.getType('text/plain')
  })
  // A copy that the code starts by itself, once the rows are there, ends up in `copied` like those
  // of the test.
  vi.spyOn(document, 'execCommand').mockImplementation(copy)

  const press = (key: string) =>
    takeKey(loading.key!, new KeyboardEvent('keydown', { key, shiftKey: true }))
  await press('ArrowDown')
  copy()
  expect(copied).toEqual(['0\n1'])
  await press('ArrowDown')
  copy()
  // The selection is now A1:A3, and the third row isn't there yet. The event gets no text, and the
  // copy is owed.
  expect(copied.at(-1)).toBe('')
  await takeKey(loading.key!, new KeyboardEvent('keydown', { key: 'a', ctrlKey: true }))
  whole.resolve(createRows(12))
  keys.push(await end)
  // The owed copy keeps the range that it was asked for, though everything has been selected
  // since.
  await expect.poll(() => copied.at(-1)).toBe('0\n1\n2')
  // All is still selected, with the rows that have come.
  copy()
  expect(copied.at(-1)!.split('\n')).toHaveLength(12)
  // This takes the spy off `setCurrent` too, so a test that uses `shownSheet` has to stand above
  // this one.
  vi.restoreAllMocks()
})

describe('a workbook that is closed', () => {
  it('while it loads stops loading, and keeps nobody waiting', async () => {
    const onReady = vi.fn()
    // Enough sheets that reading is still under way when `abort` comes.
    const snapshot = createSnapshot(titles(30))
    const loading = init(place, snapshot, {}, onReady)
    const end = loading.next()
    await sleep(0)
    loading.abort()
    const key = await end
    expect(place.childElementCount).toBe(0)
    // What was read is taken out of the snapshot.
    expect(snapshot).toHaveProperty('sh_30.cells')
    // These find no grid any more. They must resolve all the same, or a host that awaits them
    // would hang.
    await Promise.all([setZoom(key, 2), scrollOffset(key, 0, 100)])
  })
})
