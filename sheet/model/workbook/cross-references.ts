import { pushTo } from '#common/push-to.ts'
import type { WorkbookParts } from './parts.ts'

type Sheet = WorkbookParts['sheet']
type Workbook = ReturnType<Sheet['getWorkbook']>
type Formula = WorkbookParts['formula']

/** Whether formulas are evaluated anew, or made anew from the texts of their cells. */
export type ChangeMode = 'reset' | 'renew'

export function recalcCrossReferences(items: readonly Formula[], mode: ChangeMode): void {
  const cells = new Map<Sheet, [row: number, col: number][]>()
  for (const { sheet, row, col } of items) pushTo(cells, sheet, [row, col])
  for (const [sheet, list] of cells) sheet.formula?.generateChangeDep(list, mode)
}

/** Whatever asked in vain for a sheet of this name finds it now. */
export function recalcWhenSheetAdded(sheet: Sheet): void {
  const workbook = sheet.getWorkbook()
  const name = sheet.getName()
  const formulas = workbook.getUnknownRefManager()
  const items = formulas.getByName(name)
  formulas.removeBucket(name)
  recalcCrossReferences(items, 'renew')
  const waitingUnits = workbook.getUnitUnknownRefManager()
  const units = waitingUnits.getByName(name)
  waitingUnits.removeBucket(name)
  for (const unit of units) unit.notifyRecalcUnknown()
  recalcUnknownLinks(workbook)
}

/** Has links find the sheets that came after their own. */
export function recalcUnknownLinks(workbook: Workbook): void {
  for (const sheet of workbook.listSheets()) sheet.getHyperlinkModel().recalcUnknownRefs()
}

/**
 * The first sheet is shown before the others exist. Gives whether it has formulas or rules that missed one of
 * them and find it now.
 */
export function recalcUnknownRefs(workbook: Workbook, sheet: Sheet): boolean {
  const names = workbook.listSheets().map(({ sheetId }) => workbook.getNameById(sheetId)!)
  const items = names
    .flatMap(name => workbook.getUnknownRefManager().getByName(name))
    .filter(item => item.sheet === sheet)
  recalcCrossReferences(items, 'renew')
  const units = names.flatMap(name => workbook.getUnitUnknownRefManager().getByName(name))
  for (const unit of units) unit.notifyRecalcUnknown()
  return items.length > 0 || units.length > 0
}
