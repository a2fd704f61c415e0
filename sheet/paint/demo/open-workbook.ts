/*
 * Builds a read-only workbook from a snapshot, with pivot tables switched off, and hands over its
 * current sheet once loading has finished.
 */
import { SHEET_PLUGINS } from '../../features/sheet-plugins.ts'
import { Sheet } from '../../model/cells/sheet.ts'
import { editableFeatures } from '../../model/control/editable-features.ts'
import { LocaleHelper } from '../../model/locale/locale-helper.ts'
import { loadWorkbookAsync } from '../../model/workbook/load-snapshot.ts'
import type { WorkbookSnapshot } from '../../model/workbook/snapshot.ts'
import { Workbook } from '../../model/workbook/workbook.ts'

/** Gives the first visible sheet. */
export async function openWorkbook(snapshot: WorkbookSnapshot): Promise<Sheet> {
  const constants = { MAX_CELL_COUNT: 0, PIVOT_TABLE_ENABLED: false }
  const workbook = new Workbook(
    new LocaleHelper(),
    Sheet,
    SHEET_PLUGINS,
    constants,
    false,
    editableFeatures,
  )
  workbook.setReadonly(true)
  // Awaited before the sheet is asked for, so callers get it only after the delayed part of
  // loading is done.
  await loadWorkbookAsync(workbook, snapshot).processDelayInfo()
  return workbook.getCurrentSheet()!
}
