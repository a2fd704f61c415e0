/*
 * Lays a pivot table out and at once fills that layout with its results.
 */
import { layOutPivotTable } from '../calc/lay-out-pivot-table.ts'
import { fillResult, type PivotResult } from '../calc/pivot-result.ts'
import type { PivotTable } from '../table/pivot-table.ts'

export function calcPivotTable(table: PivotTable): PivotResult {
  return fillResult(layOutPivotTable(table))
}
