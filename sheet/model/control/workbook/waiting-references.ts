import { formulaPluginName } from '../../../formula/evaluate/workbook-access.ts'
import { pushNested } from '../../../shared/nested-lists.ts'
import { namesSheet, renameSheetInFormula } from '../../../syntax/rewrite-references.ts'
import type { CrossChanges } from '../../plugin/cross-changes.ts'
import type { CrossRestoreData } from '../../plugin/restore-data.ts'
import type { Workbook } from '../../workbook/workbook.ts'

/**
 * The present texts of all formulas, links and names that refer to a sheet of this title while none has it. A sheet
 * that gets the title becomes what they refer to, so undoing its rename would give them its former name: these texts
 * restore them. Undefined where nothing waits.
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

type CellText = readonly [row: number, col: number, text: string]
type LinkPlace = { readonly id: string; readonly location: string }

/**
 * What can be restored when the rename of a sheet from `title` to `taken` has been undone: of the texts that
 * `collectWaitingReferences` gave for `taken`, those that nothing but the two renames has changed. Other people may
 * have written into the other cells, links and names meanwhile, or moved them. Formulas of rules and charts aren't
 * compared: they get their texts back in any case.
 */
export function findUntouched(
  workbook: Workbook,
  { crossInfo, define }: CrossRestoreData,
  taken: string,
  title: string,
): CrossRestoreData {
  const isUntouched = (now: unknown, before: string) => {
    const followed = renameSheetInFormula(renameSheetInFormula(before, title, taken), taken, title)
    // Other renames that were undone since may have left names in other letters than people had typed.
    return typeof now === 'string' && now.toLowerCase() === followed.toLowerCase()
  }
  const names = workbook.getNameManager()
  const untouched = Object.entries(crossInfo ?? {}).map(([sheetId, changes]) => {
    const sheet = workbook.getSheetById(sheetId)
    const cells = (changes[formulaPluginName] ?? []) as readonly CellText[]
    const kept = cells.filter(([row, col, text]) =>
      isUntouched(sheet?.getDataAtCell(row, col), text),
    )
    const locations = new Map(
      sheet
        ?.getHyperlinkModel()
        .toJSON()
        .map(({ id, location }) => [id, location]),
    )
    const links = (changes.hyperlink ?? []) as readonly LinkPlace[]
    const hyperlink = links.filter(({ id, location }) => isUntouched(locations.get(id), location))
    return [sheetId, { ...changes, [formulaPluginName]: kept, hyperlink }]
  })
  return {
    crossInfo: Object.fromEntries(untouched),
    define: define?.filter(({ name, value, scope }) => isUntouched(names.get(name, scope), value)),
  }
}
