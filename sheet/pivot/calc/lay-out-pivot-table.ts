import type { PivotTable } from '../table/pivot-table.ts'
import { PivotCalculation } from './pivot-calculation.ts'

/** As many cells stand where a table will be that has no fields yet. */
const emptySize = { height: 10, width: 5 }

/** Works out lines and place of a table. Its corner stays where it is. `fillResult` gives the cells. */
export function layOutPivotTable(table: PivotTable): PivotCalculation {
  sortItems(table)
  const calculation = new PivotCalculation(table)
  calculation.updateLines()
  const size = table.hasAxisFields() ? calculation.layOut() : emptySize
  table.location.setSize(size.height, size.width, table.getAxisFields('page').length)
  return calculation
}

/** Items that are sorted by themselves keep that order, which others may build on. */
function sortItems(table: PivotTable): void {
  for (const field of [...table.getAxisPivotFields('row'), ...table.getAxisPivotFields('col')]) {
    const { type, fieldId } = field.sorting
    if (type !== 'manual' && (fieldId === null || fieldId === field.id)) field.sortItems(type)
  }
}
