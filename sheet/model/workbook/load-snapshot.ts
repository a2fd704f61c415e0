import { own } from '#common/own.ts'
import { recalcCrossReferences, recalcUnknownRefs } from '../../formula/depend/cross-references.ts'
import { yieldToEventLoop } from '../../shared/event-loop.ts'
import { runInSlices } from '../../shared/run-in-slices.ts'
import type { Sheet } from '../cells/sheet.ts'
import { alignmentKeysByShort, fontKeysByShort, renameKeys } from '../style/short-keys.ts'
import { SheetCommentStore } from './sheet-comment-store.ts'
import type { SheetSnapshot, StyleSnapshot, WorkbookSnapshot } from './snapshot.ts'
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
  /** Called as soon as that sheet can be shown. */
  readonly onActiveInit?: () => void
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

/** What the first sheet gets only when all others are there, for it may refer to them. */
const delayedSections = ['filter', 'drawing', 'validation', 'cfs'] as const

/** Reads what belongs to the workbook as a whole. */
export function initWorkbookData(workbook: Workbook, snapshot: WorkbookSnapshot): void {
  const { index, define, comment, protection, externals, pivotCaches, pivotTables } = snapshot
  workbook.getStyleManager().init(expandStyleKeys(snapshot.style))
  workbook.getNameManager().init(define)
  workbook.getPivotTableManager().init({ caches: pivotCaches ?? [], tables: pivotTables ?? [] })
  workbook.setCommentStore(SheetCommentStore.fromJSON(comment))
  workbook.getRuleStore().init(protection ?? [])
  workbook.getExternalManager().init(externals)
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
  if (order.length > 1) workbook.getFormulaParser().holdBack()
  const firstId = chooseActiveSheet(snapshot, activeId)
  let active: Sheet | undefined
  let delayed: SheetSnapshot = {}
  if (firstId !== undefined) {
    delayed = takeDelayedSections(getSheetSnapshot(snapshot, firstId))
    active = createSheet(workbook, snapshot, firstId)
    await makeFormulas(active, isWanted)
    if (!isWanted()) return false
    active.notifyDataReady()
    active.notifyPluginsReady()
    workbook.setCurrent(firstId)
    yield { state: loadingState.active }
  }

  const sheets: Sheet[] = []
  for (const id of order.filter(one => one !== firstId)) {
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
  for (const sheet of sheets) {
    await yieldToEventLoop()
    sheet.notifyPluginsReady()
    yield { state: loadingState.step }
  }
  yield { state: loadingState.complete }
  const heldBack = workbook.getFormulaParser().goOn()
  recalcCrossReferences(heldBack, 'reset')
  const isChanged = active ? finishActiveSheet(workbook, active, delayed) : false
  return isChanged || heldBack.length > 0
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
      if (value.state === loadingState.active) onActiveInit?.()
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
      if (runCalculator) workbook.getAsyncCalculator().start()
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
  const sheet = Object.hasOwn(snapshot, id) ? snapshot[id as `sh_${string}`] : undefined
  if (!sheet) throw new Error(`The workbook lists the sheet ${id} but has no cells for it`)
  return sheet
}

function takeDelayedSections(sheet: SheetSnapshot): SheetSnapshot {
  const delayed: SheetSnapshot = {}
  for (const key of delayedSections) {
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
