import type { PivotTableJson } from '../../../pivot/pivot-json.ts'
import { createPivotTable, type TestTable } from '../../../pivot/testing/create-pivot-table.ts'
import type { Coord } from '../../../range/coord.ts'
import { createPivotTableCommand } from '../../commands/pivot-commands.ts'
import type { openEditableGrid } from './open-editable-grid.ts'

const harvest = [
  ['Orchard', 'Fruit', 'Year', 'Crates'],
  ['Hill', 'Pears', 2025, 3],
  ['Hill', 'Plums', 2025, 4],
  ['Mill', 'Pears', 2026, 5],
]

/**
 * A pivot table of a harvest on the sheet that is shown. Its id is "table", those of its fields
 * their names.
 */
export async function addPivotTable(
  { grid, dataBridge }: ReturnType<typeof openEditableGrid>,
  corner: Coord,
  settings: TestTable = { row: ['Orchard', 'Fruit'], data: ['Crates'] },
  looks: Partial<PivotTableJson> = {},
): Promise<void> {
  const table = createPivotTable(harvest, settings)
  const location = { sheetId: grid.sheetId!, coord: corner }
  const json = { ...table.toJSON(), ...looks, location }
  await dataBridge.execCommand(createPivotTableCommand(json, table.cache.toJSON()))
  grid.render()
}
