import type { CrossChanges } from '../../model/plugin/cross-changes.ts'
import { pushNested } from '../../shared/nested-lists.ts'
import { renameSheetInFormula } from '../../syntax/rewrite-references.ts'
import { dependenciesOf } from '../computing.ts'
import { FormulaRewrites, type SheetFormulas } from './formula-rewrites.ts'

/** The values stay the same, so nothing is evaluated anew. Gives the new texts, under "cells", where others give old ones. */
export function rewriteForRename(
  owner: SheetFormulas,
  oldName: string,
  newName: string,
): CrossChanges {
  const { deps, units } = dependenciesOf(owner.sheet).getRenameRelatedItems()
  const rewrites = new FormulaRewrites(owner)
  const { changes } = rewrites
  for (const item of deps) {
    const text = renameSheetInFormula(item.formula, oldName, newName)
    if (text === item.formula) {
      // It has put the name together by itself, and doesn't find the sheet any more.
      if (item.hasImplicitDeps()) rewrites.addOutdated(item)
      continue
    }
    item.formula = text
    item.sheet.setDataAtCell(item.row, item.col, `=${text}`)
    pushNested<unknown>(changes, item.sheet.sheetId, 'cells', [item.row, item.col, `=${text}`])
  }
  rewrites.resetOutdated()
  for (const unit of units) unit.notifyRename(oldName, newName, changes)
  return changes
}
