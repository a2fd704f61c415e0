/*
 * Drives the viewer with the real spreadsheet engine in a page, while mocks answer for the worker.
 * `open` lets `parse` answer with a made-up workbook and activates an item for it; the tests then
 * poll the item's state or the tabs, since loading goes on by itself. One handler, one mounted app
 * and the stores serve the whole group, so `beforeEach` closes what the test before left open, and
 * spies on shared objects last until they are restored.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import { Deferred } from '#common/waiting/deferred.ts'
import type { OfficeParseResult } from '#converter/api.ts'
import { dispatchKey, type KeyMap } from '#om/framework/input/key-map.ts'
import { officeWorker } from '#om/office/worker-client.ts'
import { useConfigStore } from '#om/shell/stores/config.ts'
import { pinia } from '#om/shell/stores/pinia.ts'
import { useViewStore } from '#om/shell/stores/view.ts'
import { ItemState } from '#om/shell/types/item-state.ts'
import { createEventBus } from '#om/shell/viewer/event-bus.ts'
import { ViewContext } from '#om/shell/viewer/view-context.ts'
// Loaded with the test, so that files open at once.
import '#sheet/grid/engine/formulas.ts'
import * as engine from '#sheet/grid/engine/sheet-engine.ts'
import '#sheet/grid/grid-plugins.ts'
import { Item, ItemView, ViewHandler } from './module.ts'
import { useMissingPartsStore, xlsxStores } from './stores.ts'

interface Tab {
  readonly title: string
  readonly hidden?: boolean
}

/**
 * Two tabs become `sh_1` and `sh_2`, in that order, with 100 rows and 26 columns and no cells.
 * There is no `content`, so `readWorkbook` takes the payload itself for the snapshot; it also
 * calls `some` on `alignments`, which therefore has to be a list, if an empty one.
 */
function createPayload(...tabs: readonly Tab[]): object {
  const ids = tabs.map((_, at) => `sh_${at + 1}`)
  const sheets = Object.fromEntries(ids.map((id, at) => [id, tabs[at]]))
  const style = { styles: [], fonts: [], fills: [], alignments: [], borders: [], numberFormats: [] }
  const cells = Object.fromEntries(ids.map(id => [id, { rowCount: 100, colCount: 26, cells: {} }]))
  return { index: { order: ids, sheets, schemaVersion: 5 }, style, ...cells }
}

describe('a workbook in the viewer', () => {
  const place = document.createElement('div')
  place.style.cssText = 'position: fixed; inset: 0'
  const app = createApp(ItemView).use(pinia)
  let view: { readonly hotkeyMap: KeyMap }
  const handler = new ViewHandler(new ViewContext(createEventBus()))
  const tabs = () => [...place.querySelectorAll('[role="tab"]')].map(tab => tab.textContent)

  // Spying again on `parse` gives the same spy, so a later call just changes the answer. That must
  // be set before `activate`, which starts the loading.
  const open = (...sheets: readonly Tab[]) => {
    vi.spyOn(officeWorker, 'parse').mockResolvedValue({
      kind: 'xlsx',
      payload: new Blob([JSON.stringify(createPayload(...sheets))]),
    })
    const item = new Item({ id: 1, name: 'a.xlsx', size: 1, blob: new Blob(['a']) })
    handler.activate(item)
    return item
  }
  // Has to be awaited together with its matcher: it asks for the state again until that fits or
  // time runs out.
  const stateOf = (item: InstanceType<typeof Item>) => expect.poll(() => item.getState())

  beforeAll(() => {
    vi.spyOn(officeWorker, 'writeFile').mockResolvedValue()
    vi.spyOn(officeWorker, 'checkEncrypt').mockResolvedValue(true)
    useConfigStore().init({ rootEl: place, hideHeader: true })
    document.body.append(place)
    view = app.mount(place) as unknown as typeof view
    useViewStore().updateSize({ width: 1000, height: 800 })
  })
  beforeEach(() => handler.deactivate())
  afterAll(() => {
    handler.deactivate()
    app.unmount()
    place.remove()
  })

  it('shows the sheets that are not hidden, and has failed when all are', async () => {
    const hidden = { title: 'A', hidden: true }
    await stateOf(open(hidden, { title: 'B' })).toBe(ItemState.SUCCESS)
    expect(tabs()).toEqual(['B'])
    handler.deactivate()
    // With nothing but hidden sheets `onShown` isn't called, so `_switchStatePreview` answers
    // false.
    await stateOf(open(hidden)).toBe(ItemState.FAIL)
  })

  it('is printed once by two calls in a row', async () => {
    await stateOf(open({ title: 'A' })).toBe(ItemState.SUCCESS)
    const printed = vi.spyOn(handler, 'printIFrame').mockResolvedValue(true)
    expect(await Promise.all([handler.print(), handler.print()])).toEqual([true, true])
    expect(printed).toHaveBeenCalledOnce()
    printed.mockRestore()
  })

  it('gives way to the next one, even while it loads', async () => {
    open(...Array.from({ length: 30 }, (_, at) => ({ title: `Old ${at}` })))
    // Asked each millisecond, so that the closing falls between the first sight of the tabs and
    // the end of loading.
    await expect.poll(() => tabs().length, { interval: 1 }).toBe(30)
    handler.deactivate()
    await stateOf(open({ title: 'New' })).toBe(ItemState.SUCCESS)
    expect(tabs()).toEqual(['New'])
  })

  it('shows the top of a large one until the rest is there, or until it is closed', async () => {
    const toJson = (...sheets: readonly Tab[]) =>
      new Blob([JSON.stringify(createPayload(...sheets))])
    const openLarge = () => {
      const whole = new Deferred<OfficeParseResult>()
      const item = open()
      // Replaces the answer that `open` has just set. It comes in time, as `loadPreview` waits for
      // the password check before it asks for the top.
      vi.spyOn(officeWorker, 'parse').mockImplementation(
        async (_type, _path, _password, showTop) => {
          // The top is handed over at once, while the whole stays pending until the test resolves
          // it.
          showTop!(toJson({ title: 'Top' }), 'xlsx')
          return whole.promise
        },
      )
      return { item, whole }
    }
    openLarge()
    await expect.poll(tabs).toEqual(['Top'])
    handler.deactivate()
    expect(tabs()).toEqual([])

    const { item, whole } = openLarge()
    await stateOf(item).toBe(ItemState.PREVIEW)
    await expect.poll(tabs).toEqual(['Top'])
    whole.resolve({ kind: 'xlsx', payload: toJson({ title: 'All' }) })
    await stateOf(item).toBe(ItemState.SUCCESS)
    expect(tabs()).toEqual(['All'])
  })

  it('gives the sheet the first key that is meant for cells, and those after it', async () => {
    await stateOf(open({ title: 'A' })).toBe(ItemState.SUCCESS)
    const press = (key: string, keyCode: number) =>
      dispatchKey(new KeyboardEvent('keydown', { key, keyCode, cancelable: true }), view.hotkeyMap)
    // The map leaves the left arrow alone and takes the down arrow, which leads to the cell below
    // A1.
    expect([press('ArrowLeft', 37), press('ArrowDown', 40)]).toEqual([false, true])
    await expect.poll(() => document.activeElement?.textContent?.trim()).toBe('A2')
  })

  it('follows the zoom of the sheet without asking for it again', async () => {
    await stateOf(open({ title: 'A' })).toBe(ItemState.SUCCESS)
    const askEngine = vi.spyOn(xlsxStores.useComponentStore().component!, 'getSheetApi')
    const turn = { ctrlKey: true, deltaY: 100, bubbles: true, cancelable: true }
    const grid = place.querySelector('.table-wrapper')!
    for (let notch = 0; notch < 2; notch++) grid.dispatchEvent(new WheelEvent('wheel', turn))
    expect(xlsxStores.useZoomableStore().ratio).toBe(0.8)
    // `withEngine` calls `getSheetApi` at once when a sheet is shown, so a ratio sent back would
    // have been noticed by now. `#toldRatio` prevents that, being set while `zoomTo` runs.
    expect(askEngine).not.toHaveBeenCalled()
    askEngine.mockRestore()
  })

  it('takes over the zoom that was asked for while it loaded', async () => {
    const setZoom = vi.spyOn(xlsxStores.useComponentStore().component!, 'getSheetApi')
    // Exports of a module can't be replaced, so the engine is copied with a `setZoom` that records
    // its calls and still does its work. The same copy comes back below.
    setZoom.mockResolvedValue({ ...engine, setZoom: vi.fn(engine.setZoom) })
    const item = open({ title: 'A' }, { title: 'B' })
    await expect.poll(() => tabs().length, { interval: 1 }).toBe(2)
    handler.onZoomIn()
    await stateOf(item).toBe(ItemState.SUCCESS)
    const api = await xlsxStores.useComponentStore().component!.getSheetApi()
    expect(api.setZoom).toHaveBeenCalledWith(expect.any(Number), 1.25)
  })

  it('tells of what is missing in the file that is shown, not in one that was closed', async () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {})
    const init = vi.fn(engine.init)
    const getApi = vi.spyOn(xlsxStores.useComponentStore().component!, 'getSheetApi')
    getApi.mockResolvedValue({ ...engine, init })
    await stateOf(open({ title: 'Old' })).toBe(ItemState.SUCCESS)
    handler.deactivate()
    await stateOf(open({ title: 'New' })).toBe(ItemState.SUCCESS)

    const isTold: boolean[] = []
    // The third argument of `init` holds the workbook's own `parts`. The closed one has to go
    // first: after the shown one fails, `tryAgain` is set and would read true for both.
    for (const [, , { parts }] of init.mock.calls) {
      vi.useFakeTimers({ toFake: ['setTimeout'] })
      const loading = parts!.load('charts', () => Promise.reject(new Error('offline')))
      await vi.advanceTimersByTimeAsync(2000)
      vi.useRealTimers()
      await loading
      isTold.push(useMissingPartsStore().tryAgain !== null)
    }
    expect(isTold).toEqual([false, true])
    getApi.mockRestore()
    log.mockRestore()
  })
})
