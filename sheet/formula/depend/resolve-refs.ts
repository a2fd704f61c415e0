import type { Sheet } from '../../model/cells/sheet.ts'
import { type FormulaRef, NameRef } from '../../syntax/references.ts'
import { dependenciesOf } from '../computing.ts'
import type { FormulaRange } from './formula-range.ts'

const none: readonly string[] = []

/** The sheets that the formula of a sheet names, directly or by defined names, and that don't exist. */
export function listMissingSheets(sheet: Sheet, refs: readonly FormulaRef[]): readonly string[] {
  const workbook = sheet.getWorkbook()
  let missing: string[] | undefined
  const check = ({ shName }: FormulaRef) => {
    if (shName === undefined || workbook.getIdByName(shName) !== undefined) return
    missing ??= []
    missing.push(shName)
  }
  for (const ref of refs) {
    check(ref)
    if (!(ref instanceof NameRef)) continue
    workbook.getNameManager().getContainer().resolveRange(ref, sheet.sheetId).forEach(check)
  }
  return missing ?? none
}

/** The ranges on which a formula of the sheet registers, each once; none of sheets that don't exist. */
export function listFormulaRanges(sheet: Sheet, refs: readonly FormulaRef[]): FormulaRange[] {
  const workbook = sheet.getWorkbook()
  const ranges = new Set<FormulaRange>()
  for (const ref of refs) {
    if (ref instanceof NameRef) {
      const names = workbook.getNameManager().getContainer()
      for (const range of names.getOrCreateFormulaRanges(ref, sheet.sheetId)) ranges.add(range)
      continue
    }
    const owner = ref.shName === undefined ? sheet : workbook.getSheetByName(ref.shName)
    if (owner) ranges.add(dependenciesOf(owner).getOrCreateFormulaRange(ref))
  }
  return [...ranges]
}
