import { formulaPluginName } from '../../../formula/evaluate/workbook-access.ts'
import { pushNested } from '../../../shared/nested-lists.ts'
import { namesSheet } from '../../../syntax/rewrite-references.ts'
import type { CrossChanges } from '../../plugin/cross-changes.ts'
import type { CrossRestoreData } from '../../plugin/restore-data.ts'
import type { Workbook } from '../../workbook/workbook.ts'

/**
 * All that names a sheet of this title while there is none, as it reads now. A sheet that is renamed so takes it over,
 * and would take it along when it gets its former name back. Undefined where nothing waits.
 */
export function collectWaitingReferences(
  workbook: Workbook,
  title: string,
): CrossRestoreData | undefined {
  if (workbook.getIdByName(title) !== undefined) return undefined
  const crossInfo: CrossChanges = {}
  for (const { sheet, row, col, formula } of workbook.getUnknownRefManager().getByName(title)) {
    pushNested<unknown>(crossInfo, sheet.sheetId, formulaPluginName, [row, col, `=${formula}`])
  }
  for (const unit of workbook.getUnitUnknownRefManager().getByName(title)) unit.saveTexts(crossInfo)
  for (const sheet of workbook.listSheets()) {
    for (const { id, location } of sheet.getHyperlinkModel().toJSON()) {
      if (!namesSheet(location, title)) continue
      pushNested<unknown>(crossInfo, sheet.sheetId, 'hyperlink', { id, location })
    }
  }
  const define = workbook
    .getNameManager()
    .list()
    .filter(({ value }) => namesSheet(value, title))
  if (define.length === 0 && Object.keys(crossInfo).length === 0) return undefined
  return { crossInfo, define }
}
