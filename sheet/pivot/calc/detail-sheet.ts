import { TableStyleBuilder } from '../../model/style/table-style-builder.ts'
import type { CellJson, SheetSnapshot } from '../../model/workbook/snapshot.ts'
import { SheetConstants } from '../../shared/constants.ts'
import { createId } from '../../shared/create-id.ts'
import { isFormulaText } from '../../shared/input-text.ts'
import type { PivotLineJson, PivotValue } from '../pivot-json.ts'
import type { PivotLineAxis } from '../shown/shown-axis.ts'
import type { PivotTable } from '../table/pivot-table.ts'
import { PivotCalculation } from './pivot-calculation.ts'

type Value = PivotValue['value']

/** A sheet with the records behind a value, ready to be created */
export interface DetailContent {
  /** The items that lead to the value, each with the code of its number format */
  readonly titleItems: readonly { readonly fc: string; readonly value: Value }[]
  /** The sheet and its styles, as texts */
  readonly content: { readonly ws: string; readonly style: string }
}

/** The records behind a cell, which is given by its place in the sheet. Null where it shows no value of the table. */
export function getTableDetailContent(
  table: PivotTable,
  row: number,
  col: number,
): DetailContent | null {
  const { range } = table.location
  if (!range) return null
  const calculation = new PivotCalculation(table)
  const { headerHeight, labelWidth } = calculation.layOut()
  const rowLine = table.rowItems[row - range.from.row - headerHeight]
  const colLine = table.colItems[col - range.from.col - labelWidth]
  if (!rowLine || !colLine) return null
  const records = calculation.listRecords(
    calculation.findNode('row', rowLine),
    calculation.findNode('col', colLine),
  )
  return {
    titleItems: [
      ...listTitleItems(table, 'row', rowLine),
      ...listTitleItems(table, 'col', colLine),
    ],
    content: writeSheet(table, records),
  }
}

/** The items of the two innermost levels, so that the title stays short */
function listTitleItems(table: PivotTable, axis: PivotLineAxis, { items }: PivotLineJson) {
  const fields = table.getAxisPivotFields(axis, true)
  return [...items.entries()].slice(-2).flatMap(([level, sharedIndex]) => {
    const field = fields[level]
    const item = field?.items.find(one => one.sharedIndex === sharedIndex)
    return field && item ? { fc: field.getItemNumFmt(item), value: item.value } : []
  })
}

function writeSheet({ cache }: PivotTable, records: readonly number[]): DetailContent['content'] {
  const styles = new TableStyleBuilder()
  const fields = cache.getDataFields()
  const cells: Record<number, Record<number, CellJson>> = {}
  for (let row = 0; row <= records.length; row++) cells[row] = {}
  for (const [col, { name, numFmt, sharedItems }] of fields.entries()) {
    const write = (row: number, value: Value, style: number) => {
      // Without the mark, a text that begins like a formula would become one.
      cells[row]![col] = {
        v: value,
        s: isFormulaText(value) ? styles.getXfId(row, numFmt, true) : style,
      }
    }
    write(0, name, styles.getXfId(0))
    // The builder has two shades for the rows below the header, which take turns.
    const rowStyles = [styles.getXfId(1, numFmt), styles.getXfId(2, numFmt)]
    const column = cache.records.columns[col]!
    for (const [at, record] of records.entries()) {
      const value = sharedItems.items[column[record]!]?.value ?? null
      write(at + 1, value, rowStyles[at % 2]!)
    }
  }
  const range = [0, 0, records.length, Math.max(0, fields.length - 1)]
  const sheet: SheetSnapshot = {
    cells,
    filter: { id: createId(), range, enabled: true, filters: [] },
    rowCount: records.length + 1,
    colCount: fields.length || SheetConstants.DEFAULT_COL_COUNT,
    rows: {},
    cols: {},
    global: {},
    fixedRowTop: 0,
    fixedColumnLeft: 0,
    mergeCells: [],
    cfs: [],
    validation: {},
    drawing: [],
    hyperlinks: [],
    notes: [],
  }
  return { ws: JSON.stringify(sheet), style: JSON.stringify(styles.getStyles()) }
}
