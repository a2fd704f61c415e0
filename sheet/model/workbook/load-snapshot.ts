import { own } from '#common/own.ts'
import { recalcCrossReferences, recalcUnknownRefs } from '../../formula/depend/cross-references.ts'
import { yieldToEventLoop } from '../../shared/event-loop.ts'
import { runInSlices } from '../../shared/run-in-slices.ts'
import type { Sheet } from '../cells/sheet.ts'
import { alignmentKeysByShort, fontKeysByShort, renameKeys } from '../style/short-keys.ts'
import { laterSections, type SheetSection } from './features.ts'
import type { CellJson, SheetSnapshot, StyleSnapshot, WorkbookSnapshot } from './snapshot.ts'
import type { Workbook } from './workbook.ts'

export const loadingState = {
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
}

/** Reads what belongs to the workbook as a whole. */
export function initWorkbookData(workbook: Workbook, snapshot: WorkbookSnapshot): void {
  const { index, define, pivotCaches, pivotTables } = snapshot
  workbook.getStyleManager().init(expandStyleKeys(snapshot.style))
  workbook.getNameManager().init(define)
  workbook.getPivotTableManager().init({ caches: pivotCaches ?? [], tables: pivotTables ?? [] })
  if (workbook.canChange()) workbook.control.read(snapshot)
  workbook.setMaxIndex(index.maxIndex || 0)
  workbook.setMaxPivotTableIndex(index.maxPivotIndex || 0)
  index.order = [...new Set(index.order)]
}

/**
 * Loads the first visible sheet at once and then the others, one step a turn of the event loop. Takes the
 * snapshot apart while it reads. The result tells whether the end changed what the first sheet shows. Ends
 * early once nobody wants the workbook any more.
 */
export async function* loadSheets(
  workbook: Workbook,
  snapshot: WorkbookSnapshot,
  activeId?: string,
  isWanted = () => true,
): AsyncGenerator<LoadingProgress, boolean, void> {
  initWorkbookData(workbook, snapshot)
  const { order } = snapshot.index
  const firstId = chooseActiveSheet(snapshot, activeId)
  const others = order.filter(one => one !== firstId)
  const sections = findLaterSections(snapshot)
  if (workbook.canCompute() && others.length > 0) workbook.getFormulaParser().holdBack()
  let active: Sheet | undefined
  let delayed: SheetSnapshot = {}
  if (firstId !== undefined) {
    const first = getSheetSnapshot(snapshot, firstId)
    // Files of some programs have no results, and there would be nothing to see.
    if (others.length === 0 && lacksResults(first)) {
      await workbook.loadRest(sections)
      await workbook.loadFunctions()
    }
    delayed = takeDelayedSections(first)
    active = createSheet(workbook, snapshot, firstId)
    if (workbook.canCompute()) await makeFormulas(active, isWanted)
    if (!isWanted()) return false
    active.notifyDataReady()
    active.notifyPluginsReady()
    workbook.setCurrent(firstId)
    yield { state: loadingState.active }
  }

  let hasNewFormulas = false
  if (!workbook.canCompute()) {
    // Without a visible sheet nobody gets to see any of it.
    if (!active) return false
    await workbook.loadRest(sections)
    if (!isWanted()) return false
    workbook.getFormulaParser().holdBack()
    hasNewFormulas = await addFormulas(active, isWanted)
  }
  const sheets: Sheet[] = []
  for (const id of others) {
    await yieldToEventLoop()
    sheets.push(createSheet(workbook, snapshot, id))
    yield { state: loadingState.step }
  }
  for (const sheet of sheets) {
    await yieldToEventLoop()
    await makeFormulas(sheet, isWanted)
    if (!isWanted()) return false
    sheet.notifyDataReady()
    yield { state: loadingState.step }
  }
  if (mayCallFunctions(workbook, sections)) await workbook.loadFunctions()
  for (const sheet of sheets) {
    await yieldToEventLoop()
    sheet.notifyPluginsReady()
    yield { state: loadingState.step }
  }
  yield { state: loadingState.complete }
  const heldBack = workbook.getFormulaParser().goOn()
  recalcCrossReferences(heldBack, 'reset')
  const isChanged = active ? finishActiveSheet(workbook, active, delayed) : false
  return isChanged || hasNewFormulas || heldBack.length > 0
}

export function loadWorkbookAsync(
  workbook: Workbook,
  snapshot: WorkbookSnapshot,
  { activeId, onActiveInit, runCalculator = true, isTop = false }: LoadingOptions = {},
): LoadingHandle {
  let isAborted = false
  const steps = loadSheets(workbook, snapshot, activeId, () => !isAborted)

  const loadAllSheets = async () => {
    for (;;) {
      const { done, value } = await steps.next()
      if (done || isAborted) return
      if (value.state === loadingState.active) await onActiveInit?.()
      if (isAborted) return
      if (value.state === loadingState.complete || isTop) return
    }
  }
  const loaded = loadAllSheets().catch(error => {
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
      return step.value ?? false
    },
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
  if (runCalculator) workbook.getAsyncCalculator().start()
}

/** There may be a hundred thousand, which take a second. */
async function makeFormulas(sheet: Sheet, isWanted: () => boolean): Promise<void> {
  if (sheet.formula) await runInSlices(sheet.formula.makeItems(), isWanted)
}

/** Of a sheet that was drawn without them. Answers whether it has any. */
async function addFormulas(sheet: Sheet, isWanted: () => boolean): Promise<boolean> {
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

function findLaterSections(snapshot: WorkbookSnapshot): ReadonlySet<SheetSection> {
  const isFilled = (content: unknown) =>
    typeof content === 'object' && content !== null && Object.keys(content).length > 0
  const sheets = snapshot.index.order.map(id => findSheetSnapshot(snapshot, id))
  return new Set(laterSections.filter(key => sheets.some(sheet => isFilled(sheet?.[key]))))
}

/** rows, more than a screen shows first */
const firstRows = 100

/** Whether formulas near the top have nothing to show before they are worked out. */
function lacksResults({ cells }: SheetSnapshot): boolean {
  const rows = Object.values(cells ?? {}).slice(0, firstRows)
  // An error that stands in a cell by itself is a formula, too.
  const isUnknown = (cell: CellJson | null) =>
    typeof cell?.v === 'string' && cell.r === undefined && /^=[^#]/.test(cell.v)
  return rows.some(row => Object.values(row ?? {}).some(isUnknown))
}

/** Charts do so by names. */
function mayCallFunctions(workbook: Workbook, sections: ReadonlySet<SheetSection>): boolean {
  return (
    sections.has('cfs') ||
    sections.has('validation') ||
    workbook.getNameManager().list().length > 0 ||
    workbook.listSheets().some(({ formula }) => formula && formula.matrix.getCount() > 0)
  )
}

function findSheetSnapshot(snapshot: WorkbookSnapshot, id: string): SheetSnapshot | undefined {
  return Object.hasOwn(snapshot, id) ? snapshot[id as `sh_${string}`] : undefined
}

function takeDelayedSections(sheet: SheetSnapshot): SheetSnapshot {
  const delayed: SheetSnapshot = {}
  for (const key of laterSections) {
    if (!(key in sheet)) continue
    Object.assign(delayed, { [key]: sheet[key] })
    sheet[key] = null
  }
  return delayed
}

function finishActiveSheet(workbook: Workbook, active: Sheet, delayed: SheetSnapshot): boolean {
  let isChanged = recalcUnknownRefs(workbook, active)
  for (const sheet of workbook.listSheets()) sheet.getHyperlinkModel().recalcUnknownRefs()

  const readers = [
    active.getValidationPlugin(),
    active.getDrawingPlugin(),
    active.getFilterPlugin(),
    active.getCfPlugin(),
  ]
  const shownMore = readers.map(plugin => plugin?.initData(delayed) ?? false)
  if (shownMore.includes(true)) {
    isChanged = true
    // Conditional formats may change fonts, and filters hide rows.
    active.renderCache?.clearAllHeightCache()
  }
  return isChanged
}

function expandStyleKeys(style: StyleSnapshot): StyleSnapshot {
  return {
    ...style,
    fonts: style.fonts.map(font => renameKeys(fontKeysByShort, font)),
    alignments: style.alignments.map(alignment => renameKeys(alignmentKeysByShort, alignment)),
  }
}
