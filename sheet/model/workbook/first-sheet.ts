import type { Sheet } from '../cells/sheet.ts'
import { startPlugin } from '../plugin/sheet-plugin.ts'
import { startFeature } from '../plugin/start-feature.ts'
import { createSheet, type Loading, makeFormulas } from './create-sheet.ts'
import { recalcUnknownLinks, recalcUnknownRefs } from './cross-references.ts'
import type { SheetSection } from './features.ts'
import type { SheetSnapshot } from './snapshot.ts'
import {
  findSheetSnapshot,
  getSheetSnapshot,
  lacksResults,
  listSections,
  takeSections,
} from './snapshot-sheets.ts'
import type { Workbook } from './workbook.ts'

/** What the end of the loading has changed of the first sheet */
export type LateChange = 'cells' | 'drawings' | false

export interface FirstSheet {
  readonly sheet: Sheet
  /** What `delayedSections` of the sheet hold, and its conditional formats where `plainFormats` shows them */
  readonly delayed: SheetSnapshot
  /** The sheet is shown last: its file has no results of formulas, so that there would be nothing to see. */
  readonly waitsForAll: boolean
}

/** Sections that the first sheet only gets at the end, as they may refer to all others */
const delayedSections = ['validation', 'drawing'] as const satisfies readonly SheetSection[]

/** Makes the sheet that people see before the others are there. Undefined where nobody wants it any more. */
export async function openFirstSheet(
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

/** Gives the sheet what had to wait for the others. */
export function finishFirstSheet(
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
export function showsAllFormats(sheet: Sheet, hasFunctions: boolean): boolean {
  return hasFunctions && sheet.getCfPlugin() !== undefined
}

/** Makes the formulas of a sheet that was drawn without them. Answers whether it has any. */
export async function addFormulas(sheet: Sheet, isWanted: () => boolean): Promise<boolean> {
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
