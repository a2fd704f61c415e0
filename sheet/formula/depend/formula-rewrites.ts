import { pushTo } from '#common/push-to.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { CrossChanges } from '../../model/plugin/cross-changes.ts'
import { pushNested } from '../../shared/nested-lists.ts'
import { formulaPluginName } from '../evaluate/workbook-access.ts'
import type { DependentItem } from './dependent-item.ts'
import { FormulaItem } from './formula-item.ts'
import type { FormulaUnitItem } from './formula-unit-item.ts'
import { VectorItem } from './vector-item.ts'

export type CellPlace = readonly [row: number, col: number, ...unknown[]]

/** The formulas of the sheet that changes, and the way to those of others. */
export interface SheetFormulas {
  readonly sheet: Sheet
  /** those of its rules */
  readonly ruleUnits: ReadonlySet<FormulaUnitItem>
  updateFormula(sheet: Sheet, rows: readonly NewText[]): void
  /** by the ids of sheets */
  resetItemByChanges(changes: ReadonlyMap<string, readonly CellPlace[]>): void
}

type NewText = readonly [row: number, col: number, text: string]

/** What a change of a sheet makes of the formulas that read its cells: other texts, or only other values */
export class FormulaRewrites {
  /** What an undo needs: mostly the old texts, by sheet */
  readonly changes: CrossChanges = {}
  readonly #owner: SheetFormulas
  readonly #texts = new Map<Sheet, NewText[]>()
  readonly #outdated = new Map<Sheet, CellPlace[]>()

  constructor(owner: SheetFormulas) {
    this.#owner = owner
  }

  addText({ sheet, row, col, formula }: FormulaItem, text: string): void {
    const old = [row, col, `=${formula}`]
    pushNested<unknown>(this.changes, sheet.sheetId, formulaPluginName, old)
    pushTo(this.#texts, sheet, [row, col, `=${text}`])
  }

  /** The formula reads as before, but may give something else. */
  addOutdated({ sheet, row, col }: FormulaItem): void {
    pushTo(this.#outdated, sheet, [row, col])
  }

  writeTexts(): void {
    for (const [sheet, rows] of this.#texts) this.#owner.updateFormula(sheet, rows)
  }

  resetOutdated(): void {
    this.#owner.resetItemByChanges(
      new Map(Array.from(this.#outdated, ([sheet, places]) => [sheet.sheetId, places])),
    )
  }
}

/** Clears the shared values of ranges among the readers, and gives the others: formulas. */
export function dropSharedValues(items: Iterable<DependentItem>): FormulaItem[] {
  const formulas: FormulaItem[] = []
  for (const item of items) {
    if (item instanceof VectorItem) item.clear()
    else if (item instanceof FormulaItem) formulas.push(item)
  }
  return formulas
}
