/*
 * Builds the demo's pivot tables by way of the editing actions. A table is first created without
 * fields, then looked up in the bridge's list to learn its id, and then given its fields one after
 * another. The calls are awaited in turn because later ones depend on what earlier ones have left
 * behind.
 */
import type { Coord, EditingDataBridge, WorkbookAction } from '../../index.ts'
import { type salesFields, salesRange } from './sample-sheets.ts'

type Field = (typeof salesFields)[number]

interface TableFields {
  readonly row?: readonly Field[]
  readonly col?: readonly Field[]
  readonly page?: readonly Field[]
  /** With how each is summarised */
  readonly data?: readonly (readonly [Field, aggregation: string])[]
}

/** Makes three pivot tables of the sales, on the same sheet. The one below the data has no fields yet. */
export async function createPivotTables(
  action: WorkbookAction,
  bridge: EditingDataBridge,
  sheetId: string,
): Promise<void> {
  const create = async (corner: Coord, fields: TableFields) => {
    await action.createPivotTable({ sheetId, range: salesRange }, sheetId, corner)
    // The new table is taken to be the last in the sheet's list. That holds while tables are made
    // one at a time; calls of `create` running side by side could pick up each other's ids.
    const tables = await bridge.listPivotTableLocations(sheetId)
    await addFields(action, bridge, tables.at(-1)!.id, fields)
  }
  await create(
    { row: 3, col: 6 },
    {
      row: ['Orchard', 'Fruit'],
      page: ['Year'],
      data: [
        ['Crates', 'sum'],
        ['Price', 'avg'],
      ],
    },
  )
  await create(
    { row: 22, col: 6 },
    { row: ['Fruit'], col: ['Year', 'Orchard'], data: [['Crates', 'sum']] },
  )
  await create({ row: 22, col: 0 }, {})
}

async function addFields(
  action: WorkbookAction,
  bridge: EditingDataBridge,
  tableId: string,
  { data = [], ...axes }: TableFields,
): Promise<void> {
  const { pivotFields } = await bridge.getPivotFieldNames(tableId)
  // A name that the table does not have makes this throw, since `find` then gives undefined.
  const idOf = (name: Field) => pivotFields.find(field => field.name === name)!.id
  for (const axis of ['row', 'col', 'page'] as const) {
    for (const name of axes[axis] ?? []) {
      // Adding at the end keeps the order of the lists: 'Orchard' becomes the outer row field and
      // 'Fruit' the inner one.
      await action.movePivotAxisFieldCommand(tableId, idOf(name), axis, -1)
    }
  }
  for (const [name, aggregation] of data) {
    await action.insertPivotDataFieldCommand(tableId, idOf(name), -1, { aggregation })
  }
}
