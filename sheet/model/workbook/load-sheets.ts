import { own } from '#common/own.ts'
import { yieldToEventLoop } from '#common/waiting/event-loop.ts'
import { runInSlices } from '#common/waiting/run-in-slices.ts'
import type { Sheet } from '../cells/sheet.ts'
import { startPlugin } from '../plugin/sheet-plugin.ts'
import { missFeature, startFeature } from '../plugin/start-feature.ts'
import { recalcCrossReferences, recalcUnknownLinks, recalcUnknownRefs } from './cross-references.ts'
import type { SheetSection } from './features.ts'
import { initWorkbookData } from './init-workbook-data.ts'
import type { SheetSnapshot, WorkbookSnapshot } from './snapshot.ts'
import {
  chooseActiveSheet,
  findSheetSnapshot,
  getSheetSnapshot,
  lacksResults,
  listNeededSections,
  listSections,
  needsFormulasToShow,
  takeSections,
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

/** What the end of the loading has changed of the first sheet */
export type LateChange = 'cells' | 'drawings' | false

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

/** What the steps of a loading share */
interface Loading {
  readonly workbook: Workbook
  readonly snapshot: WorkbookSnapshot
  /** False once nobody wants the workbook any more. The loading ends as soon as a step asks. */
  readonly isWanted: () => boolean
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

interface FirstSheet {
  readonly sheet: Sheet
  /** What `delayedSections` of the sheet hold, and its conditional formats where `plainFormats` shows them */
  readonly delayed: SheetSnapshot
  /** The sheet is shown last: its file has no results of formulas, so that there would be nothing to see. */
  readonly waitsForAll: boolean
}

/** Sections that the first sheet only gets at the end, as they may refer to all others */
const delayedSections = ['validation', 'drawing'] as const satisfies readonly SheetSection[]

/** Undefined where nobody wants it any more. */
async function openFirstSheet(
  { workbook, snapshot, isWanted }: Loading,
  id: string,
  others: readonly string[],
): Promise<FirstSheet | undefined> {
  const first = getSheetSnapshot(snapshot, id)
  const isBlank = !workbook.canCompute() && lacksResults(first)
  const waitsForAll = isBlank && others.every(one => findSheetSnapshot(snapshot, one))
  const plainFormats = workbook.later?.readPlainFormats(first)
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

/** Makes the formulas of a sheet that was drawn without them. Answers whether it has any. */
async function addFormulas(sheet: Sheet, isWanted: () => boolean): Promise<boolean> {
  const workbook = sheet.getWorkbook()
  if (!workbook.canCompute()) return false
  workbook.getFormulaParser().holdBack()
  await makeFormulas(sheet, isWanted)
  const { formula, renderCache } = sheet
  if (!formula || !isWanted()) return false
  // Their texts were made of the stored results, without the formulas.
  formula.matrix.each(({ row, col }) => renderCache?.clearCellCache(row, col))
  return formula.matrix.getCount() > 0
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

/** In slices: a sheet may have a hundred thousand formulas, which take a second. */
async function makeFormulas(sheet: Sheet, isWanted: () => boolean): Promise<void> {
  if (!sheet.formula) return
  try {
    await runInSlices(sheet.formula.matrix.makeAll(), isWanted)
  } catch (error) {
    missFeature(sheet.getWorkbook(), 'formulas', error)
  }
}

export function createSheet(workbook: Workbook, snapshot: WorkbookSnapshot, id: string): Sheet {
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

function finishFirstSheet(
  workbook: Workbook,
  { sheet, delayed }: FirstSheet,
  hasFunctions: boolean,
): LateChange {
  const isRecalculated =
    startFeature(workbook, 'references', () => recalcUnknownRefs(workbook, sheet)) ?? false
  startFeature(workbook, 'links', () => recalcUnknownLinks(workbook))
  const isValidated =
    startPlugin(sheet.getValidationPlugin(), one => one.initData(delayed)) ?? false
  const isDrawn = startPlugin(sheet.getDrawingPlugin(), one => one.initData(delayed))
  startPlugin(sheet.getCfPlugin(), one => one.initData(delayed))
  // Buttons for lists of values leave less room for texts.
  if (isValidated) sheet.renderCache?.clearAllHeightCache()
  if (showsAllFormats(sheet, hasFunctions)) sheet.plainFormats = undefined
  if (isRecalculated || isValidated) return 'cells'
  return isDrawn ? 'drawings' : false
}

/** Whether the plugin for conditional formats can show them all, so that the sheet needs no `plainFormats`. */
function showsAllFormats(sheet: Sheet, hasFunctions: boolean): boolean {
  return hasFunctions && sheet.getCfPlugin() !== undefined
}
