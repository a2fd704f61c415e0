/*
 * Builds workbooks in memory from plain sheet snapshots, each with its own locale and the editable
 * features. The single-sheet helper goes through the same path with one title.
 */
import { Sheet } from '../../cells/sheet.ts'
import { editableFeatures } from '../../control/editable-features.ts'
import { LocaleHelper } from '../../locale/locale-helper.ts'
import type { SheetPluginClass } from '../../plugin/sheet-plugin.ts'
import type { PivotTables } from '../features.ts'
import type { SheetSnapshot } from '../snapshot.ts'
import { Workbook } from '../workbook.ts'

export interface WorkbookSettings {
  readonly plugins?: readonly SheetPluginClass[]
  readonly maxCellCount?: number
  /** Only with them can pivot tables be changed. */
  readonly createPivotTables?: (workbook: Workbook) => PivotTables
}

/** A workbook with a sheet for each title; the ids are "sh_1" and so on. */
export function createWorkbook(
  sheets: Readonly<Record<string, SheetSnapshot>> = {},
  { plugins = [], maxCellCount = 0, createPivotTables }: WorkbookSettings = {},
): Workbook {
  // The flag follows from whether `createPivotTables` was given, so it agrees with the features
  // passed below.
  const constants = {
    MAX_CELL_COUNT: maxCellCount,
    PIVOT_TABLE_ENABLED: createPivotTables !== undefined,
  }
  const locale = new LocaleHelper()
  const workbook = new Workbook(locale, Sheet, plugins, constants, false, {
    ...editableFeatures,
    ...(createPivotTables && { createPivotTables }),
  })
  // The outer `entries()` counts from 0, so the second title gets position 1 and the id "sh_2".
  // Titles that are whole numbers, such as "7", come first in ascending order, wherever they were
  // written.
  for (const [position, [title, snapshot]] of Object.entries(sheets).entries()) {
    workbook.createSheet({ sheetId: `sh_${position + 1}`, snapshot }, position, { title })
  }
  return workbook
}

export function createSheet(
  snapshot: SheetSnapshot = {},
  plugins: readonly SheetPluginClass[] = [],
): Sheet {
  // The only title has position 0, hence the id "sh_1".
  return createWorkbook({ Sheet1: snapshot }, { plugins }).getSheetById('sh_1')!
}
