import type { PivotTable } from '../table/pivot-table.ts'
import { PivotCalculation } from './pivot-calculation.ts'

/** The cells that are kept for a table without fields */
const emptySize = { height: 10, width: 5 }

/** Works out the lines and the size of a table, and gives it these. `fillResult` makes the cells from them. */
export function layOutPivotTable(table: PivotTable): PivotCalculation {
  const calculation = calculateLines(table)
  updateLocation(calculation)
  return calculation
}

export function calculateLines(table: PivotTable): PivotCalculation {
  sortItems(table)
  const calculation = new PivotCalculation(table)
  calculation.updateLines()
  return calculation
}

/** Gives the table the size of its lines. */
export function updateLocation(calculation: PivotCalculation): void {
  const { table } = calculation
  const size = table.hasAxisFields() ? calculation.layOut() : emptySize
  table.location.setSize(size.height, size.width, table.getAxisFields('page').length)
}

/**
 * Sorts the items of fields that are sorted by their own values. Fields that are sorted by a data field are left to
 * `AxisLines`, as the order there depends on the outer items.
 */
function sortItems(table: PivotTable): void {
  for (const field of [...table.getAxisPivotFields('row'), ...table.getAxisPivotFields('col')]) {
    const { type, fieldId } = field.sorting
    if (type !== 'manual' && (fieldId === null || fieldId === field.id)) field.sortItems(type)
  }
}
