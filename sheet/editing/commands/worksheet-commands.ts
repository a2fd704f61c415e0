import type { PivotTableCopies } from '../../model/control/workbook/copy-pivot-table.ts'
import type { CrossRestoreData } from '../../model/plugin/restore-data.ts'
import type { SheetTabJson, WorksheetContent } from '../../model/workbook/snapshot.ts'
import type { PivotCacheJson, PivotTableJson } from '../../pivot/pivot-json.ts'
import type { CommandRecord } from './command-record.ts'

/*
 * The sheets themselves. Functions with "Server" in their names make requests. The answer brings the id and the title
 * for the record that then runs here, which the others make.
 */

export function createCreateWorksheetCommand(
  id: string,
  pos: number,
  title: string,
  tabColor?: string,
  content?: WorksheetContent,
): CommandRecord {
  return { cmd: 'worksheet.create', id, pos, title, tabColor, content }
}

export function createServerCreateWorksheetCommand(pos: number, titleTpl: string): CommandRecord {
  return { cmd: 'worksheet.create', pos, titleTpl }
}

export function createServerCreatePivotWorksheetCommand(
  pos: number,
  titleTpl: string,
  cacheJson: PivotCacheJson,
  tableJson: PivotTableJson,
): CommandRecord {
  return { cmd: 'worksheet.create_pivot_table', pos, titleTpl, cacheJson, tableJson }
}

export function createServerCreateWithData(
  titleTpl: string,
  content: WorksheetContent,
  pos: number,
  tabColor?: string,
): CommandRecord {
  return { cmd: 'worksheet.create_with_data', titleTpl, content, pos, tabColor }
}

export function createDupWorksheetCommand(
  id: string,
  pos: number,
  title: string,
  newId: string,
  pivotTableIdMapping: PivotTableCopies = [],
): CommandRecord {
  return { cmd: 'worksheet.dup', id, pos, title, newId, pivotTableIdMapping }
}

export function createServerDupWorksheetCommand(
  id: string,
  pos: number,
  title: string,
  pivotTableIdMapping: PivotTableCopies = [],
): CommandRecord {
  return { cmd: 'worksheet.dup', id, pos, title, pivotTableIdMapping }
}

export function createUndeleteWorksheetCommand(
  id: string,
  pos?: number,
  info?: SheetTabJson,
  content?: WorksheetContent,
): CommandRecord {
  return { cmd: 'worksheet.undelete', id, pos, info, content }
}

/** `includeSnapshotData`: whoever undoes it has the content already. */
export function createDeleteWorksheetCommand(
  id: string,
  includeSnapshotData = false,
): CommandRecord {
  return { cmd: 'worksheet.delete', id, includeSnapshotData }
}

/** `restored` is for an undo: the texts that named the title that the sheet gives up before it had that. */
export function createRenameWorksheetCommand(
  id: string,
  title: string,
  restored?: CrossRestoreData,
): CommandRecord {
  return { cmd: 'worksheet.rename', id, title, ...(restored && { restored }) }
}

export function createReorderWorksheetCommand(order: readonly string[]): CommandRecord {
  return { cmd: 'worksheet.set_order', order }
}

export function createSetWorksheetHiddenCommand(id: string, hidden: boolean): CommandRecord {
  return { cmd: 'worksheet.set_hidden', id, hidden }
}

export function createSetWorksheetColorCommand(id: string, color: string): CommandRecord {
  return { cmd: 'worksheet.set_color', id, color }
}
