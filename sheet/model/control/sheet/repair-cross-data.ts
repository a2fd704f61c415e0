import type { CrossRestoreData } from '../../plugin/restore-data.ts'
import type { Workbook } from '../../workbook/workbook.ts'

/** Undoes what a change of one sheet did elsewhere. */
export function repairCrossData(workbook: Workbook, data: CrossRestoreData): void {
  for (const [sheetId, changes] of Object.entries(data.crossInfo ?? {})) {
    const sheet = workbook.getSheetById(sheetId)
    if (!sheet) continue
    sheet.runHooks('repairCross', changes)
    // Links belong to the sheet itself, which has no hooks for its own parts.
    const links = changes.hyperlink as { id: string; location: string }[] | undefined
    if (links) sheet.getHyperlinkModel().repairCross(links)
  }
  if (data.define) workbook.getController().nameController.repair(data.define)
  if (data.pivotTable) {
    workbook.getPivotTableManager().repairSourceRange?.(data.pivotTable.sources)
  }
}
