import { own } from '#common/own.ts'
import { runInSlices } from '#common/waiting/run-in-slices.ts'
import type { Sheet } from '../cells/sheet.ts'
import { missFeature } from '../plugin/start-feature.ts'
import type { WorkbookSnapshot } from './snapshot.ts'
import { getSheetSnapshot } from './snapshot-sheets.ts'
import type { Workbook } from './workbook.ts'

/** What the steps of a loading share */
export interface Loading {
  readonly workbook: Workbook
  readonly snapshot: WorkbookSnapshot
  /** False once nobody wants the workbook any more. The loading ends as soon as a step asks. */
  readonly isWanted: () => boolean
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

/** In slices: a sheet may have a hundred thousand formulas, which take a second. */
export async function makeFormulas(sheet: Sheet, isWanted: () => boolean): Promise<void> {
  if (!sheet.formula) return
  try {
    await runInSlices(sheet.formula.matrix.makeAll(), isWanted)
  } catch (error) {
    missFeature(sheet.getWorkbook(), 'formulas', error)
  }
}
