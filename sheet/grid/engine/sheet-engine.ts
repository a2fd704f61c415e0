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
import type { TabRecord } from '../panel/tab-record.ts'
import { equipGrid } from './equip-grid.ts'
import { PartLoader } from './part-loader.ts'
import { createViewerFeatures } from './viewer-features.ts'
import {
  destroy,
  findInstance,
  type InstanceKey,
  mountPanel,
  waitForGrid,
} from './viewer-instances.ts'
import { type ViewerOptions, ViewerUIBridge } from './viewer-ui-bridge.ts'

export { prepareFontMetrics as prepareMeasuring } from '#office/text/measuring/font-metrics.ts'
export {
  print,
  scrollOffset,
  setZoom,
  takeKey,
  updateHighlight,
  updateSize,
} from './viewer-commands.ts'
export { destroy, type InstanceKey }

export interface LoadingController {
  /** Undefined for a workbook that can't be shown. */
  readonly key?: InstanceKey
  /** The key, when the whole workbook is there, however often it is called. Rejects with a text for one that can't be shown. */
  next(): Promise<InstanceKey>
  abort(): void
}

/**
 * Shows a workbook in an element. `onReady` is called with its key when its first sheet stands, `onZoom` when the
 * grid was zoomed.
 */
export function init(
  container: HTMLElement,
  snapshot: WorkbookSnapshot,
  options: ViewerOptions,
  onReady: (key: InstanceKey) => void,
  gridOptions: GridOptions = {},
  onZoom?: (factor: number) => void,
): LoadingController {
  const refusal = findRefusal(snapshot)
  if (refusal) return { next: () => Promise.reject(refusal), abort() {} }

  const { parts = new PartLoader(), scripts = { rules: undefined }, whole } = options
  const uiBridge = new ViewerUIBridge(options, {
    onCurrentChanged(sheetId) {
      const panel = findInstance(key)?.panel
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
  const loadAll = async (): Promise<InstanceKey> => {
    if (whole) {
      const content = await whole
      if (!content || !findInstance(key)) return key
      const replacing = openWorkbook(content, uiBridge, features)
      started = replaceWorkbook(key, dataBridge, replacing, content)
    }
    await finishLoading(key, await started, uiBridge)
    return key
  }
  let loaded: Promise<InstanceKey> | undefined
  return {
    key,
    next() {
      loaded ??= loadAll()
      return loaded
    },
    abort() {
      // A start that failed has nothing to end, and `next` tells of it.
      void started.then(
        loading => loading.end(),
        () => {},
      )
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
  onReady: (key: InstanceKey) => void,
  onZoom?: (factor: number) => void,
): Promise<void> {
  const grid = await waitForGrid(key)
  if (!grid) return
  showWorkbook(grid, dataBridge)
  if (onZoom) grid.addHook('afterSetZoomLevel', (_, factor) => onZoom(factor))
  onReady(key)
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

/** Fills the tables that their file left empty. What works them out is loaded only for them. */
async function fillPivotTables(key: InstanceKey): Promise<boolean> {
  const instance = findInstance(key)
  const tables = instance?.workbook.getPivotTableManager()
  if (!(tables instanceof ShownPivotTables) || tables.listUnfilled().length === 0) return false
  const engine = await instance?.parts.load('pivot tables', () => import('./fill-pivot-tables.ts'))
  const workbook = findInstance(key)?.workbook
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
      const instance = findInstance(key)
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
