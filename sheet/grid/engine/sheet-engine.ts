import { type App, createApp, watch } from 'vue'
import { waitForPaint } from '#common/waiting/event-loop.ts'
import { LocalDataBridge } from '../../bridge/local-data-bridge.ts'
import { layoutPlugins } from '../../features/layout-plugins.ts'
import { Sheet } from '../../model/cells/sheet.ts'
import { LocaleHelper } from '../../model/locale/locale-helper.ts'
import { startFeature } from '../../model/plugin/start-feature.ts'
import { BridgeNotifier } from '../../model/workbook/bridge-notifier.ts'
import type { WorkbookFeatures } from '../../model/workbook/features.ts'
import type { LoadingHandle } from '../../model/workbook/load-snapshot.ts'
import type { WorkbookSnapshot } from '../../model/workbook/snapshot.ts'
import { Workbook } from '../../model/workbook/workbook.ts'
import { ShownPivotTables } from '../../pivot/shown/shown-pivot-tables.ts'
import { SheetConstants } from '../../shared/constants.ts'
import { listWholeAxes } from '../clipboard/cut-to-used.ts'
import type { GridInstance } from '../grid-instance.ts'
import type { GridOptions } from '../grid-options.ts'
import { HotPanel, type HotPanelInstance } from '../panel/hot-panel.tsx'
import type { TabRecord } from '../panel/tab-record.ts'
import type { RawHighlight } from '../plugins/highlight-items.ts'
import { PartLoader } from './part-loader.ts'
import { createViewerFeatures } from './viewer-features.ts'
import { type ViewerOptions, ViewerUIBridge } from './viewer-ui-bridge.ts'

export { prepareFontMetrics as prepareMeasuring } from '#office/text/measuring/font-metrics.ts'

/** Names a workbook that is shown. Never used twice. */
export type InstanceKey = number & { readonly __instance?: true }

export interface LoadingController {
  /** Undefined for a workbook that can't be shown. */
  readonly key?: InstanceKey
  /** The key, when the whole workbook is there. Rejects with a text for one that can't be shown. */
  next(): Promise<InstanceKey>
  abort(): void
}

interface ViewerInstance {
  readonly app: App
  readonly panel: HotPanelInstance
  readonly element: HTMLElement
  readonly parts: PartLoader
  workbook: Workbook
  /** Each ends somebody's wait for the grid. All are called when the instance goes. */
  readonly waits: Set<() => void>
}

const viewerInstances = new Map<InstanceKey, ViewerInstance>()
let instanceCount = 0

/**
 * Shows a workbook in an element. `onReady` is called when its first sheet stands, `onZoom` when the grid
 * was zoomed.
 */
export function init(
  container: HTMLElement,
  snapshot: WorkbookSnapshot,
  options: ViewerOptions,
  onReady: () => void,
  gridOptions: GridOptions = {},
  onZoom?: (factor: number) => void,
): LoadingController {
  const refusal = findRefusal(snapshot)
  if (refusal) return { next: () => Promise.reject(refusal), abort() {} }

  const { parts = new PartLoader(), scripts = { rules: undefined }, whole } = options
  const uiBridge = new ViewerUIBridge(options, {
    onCurrentChanged(sheetId) {
      const panel = viewerInstances.get(key)?.panel
      // Somebody may wait for another sheet while the first one is shown.
      panel?.updateActiveId(panel.hot?.getDataBridge()?.getWantedSheet() ?? sheetId)
    },
  })
  if (whole) uiBridge.startWithTop()
  const features = createViewerFeatures(parts, scripts)
  const dataBridge = openWorkbook(snapshot, uiBridge, features)
  const key = mountPanel(container, dataBridge.getWorkbook(), parts, {
    tabs: listTabs(snapshot),
    uiBridge,
    hotOptions: gridOptions,
  })
  let started: Promise<LoadingHandle> = dataBridge.asyncInit(snapshot, {
    onActiveInit: () => showFirstSheet(key, dataBridge, onReady, onZoom),
    isTop: whole !== undefined,
  })
  return {
    key,
    async next() {
      if (whole) {
        const content = await whole
        if (!content || !viewerInstances.has(key)) return key
        const replacing = openWorkbook(content, uiBridge, features)
        started = replaceWorkbook(key, dataBridge, replacing, content)
      }
      await finishLoading(key, await started, uiBridge)
      return key
    },
    abort() {
      void started.then(loading => loading.abort())
      destroy(key)
    },
  }
}

function openWorkbook(
  snapshot: WorkbookSnapshot,
  uiBridge: ViewerUIBridge,
  features: WorkbookFeatures<Workbook>,
): LocalDataBridge {
  const locale = new LocaleHelper(snapshot.locale, snapshot.locale_info)
  const constants = { MAX_CELL_COUNT: 0, PIVOT_TABLE_ENABLED: false }
  const workbook = new Workbook(locale, Sheet, layoutPlugins, constants, false, features)
  const dataBridge = new LocalDataBridge(workbook)
  workbook.setNotifier(new BridgeNotifier(dataBridge, uiBridge))
  workbook.setReadonly(true)
  // In this mode sheets have no filter buttons and take no pastes.
  workbook.setEditorMode(Workbook.EDITOR_MODE.HISTORY)
  return dataBridge
}

async function showFirstSheet(
  key: InstanceKey,
  dataBridge: LocalDataBridge,
  onReady: () => void,
  onZoom?: (factor: number) => void,
): Promise<void> {
  const grid = await waitForGrid(key)
  if (!grid) return
  showWorkbook(grid, dataBridge)
  if (onZoom) grid.addHook('afterSetZoomLevel', (_, factor) => onZoom(factor))
  onReady()
  await waitForPaint()
  void equipGrid(key)
}

/** Adds what the first sheet could be shown without. */
async function finishLoading(
  key: InstanceKey,
  loading: LoadingHandle,
  uiBridge: ViewerUIBridge,
): Promise<void> {
  await loading.processDelayInfo()
  const isFilled = await fillPivotTables(key)
  uiBridge.endLoading()
  const grid = await equipGrid(key)
  if (loading.hasNewCells() || isFilled) grid?.render()
  else grid?.renderOverlays()
  await grid?.getPlugin('orliHighlight')?.scrollToAwaited()
}

/**
 * Adds the plugins that the first cells are shown without, such as drawings and printing. Where they can't be loaded, the
 * cells still stand.
 */
async function equipGrid(key: InstanceKey): Promise<GridInstance | undefined> {
  const parts = viewerInstances.get(key)?.parts
  const loaded = await parts?.load('tools', () => import('../grid-plugins.ts'))
  const grid = await waitForGrid(key)
  if (!grid || !loaded || grid.getPlugin('orliPrint')) return grid
  const { workbook } = viewerInstances.get(key)!
  for (const Plugin of loaded.GRID_PLUGINS) {
    startFeature(workbook, Plugin.pluginName, () => grid.addPlugins([Plugin]))
  }
  // Somebody may have gone to a sheet with pictures by then.
  grid.renderOverlays()
  return grid
}

/** Fills the tables that their file left empty. What works them out is loaded only for them. */
async function fillPivotTables(key: InstanceKey): Promise<boolean> {
  const instance = viewerInstances.get(key)
  const tables = instance?.workbook.getPivotTableManager()
  if (!(tables instanceof ShownPivotTables) || tables.listUnfilled().length === 0) return false
  const engine = await instance?.parts.load('pivot tables', () => import('./fill-pivot-tables.ts'))
  const workbook = viewerInstances.get(key)?.workbook
  if (!workbook || !engine) return false
  const fill = () => engine.fillPivotTables(workbook, tables)
  return startFeature(workbook, 'pivot tables', fill) ?? false
}

function showWorkbook(grid: GridInstance, dataBridge: LocalDataBridge): void {
  const workbook = dataBridge.getWorkbook()
  // Before the first frame, which leaves slow formulas to it.
  if (workbook.canCompute()) void workbook.getAsyncCalculator().start()
  grid.observe({ dataBridge })
  grid.updateSheet()
}

/** The grid goes over to the new workbook when that has its first sheet, and stays where it is. */
function replaceWorkbook(
  key: InstanceKey,
  former: LocalDataBridge,
  dataBridge: LocalDataBridge,
  snapshot: WorkbookSnapshot,
): Promise<LoadingHandle> {
  const tabs = listTabs(snapshot)
  return dataBridge.asyncInit(snapshot, {
    onActiveInit() {
      const instance = viewerInstances.get(key)
      const grid = instance?.panel.hot
      if (!instance || !grid) return
      extendSelection(grid, former.getWorkbook(), dataBridge.getWorkbook())
      showWorkbook(grid, dataBridge)
      instance.panel.updateTabs(tabs)
      instance.workbook = dataBridge.getWorkbook()
      former.getWorkbook().destroy()
      const wanted = former.getWantedSheet()
      if (wanted !== undefined) void dataBridge.setCurrent(wanted)
    },
  })
}

/** Who has selected whole columns, or all, gets the rows that the top lacked. */
function extendSelection(grid: GridInstance, top: Workbook, whole: Workbook): void {
  const [shown, sheet] = [top.getCurrentSheet(), whole.getCurrentSheet()]
  if (!shown || shown.sheetId !== sheet?.sheetId) return
  for (const { cellRange } of grid.selections.multiSelections.getAll()) {
    if (!cellRange) continue
    for (const axis of listWholeAxes(shown, cellRange)) {
      const end = cellRange.from[axis] > cellRange.to[axis] ? cellRange.from : cellRange.to
      end[axis] = sheet.countLines(axis) - 1
    }
  }
}

export function destroy(key: InstanceKey): void {
  const instance = viewerInstances.get(key)
  if (!instance) return
  viewerInstances.delete(key)
  for (const end of instance.waits) end()
  instance.app.unmount()
  instance.element.remove()
  instance.workbook.destroy()
}

export async function setZoom(key: InstanceKey, factor: number): Promise<void> {
  const grid = await waitForGrid(key)
  grid?.setZoomLevel(factor)
}

/** Does nothing, as the grid follows the size of its element by itself. Hosts may call it all the same. */
export async function updateSize(_key: InstanceKey): Promise<void> {}

/** px to the right and down, also in a sheet that runs from right to left */
export async function scrollOffset(key: InstanceKey, dx: number, dy: number): Promise<void> {
  const view = (await waitForGrid(key))?.view
  view?.scrollOffset(view.reverseIfRtl(dx), dy)
}

/** Has the grid answer a key that was pressed outside it, and those that follow. */
export async function takeKey(key: InstanceKey, event: KeyboardEvent): Promise<void> {
  const grid = await waitForGrid(key)
  grid?.takeKey(event)
}

/** px: A4 on its side, within margins of 15 mm */
const printedPage = { width: 1009, height: 680 }

/** Fills a frame with the pages of all sheets. The owner of the frame prints it. */
export async function print(
  key: InstanceKey,
  title: string,
  frame: HTMLIFrameElement,
): Promise<void> {
  const grid = await equipGrid(key)
  const plugin = grid?.getPlugin('orliPrint')
  if (grid && !plugin) throw new Error("What prints sheets can't be loaded")
  const page = { ...printedPage, showGrid: true }
  await plugin?.renderToIframe(frame, title, page, {
    printRange: 'all_sheet',
    orientation: 'landscape',
  })
}

/** Marks these places and no others, and brings the first one into view. */
export async function updateHighlight(
  key: InstanceKey,
  highlights: readonly RawHighlight[],
  options?: { readonly skipScroll?: boolean },
): Promise<void> {
  const grid = await waitForGrid(key)
  const plugin = grid?.getPlugin('orliHighlight')
  await plugin?.updateHighlight(highlights, options)
}

function findRefusal({ index }: WorkbookSnapshot): 'WRONG_FORMAT' | 'SCHEMA_VERSION' | undefined {
  if (!index?.order?.length) return 'WRONG_FORMAT'
  const isOld =
    (index.schemaVersion ?? SheetConstants.SCHEMA_VERSION) < SheetConstants.SCHEMA_VERSION
  return isOld ? 'SCHEMA_VERSION' : undefined
}

/** In the order of the file; a hidden sheet has none. */
function listTabs({ index: { order, sheets } }: WorkbookSnapshot): TabRecord[] {
  return order.flatMap(sheetId => {
    const sheet = Object.hasOwn(sheets, sheetId) ? sheets[sheetId] : undefined
    if (!sheet || sheet.hidden) return []
    return { sheetId, title: sheet.title, color: sheet.tabColor ?? '' }
  })
}

function mountPanel(
  container: HTMLElement,
  workbook: Workbook,
  parts: PartLoader,
  props: { tabs: TabRecord[]; uiBridge: ViewerUIBridge; hotOptions: GridOptions },
): InstanceKey {
  const element = document.createElement('div')
  element.style.height = '100%'
  container.append(element)
  const app = createApp(HotPanel, props)
  const panel = app.mount(element) as unknown as HotPanelInstance
  const key = ++instanceCount
  viewerInstances.set(key, { app, panel, element, parts, workbook, waits: new Set() })
  return key
}

/** Undefined for an instance that is gone, or goes while one waits. */
async function waitForGrid(key: InstanceKey): Promise<GridInstance | undefined> {
  const instance = viewerInstances.get(key)
  if (!instance) return undefined
  const { panel, waits } = instance
  if (panel.hot) return panel.hot
  await new Promise<void>(resolve => {
    const end = (): void => {
      stop()
      waits.delete(end)
      resolve()
    }
    const stop = watch(
      () => panel.hot,
      grid => grid && end(),
    )
    waits.add(end)
  })
  return viewerInstances.get(key)?.panel.hot ?? undefined
}
