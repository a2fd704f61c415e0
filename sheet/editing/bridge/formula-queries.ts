import { asComputing } from '../../formula/computing.ts'
import { FormulaItemBase } from '../../formula/depend/formula-item-base.ts'
import type { LinkedWorkbook } from '../../model/control/links/external-workbook.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import { withoutEqualSign } from '../../shared/input-text.ts'
import * as errors from '../../syntax/error-values.ts'
import type { PlacedRef } from '../../syntax/references.ts'

/* What formulas come to, and what they read of other workbooks */

function evaluate(workbook: Workbook, formula: string, sheetId: string, item: FormulaItemBase) {
  return asComputing(workbook).getFormulaParser().exec(withoutEqualSign(formula), { sheetId, item })
}

/** Works a formula out without putting it into a cell. The result is null where it would fill several cells. */
export function previewFormula(workbook: Workbook, formula: string, sheetId: string) {
  const item = new FormulaItemBase()
  const { error, result } = evaluate(workbook, formula, sheetId, item)
  const value = Array.isArray(result) ? null : (error ?? result)
  return { result: value, nfId: item.nfId, isLink: item.isLink() }
}

/** Whether the formula can be read. One whose result is an error can. */
export function validateFormula(workbook: Workbook, formula: string, sheetId: string): boolean {
  return evaluate(workbook, formula, sheetId, new FormulaItemBase()).error !== errors.error
}

export function parseRange(workbook: Workbook, text: string, sheetId: string): PlacedRef | null {
  return asComputing(workbook)
    .getFormulaParser()
    .parseRange(text, { sheetId, item: new FormulaItemBase() })
}

export function listExternalLinkIds(workbook: Workbook): readonly string[] {
  return workbook.getExternalManager().listLinkIds()
}

/** What is new in a linked workbook; null where nothing is. A workbook that wasn't found is null itself. */
export function calculateExternalChanges(
  workbook: Workbook,
  linkId: string,
  linked: LinkedWorkbook | null,
) {
  return workbook.getExternalManager().calculateChanges(linkId, linked, workbook)
}

/** Drops from each link what no formula refers to any more; null where there is nothing to drop. */
export function calculateEmptyRefExternalChanges(workbook: Workbook) {
  // A link knows which of its values are read only once the formulas that read them have run.
  for (const sheet of workbook.listSheets()) sheet.formula?.calculateAllImportItem()
  const entries = workbook.getExternalManager().calculateEmptyRefChanges()
  return entries.length > 0 ? entries : null
}

/** For each sheet the values that stay when the links are cut */
export function getUnlinkChanges(workbook: Workbook, linkIds: readonly string[]) {
  return workbook
    .listSheets()
    .map(sheet => [sheet.sheetId, sheet.formula?.getUnlinkChanges(linkIds) ?? []] as const)
    .filter(([, changes]) => changes.length > 0)
}
