import { isGeneralFormat } from '../../shared/format-code.ts'
import type { PivotCellContent } from '../shown/pivot-cell-layout.ts'
import type { PivotTable } from '../table/pivot-table.ts'
import type { PivotCalculation } from './pivot-calculation.ts'
import type { PivotResult } from './pivot-result.ts'
import type { ResultCell } from './result-cell.ts'

/**
 * Office programs write the numbers of a table in the format of the field that they sum up. Where each field
 * of the rows has a column of its own, its name stands above it.
 */
export function addNamesAndFormats(
  calculation: PivotCalculation,
  { cells, pageArea }: PivotResult,
): PivotResult {
  const { table } = calculation
  const layout = calculation.layOut()
  const hasNames = table.getAxisPivotFields('row').some(({ compact }) => !compact)
  const complete = (cell: ResultCell, row: number, col: number): ResultCell => {
    const content = layout.findContent(row, col)
    if (content?.kind === 'value') {
      return { ...cell, numFmt: cell.numFmt ?? findFormat(table, content.row, content.col) }
    }
    const name =
      hasNames && content?.kind === 'caption'
        ? findName(table, content, layout.labelWidth, col)
        : ''
    return name ? { ...cell, value: name } : cell
  }
  return {
    cells: cells.map((line, row) => line.map((cell, col) => complete(cell, row, col))),
    pageArea,
  }
}

function findFormat(table: PivotTable, row: number, col: number): string | null {
  // Lines name no data field where there is only one.
  const at = table.rowItems[row]?.dataField ?? table.colItems[col]?.dataField ?? 0
  const data = table.dataFields[at]
  const own = data?.numFmt
  if (!data || !isGeneralFormat(own)) return own || null
  // The format of the field is for its values, not for their number: a count of dates is no date.
  const isCount = data.aggregation === 'count' || data.aggregation === 'countA'
  return (!isCount && table.getPivotFieldById(data.fieldId)?.numFmt) || null
}

/** The name that stands in one cell of a caption. Fields of columns have theirs side by side. */
function findName(
  table: PivotTable,
  { axis }: Extract<PivotCellContent, { kind: 'caption' }>,
  labelWidth: number,
  col: number,
): string | undefined {
  const level = axis.name === 'row' ? axis.labelPlaces.indexOf(col) : col - labelWidth
  return table.getPivotFieldById(axis.fieldIds[level] ?? '')?.getName()
}
