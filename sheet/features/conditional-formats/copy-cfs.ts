import type { SheetRange } from '../../range/sheet-range.ts'
import type { RuleCoverage } from '../rules/rule-coverage.ts'
import type { CfJson } from './cf-json.ts'
import type { CfRule } from './cf-rule.ts'

/** The conditional formats of a block of cells, to be put on others. */
export interface CopiedCfs {
  readonly sheetId: string
  /** The ids of the rules of each cell: one list for each row that isn't skipped. */
  readonly cfIds: readonly (readonly (readonly string[] | null)[])[]
  /** By id, with formulas as they read from the reference cell. */
  readonly cfs: Readonly<Record<string, CfJson>>
  /** The ids of all rules of the sheet, the most important first */
  readonly order: readonly string[]
}

export function copyCfs(
  sheetId: string,
  rules: readonly CfRule[],
  coverage: RuleCoverage<CfRule>,
  range: SheetRange,
  skipRow: (row: number) => boolean = () => false,
): CopiedCfs {
  const met = new Set<CfRule>()
  const cfIds = range
    .listRows()
    .filter(row => !skipRow(row))
    .map(row =>
      range.listCols().map(col => {
        const found = coverage.at(row, col)
        for (const rule of found) met.add(rule)
        return found.length > 0 ? found.map(rule => rule.id) : null
      }),
    )
  return {
    sheetId,
    cfIds,
    cfs: Object.fromEntries(Array.from(met, rule => [rule.id, rule.serializeRelative()])),
    order: rules.map(rule => rule.id),
  }
}
