import { yieldToEventLoop } from '#common/waiting/event-loop.ts'
import type { Sheet } from '../cells/sheet.ts'
import { startFeature } from '../plugin/start-feature.ts'
import { createSheet, type Loading, makeFormulas } from './create-sheet.ts'
import { recalcCrossReferences } from './cross-references.ts'
import type { SheetSection } from './features.ts'
import {
  addFormulas,
  type FirstSheet,
  finishFirstSheet,
  type LateChange,
  openFirstSheet,
  showsAllFormats,
} from './first-sheet.ts'
import { initWorkbookData } from './init-workbook-data.ts'
import type { WorkbookSnapshot } from './snapshot.ts'
import {
  chooseActiveSheet,
  getSheetSnapshot,
  listNeededSections,
  needsFormulasToShow,
} from './snapshot-sheets.ts'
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
  const lateChange = yield* loadAllSheets({ workbook, snapshot, isWanted }, activeId)
  workbook.isWhole = isWanted()
  return lateChange
}

async function* loadAllSheets(
  loading: Loading,
  activeId: string | undefined,
): AsyncGenerator<LoadingProgress, LateChange, void> {
  const { workbook, snapshot, isWanted } = loading
  initWorkbookData(workbook, snapshot)
  const firstId = chooseActiveSheet(snapshot, activeId)
  const others = snapshot.index.order.filter(one => one !== firstId)
  // Found out at once: the first sheet takes its sections out of the snapshot.
  const formulas = needsFormulasToShow(workbook, snapshot)
  const needs = { formulas, sections: listNeededSections(snapshot, formulas) }
  const first = firstId === undefined ? undefined : await openFirstSheet(loading, firstId, others)
  if (!isWanted()) return false
  // Without a visible sheet nobody gets to see any of it.
  if (!first && !workbook.canCompute()) return false

  if (first?.waitsForAll) {
    const rest = yield* loadRest(loading, others, needs, first.sheet)
    if (!rest) return false
    finishLoading(workbook, first, rest)
    workbook.setCurrent(firstId)
    yield { state: loadingState.active }
    yield { state: loadingState.complete }
    return false
  }
  if (first) {
    workbook.setCurrent(firstId)
    yield { state: loadingState.active }
  }
  const rest = yield* loadRest(loading, others, needs, first?.sheet)
  if (!rest) return false
  yield { state: loadingState.complete }
  return finishLoading(workbook, first, rest)
}

/** What it takes to show all sheets */
interface SheetNeeds {
  readonly formulas: boolean
  readonly sections: readonly SheetSection[]
}

interface LoadedRest {
  /** The first sheet was drawn without its formulas, and has them now. */
  readonly hasNewFormulas: boolean
  /** Without functions formulas go on showing what the file stores. */
  readonly hasFunctions: boolean
}

/** Brings what the sheets need, and all sheets but the first. Undefined where nobody wants them any more. */
async function* loadRest(
  loading: Loading,
  others: readonly string[],
  needs: SheetNeeds,
  first: Sheet | undefined,
): AsyncGenerator<LoadingProgress, LoadedRest | undefined, void> {
  const { workbook, isWanted } = loading
  const wasComputing = workbook.canCompute()
  await Promise.all([
    needs.formulas && workbook.loadFormulas(),
    workbook.loadPlugins(needs.sections),
  ])
  if (!isWanted()) return undefined
  const hasNewFormulas = first && !wasComputing ? await addFormulas(first, isWanted) : false
  const sheets = yield* addSheets(loading, others)
  if (!isWanted()) return undefined
  const mayCompute = needs.formulas || workbook.canCompute()
  const hasFunctions = mayCompute && (await workbook.loadFunctions())
  yield* startPlugins(loading, sheets, hasFunctions)
  return { hasNewFormulas, hasFunctions }
}

/** Gives the first sheet what had to wait until all that it may refer to is there. */
function finishLoading(
  workbook: Workbook,
  first: FirstSheet | undefined,
  { hasNewFormulas, hasFunctions }: LoadedRest,
): LateChange {
  const hasNewResults = hasFunctions && releaseFormulas(workbook)
  const change = first ? finishFirstSheet(workbook, first, hasFunctions) : false
  return hasNewFormulas || hasNewResults ? 'cells' : change
}

/** Evaluates formulas that were held back while sheets were missing. Answers whether there are any. */
function releaseFormulas(workbook: Workbook): boolean {
  const heldBack = workbook.canCompute() ? workbook.getFormulaParser().goOn() : []
  startFeature(workbook, 'references', () => recalcCrossReferences(heldBack, 'reset'))
  return heldBack.length > 0
}

/** Adds the other sheets with their cells and formulas. Plugins start when all sheets are there. */
async function* addSheets(
  { workbook, snapshot, isWanted }: Loading,
  ids: readonly string[],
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
  { workbook, snapshot }: Loading,
  sheets: readonly Sheet[],
  hasFunctions: boolean,
): AsyncGenerator<LoadingProgress, void, void> {
  for (const sheet of sheets) {
    if (showsAllFormats(sheet, hasFunctions)) continue
    sheet.plainFormats = workbook.later?.readPlainFormats(getSheetSnapshot(snapshot, sheet.sheetId))
  }
  for (const sheet of sheets) {
    await yieldToEventLoop()
    sheet.notifyPluginsReady()
    yield { state: loadingState.step }
  }
}
