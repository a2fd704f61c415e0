import { own } from '#common/own.ts'
import { yieldToEventLoop } from '#common/waiting/event-loop.ts'
import { runInSlices } from '#common/waiting/run-in-slices.ts'
import type { Sheet } from '../cells/sheet.ts'
import { startPlugin } from '../plugin/sheet-plugin.ts'
import { missFeature, startFeature } from '../plugin/start-feature.ts'
import { alignmentKeysByShort, fontKeysByShort, renameKeys } from '../style/short-keys.ts'
import { recalcCrossReferences, recalcUnknownRefs } from './cross-references.ts'
import { type SheetSection, sheetSections } from './features.ts'
import type { CellJson, SheetSnapshot, StyleSnapshot, WorkbookSnapshot } from './snapshot.ts'
import { StoredLinks } from './stored-links.ts'
import type { Workbook } from './workbook.ts'

const loadingState = {
  /** The first sheet can be shown. */
  active: 0,
  step: 1,
  /** All sheets are there. */
  complete: 2,
} as const

export interface LoadingProgress {
  readonly state: (typeof loadingState)[keyof typeof loadingState]
}

export interface LoadingOptions {
  /** The sheet to show first; else it is the first visible one. */
  readonly activeId?: string
  /** Called as soon as that sheet can be shown. The rest is loaded when this is done. */
  readonly onActiveInit?: () => unknown
  /** Whether formulas that nobody looks at are computed at the end. */
  readonly runCalculator?: boolean
  /** The snapshot has no other sheet than the one to show first. */
  readonly isTop?: boolean
}

export interface LoadingHandle {
  /** Every sheet can be shown from then on. */
  readonly loaded: Promise<void>
  /** Ends the loading at its next step, for good. What was loaded stays. */
  abort(): void
  /** Finishes the loading. Answers whether the first sheet looks different than before. */
  processDelayInfo(): Promise<boolean>
  /** Whether the end of the loading changed cells of the first sheet, not just drawings, which can be drawn alone. */
  hasNewCells(): boolean
}

/** What the end of the loading has changed of the first sheet */
type LateChange = 'cells' | 'drawings' | false

/** Reads what belongs to the workbook as a whole. */
export function initWorkbookData(workbook: Workbook, snapshot: WorkbookSnapshot): void {
  const { index, define, pivotCaches, pivotTables } = snapshot
  workbook.getStyleManager().init(expandStyleKeys(snapshot.style))
  workbook.getNameManager().init(define)
  workbook.fileFormulas = index.fileFormulas
  if (index.fileFormulas) workbook.formulas?.readAsInFiles()
  workbook.getPivotTableManager().init({ caches: pivotCaches ?? [], tables: pivotTables ?? [] })
  if (workbook.canChange()) workbook.control.read(snapshot)
  else workbook.storedLinks = new StoredLinks(snapshot.externals)
  workbook.setMaxIndex(index.maxIndex || 0)
  workbook.setMaxPivotTableIndex(index.maxPivotIndex || 0)
  index.order = [...new Set(index.order)]
}

/**
 * Loads the first visible sheet at once and then the others, one step a turn of the event loop; where its
 * formulas have no results and can't be worked out yet, it is shown last. Takes the snapshot apart while it
 * reads. Ends early once nobody wants the workbook any more. The result tells what the end has changed of the
 * first sheet.
 */
export async function* loadSheets(
  workbook: Workbook,
  snapshot: WorkbookSnapshot,
  activeId?: string,
  isWanted = () => true,
): AsyncGenerator<LoadingProgress, LateChange, void> {
  workbook.isWhole = false
  const lateChange = yield* loadAllSheets(workbook, snapshot, activeId, isWanted)
  workbook.isWhole = isWanted()
  return lateChange
}

async function* loadAllSheets(
  workbook: Workbook,
  snapshot: WorkbookSnapshot,
  activeId: string | undefined,
  isWanted: () => boolean,
): AsyncGenerator<LoadingProgress, LateChange, void> {
  initWorkbookData(workbook, snapshot)
  const firstId = chooseActiveSheet(snapshot, activeId)
  const others = snapshot.index.order.filter(one => one !== firstId)
  const needsFormulas = canUseFormulas(workbook, snapshot)
  const sections = listNeededSections(snapshot, needsFormulas)
  const first =
    firstId === undefined
      ? undefined
      : await openFirstSheet(workbook, snapshot, firstId, others, isWanted)
  if (!isWanted()) return false
  const waitsForAll = first?.waitsForAll ?? false
  if (first && !waitsForAll) {
    workbook.setCurrent(firstId)
    yield { state: loadingState.active }
  }

  const wasComputing = workbook.canCompute()
  // Without a visible sheet nobody gets to see any of it.
  if (!wasComputing && !first) return false
  await Promise.all([needsFormulas && workbook.loadFormulas(), workbook.loadPlugins(sections)])
  if (!isWanted()) return false
  const hasNewFormulas = first && !wasComputing ? await addFormulas(first.sheet, isWanted) : false
  const sheets = yield* addSheets(workbook, snapshot, others, isWanted)
  if (!isWanted()) return false
  const hasFunctions = (needsFormulas || workbook.canCompute()) && (await workbook.loadFunctions())
  yield* startPlugins(workbook, snapshot, sheets, hasFunctions)
  if (!waitsForAll) yield { state: loadingState.complete }
  // Without functions formulas go on showing what the file stores.
  const heldBack = hasFunctions && workbook.canCompute() ? workbook.getFormulaParser().goOn() : []
  startFeature(workbook, 'references', () => recalcCrossReferences(heldBack, 'reset'))
  const change = first ? finishFirstSheet(workbook, first, hasFunctions) : false
  if (!waitsForAll) return hasNewFormulas || heldBack.length > 0 ? 'cells' : change
  workbook.setCurrent(firstId)
  yield { state: loadingState.active }
  yield { state: loadingState.complete }
  return false
}

interface FirstSheet {
  readonly sheet: Sheet
  /** What it gets at the end, as that may refer to all others. */
  readonly delayed: SheetSnapshot
  /** Files of some programs have no results, and there would be nothing to see. */
  readonly waitsForAll: boolean
}

/** Undefined where nobody wants it any more. */
async function openFirstSheet(
  workbook: Workbook,
  snapshot: WorkbookSnapshot,
  id: string,
  others: readonly string[],
  isWanted: () => boolean,
): Promise<FirstSheet | undefined> {
  const first = getSheetSnapshot(snapshot, id)
  const isBlank = !workbook.canCompute() && lacksResults(first)
  const waitsForAll = isBlank && others.every(one => findSheetSnapshot(snapshot, one))
  const plainFormats = workbook.readPlainFormats(first)
  const delayed = takeSections(first, plainFormats ? ['cfs', ...delayedSections] : delayedSections)
  const equipped = loadFirstFeatures(workbook, first, waitsForAll)
  const sheet = createSheet(workbook, snapshot, id)
  sheet.plainFormats = plainFormats
  await equipped
  if (workbook.canCompute()) {
    if (others.length > 0) workbook.getFormulaParser().holdBack()
    await makeFormulas(sheet, isWanted)
  }
  if (!isWanted()) return undefined
  sheet.notifyDataReady()
  sheet.notifyPluginsReady()
  return { sheet, delayed, waitsForAll }
}

/** With their cells and formulas. Their plugins come to them when all are there. */
async function* addSheets(
  workbook: Workbook,
  snapshot: WorkbookSnapshot,
  ids: readonly string[],
  isWanted: () => boolean,
): AsyncGenerator<LoadingProgress, readonly Sheet[], void> {
  const sheets: Sheet[] = []
  for (const id of ids) {
    await yieldToEventLoop()
    sheets.push(createSheet(workbook, snapshot, id))
    yield { state: loadingState.step }
  }
  for (const sheet of sheets) {
    await yieldToEventLoop()
    await makeFormulas(sheet, isWanted)
    if (!isWanted()) break
    sheet.notifyDataReady()
    yield { state: loadingState.step }
  }
  return sheets
}

async function* startPlugins(
  workbook: Workbook,
  snapshot: WorkbookSnapshot,
  sheets: readonly Sheet[],
  hasFunctions: boolean,
): AsyncGenerator<LoadingProgress, void, void> {
  for (const sheet of sheets) {
    // The plugin shows the same.
    if (hasFunctions && sheet.getCfPlugin()) continue
    sheet.plainFormats = workbook.readPlainFormats(getSheetSnapshot(snapshot, sheet.sheetId))
  }
  for (const sheet of sheets) {
    await yieldToEventLoop()
    sheet.notifyPluginsReady()
    yield { state: loadingState.step }
  }
}

export function loadWorkbookAsync(
  workbook: Workbook,
  snapshot: WorkbookSnapshot,
  { activeId, onActiveInit, runCalculator = true, isTop = false }: LoadingOptions = {},
): LoadingHandle {
  let isAborted = false
  let lateChange: LateChange = false
  const steps = loadSheets(workbook, snapshot, activeId, () => !isAborted)

  const loadUntilShown = async () => {
    for (;;) {
      const { done, value } = await steps.next()
      if (done || isAborted) return
      if (value.state === loadingState.active) await onActiveInit?.()
      if (isAborted) return
      if (value.state === loadingState.complete || isTop) return
    }
  }
  const loaded = loadUntilShown().catch(error => {
    // The workbook may be gone by then.
    if (!isAborted) throw error
  })
  // Whoever waits for the end hears of a failure; until then it is no unhandled one.
  loaded.catch(() => {})

  return {
    loaded,
    abort() {
      isAborted = true
    },
    async processDelayInfo() {
      await loaded
      if (isAborted) return false
      let step = await steps.next()
      while (!step.done) step = await steps.next()
      if (runCalculator && workbook.canCompute()) workbook.getAsyncCalculator().start()
      lateChange = step.value ?? false
      return lateChange !== false
    },
    hasNewCells: () => lateChange === 'cells',
  }
}

/** Loads all sheets on the caller's turn. One that has no cells in the snapshot is left out. */
export function loadWorkbook(
  workbook: Workbook,
  snapshot: WorkbookSnapshot,
  { runCalculator = true }: Pick<LoadingOptions, 'runCalculator'> = {},
): void {
  initWorkbookData(workbook, snapshot)
  const ids = snapshot.index.order.filter(id => Object.hasOwn(snapshot, id))
  const sheets = ids.map(id => createSheet(workbook, snapshot, id))
  for (const sheet of sheets) sheet.notifyDataReady()
  for (const sheet of sheets) sheet.notifyPluginsReady()
  // Some lead to sheets that came after theirs.
  for (const sheet of sheets) sheet.getHyperlinkModel().recalcUnknownRefs()
  if (runCalculator && workbook.canCompute()) workbook.getAsyncCalculator().start()
}

/** In slices: a sheet may have a hundred thousand formulas, which take a second. */
async function makeFormulas(sheet: Sheet, isWanted: () => boolean): Promise<void> {
  if (!sheet.formula) return
  try {
    await runInSlices(sheet.formula.makeItems(), isWanted)
  } catch (error) {
    missFeature(sheet.getWorkbook(), 'formulas', error)
  }
}

/** Of a sheet that was drawn without them. Answers whether it has any. */
async function addFormulas(sheet: Sheet, isWanted: () => boolean): Promise<boolean> {
  const workbook = sheet.getWorkbook()
  if (!workbook.canCompute()) return false
  workbook.getFormulaParser().holdBack()
  await makeFormulas(sheet, isWanted)
  const { formula, renderCache } = sheet
  if (!formula || !isWanted()) return false
  // What the cells showed was all that was known of them.
  formula.matrix.each(({ row, col }) => renderCache?.clearCellCache(row, col))
  return formula.matrix.getCount() > 0
}

/** The wanted sheet or, where it is hidden, the nearest visible one, rather before than after it. */
function chooseActiveSheet(
  { index: { order, sheets } }: WorkbookSnapshot,
  activeId: string | undefined,
): string | undefined {
  const isVisible = (id: string) => Object.hasOwn(sheets, id) && !sheets[id]!.hidden
  const start = activeId === undefined ? 0 : Math.max(order.indexOf(activeId), 0)
  return order.slice(0, start + 1).findLast(isVisible) ?? order.slice(start + 1).find(isVisible)
}

function createSheet(workbook: Workbook, snapshot: WorkbookSnapshot, id: string): Sheet {
  const { order, sheets } = snapshot.index
  const tab = own(sheets, id)
  if (!tab) throw new Error(`The workbook lists the sheet ${id} but doesn't describe it`)
  const sheet = workbook.createSheet(
    { sheetId: id, snapshot: getSheetSnapshot(snapshot, id), deferInit: true },
    order.indexOf(id),
    tab,
  )
  if (!sheet) throw new Error(`The workbook has the sheet ${id} already`)
  return sheet
}

function getSheetSnapshot(snapshot: WorkbookSnapshot, id: string): SheetSnapshot {
  const sheet = findSheetSnapshot(snapshot, id)
  if (!sheet) throw new Error(`The workbook lists the sheet ${id} but has no cells for it`)
  return sheet
}

/** Of all sheets. Without formulas the plugin has nothing to add to formats that compare with constants. */
function listNeededSections(
  snapshot: WorkbookSnapshot,
  needsFormulas: boolean,
): readonly SheetSection[] {
  const sheets = snapshot.index.order.map(id => findSheetSnapshot(snapshot, id))
  return listSections(sheets).filter(one => needsFormulas || one !== 'cfs')
}

/** The sections in which any of the sheets has something. */
function listSections(sheets: readonly (SheetSnapshot | undefined)[]): readonly SheetSection[] {
  const isFilled = (content: unknown) =>
    typeof content === 'object' && content !== null && Object.keys(content).length > 0
  return sheetSections.filter(section => sheets.some(sheet => isFilled(sheet?.[section])))
}

/** For cells, or for rules that do more than compare them. Drawings and links follow cells that change. */
function canUseFormulas(workbook: Workbook, snapshot: WorkbookSnapshot): boolean {
  const { needsFormulas = true, order } = snapshot.index
  const computes = (id: string) => {
    const sheet = findSheetSnapshot(snapshot, id)
    return sheet !== undefined && workbook.hasComputingRules(id, sheet)
  }
  return needsFormulas || order.some(computes)
}

/** What people would see change if it came to the first sheet later: colours, and marks of hidden rows. */
async function loadFirstFeatures(
  workbook: Workbook,
  sheet: SheetSnapshot,
  computes: boolean,
): Promise<void> {
  const seen = listSections([sheet]).filter(section => section === 'cfs' || section === 'filter')
  const needsFunctions = computes || seen.includes('cfs')
  await Promise.all([workbook.loadPlugins(seen), needsFunctions && workbook.loadFunctions()])
}

/** rows, more than a screen shows first */
const firstRows = 100

/** Whether most formulas near the top have nothing to show before they are worked out. */
function lacksResults({ cells }: SheetSnapshot): boolean {
  const rows = Object.values(cells ?? {}).slice(0, firstRows)
  const results = rows.flatMap(row =>
    Object.values(row ?? {}).flatMap(cell => (isCalculated(cell) ? [cell?.r] : [])),
  )
  return results.filter(result => result === undefined).length > results.length / 2
}

/** An error that stands in a cell by itself is a formula, too. */
function isCalculated(cell: CellJson | null | undefined): boolean {
  return typeof cell?.v === 'string' && /^=[^#]/.test(cell.v)
}

function findSheetSnapshot(snapshot: WorkbookSnapshot, id: string): SheetSnapshot | undefined {
  return Object.hasOwn(snapshot, id) ? snapshot[id as `sh_${string}`] : undefined
}

/** What comes to the first sheet when it stands, as it may refer to all others. */
const delayedSections = ['validation', 'drawing'] as const satisfies readonly SheetSection[]

function takeSections(sheet: SheetSnapshot, sections: readonly SheetSection[]): SheetSnapshot {
  const taken: SheetSnapshot = {}
  for (const key of sections) {
    if (!(key in sheet)) continue
    Object.assign(taken, { [key]: sheet[key] })
    sheet[key] = null
  }
  return taken
}

function finishFirstSheet(
  workbook: Workbook,
  { sheet, delayed }: FirstSheet,
  hasFunctions: boolean,
): LateChange {
  const isRecalculated =
    startFeature(workbook, 'references', () => recalcUnknownRefs(workbook, sheet)) ?? false
  startFeature(workbook, 'links', () => {
    for (const one of workbook.listSheets()) one.getHyperlinkModel().recalcUnknownRefs()
  })
  const isValidated =
    startPlugin(sheet.getValidationPlugin(), one => one.initData(delayed)) ?? false
  const isDrawn = startPlugin(sheet.getDrawingPlugin(), one => one.initData(delayed))
  startPlugin(sheet.getCfPlugin(), one => one.initData(delayed))
  // Buttons for lists of values leave less room for texts.
  if (isValidated) sheet.renderCache?.clearAllHeightCache()
  // The plugin shows the same.
  if (hasFunctions && sheet.getCfPlugin()) sheet.plainFormats = undefined
  if (isRecalculated || isValidated) return 'cells'
  return isDrawn ? 'drawings' : false
}

function expandStyleKeys(style: StyleSnapshot): StyleSnapshot {
  return {
    ...style,
    fonts: style.fonts.map(font => renameKeys(fontKeysByShort, font)),
    alignments: style.alignments.map(alignment => renameKeys(alignmentKeysByShort, alignment)),
  }
}
