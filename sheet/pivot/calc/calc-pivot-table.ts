import type { PivotTable } from '../table/pivot-table.ts'
import { PivotCalculation } from './pivot-calculation.ts'
import { fillResult, type PivotResult } from './pivot-result.ts'

/** As many cells stand where a table will be that has no fields yet. */
const emptySize = { height: 10, width: 5 }

/** Works out lines, place and cells of a table. Its place is that of its corner, which stays. */
export function calcPivotTable(table: PivotTable): PivotResult {
  const calculation = new PivotCalculation(table)
  calculation.updateLines()
  const result = fillResult(calculation)
  placeTable(table, result.cells.length, result.cells[0]?.length ?? 0)
  return result
}

/** The same without the cells, for those who ask only how large a table would be. */
export function measurePivotTable(table: PivotTable): { height: number; width: number } {
  const calculation = new PivotCalculation(table)
  calculation.updateLines()
  const { height, width } = calculation.describe()
  placeTable(table, height, width)
  return { height, width }
}

/** The cells of a table whose lines and place stay as they are. */
export function refillPivotTable(table: PivotTable): PivotResult {
  return fillResult(new PivotCalculation(table))
}

function placeTable(table: PivotTable, height: number, width: number): void {
  const size = table.hasAxisFields() ? { height, width } : emptySize
  table.location.setSize(size.height, size.width, table.getAxisFields('page').length)
}
