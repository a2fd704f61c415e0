import type { PivotSource } from '../../../pivot/pivot-json.ts'
import { type CommandRecord, createCompoundCommand } from '../../commands/command-record.ts'
import { createPivotTableCommand } from '../../commands/pivot-commands.ts'
import {
  createCreateWorksheetCommand,
  createServerCreatePivotWorksheetCommand,
  createServerCreateWithData,
} from '../../commands/worksheet-commands.ts'
import type { CreatedSheet } from '../action-options.ts'
import type { EditContext } from '../edit-context.ts'
import { demand } from '../refusal.ts'
import { demandTable } from './guard-records.ts'
import { createTableJsons } from './table-edits.ts'

/** What the server is asked for, and what makes the sheet here once it has an id and a title */
export interface SheetPlan {
  readonly request: CommandRecord
  readonly toRecord: (sheet: CreatedSheet) => CommandRecord
}

/** Plans a sheet with the records behind a value, right after the sheet of the table. */
export async function planDetailSheet(
  context: EditContext,
  tableId: string,
  row: number,
  col: number,
): Promise<SheetPlan> {
  const { dataBridge, uiBridge, workbook } = context
  const { location } = await demandTable(context, tableId)
  const detail = await dataBridge.getTableDetailContent(tableId, row, col)
  demand(detail)
  const { titleItems, content } = detail
  const formatter = workbook.localeHelper.getSSF()
  const labels = titleItems.map(({ fc, value }) => formatter.render(fc, value)).join('-')
  const prefix = uiBridge.getString('pivot_table', 'show_detail_title_prefix')
  const position = workbook.getSheetPos(location.sheetId) + 1
  return {
    request: createServerCreateWithData(`${prefix}-${labels}`, content, position),
    toRecord: ({ id, pos, title }) =>
      createCreateWorksheetCommand(id, pos, title, undefined, content),
  }
}

/** Plans a sheet with a new pivot table, right after the sheet that has its source. */
export async function planTableSheet(
  context: EditContext,
  source: PivotSource,
  titleTpl: string,
): Promise<SheetPlan> {
  // Two rows stay free above the table: for a page field, and for the gap below it.
  const coord = { row: 2, col: 0 }
  // The new sheet has no id yet: until `toRecord` puts that in, the source's takes its place.
  const { tableJson, cacheJson } = await createTableJsons(context, source, source.sheetId, coord)
  const position = context.workbook.getSheetPos(source.sheetId) + 1
  return {
    request: createServerCreatePivotWorksheetCommand(position, titleTpl, cacheJson, tableJson),
    toRecord: ({ id, pos, title }) => {
      const table = { ...tableJson, location: { ...tableJson.location, sheetId: id } }
      return createCompoundCommand([
        createCreateWorksheetCommand(id, pos, title),
        createPivotTableCommand(table, cacheJson),
      ])
    },
  }
}
