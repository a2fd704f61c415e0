import type { Sheet } from '../../model/cells/sheet.ts'
import { type FormulaRef, NameRef } from '../../syntax/references.ts'
import { dependenciesOf } from '../computing.ts'
import type { FormulaRange } from './formula-range.ts'

/** The first sheet that the formula of a sheet names, directly or by a defined name, and that doesn't exist. */
export function findMissingSheet(sheet: Sheet, refs: readonly FormulaRef[]): string | undefined {
  const workbook = sheet.getWorkbook()
  const isMissing = (name: string | undefined) =>
    name !== undefined && workbook.getIdByName(name) === undefined
  for (const ref of refs) {
    if (isMissing(ref.shName)) return ref.shName
    if (!(ref instanceof NameRef)) continue
    const names = workbook.getNameManager().getContainer()
    const lost = names.resolveRange(ref, sheet.sheetId).find(one => isMissing(one.shName))
    if (lost) return lost.shName
  }
  return undefined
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
