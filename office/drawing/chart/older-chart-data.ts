import { isRecord } from '#office/model/values/records.ts'
import { type CellValue, type DataTable, ensureData, maxPaddedCells } from './chart-data.ts'
import { isDefined } from './values.ts'

/** They count only where all three are given: else the chart itself tells them. */
export interface ExtractOptions {
  /** Series become columns of the table, not rows. */
  readonly switchRowColumn?: boolean
  /** whether the table gets the categories, before the values */
  readonly extractCat?: boolean
  /** whether the table gets the names of the series, before the values */
  readonly extractTx?: boolean
}

/** The table of an older chart, whose series carry their own categories, names and values. */
export function extractData(
  config: unknown,
  options: ExtractOptions = {},
  translate: (value: unknown) => CellValue = value => value as CellValue,
): DataTable | null {
  const plotArea = isRecord(config) ? config.plotArea : null
  if (!isRecord(config) || !isRecord(plotArea)) return null
  const series: unknown[] = Array.isArray(plotArea.series) ? plotArea.series : []
  if (!series.length) return null

  const given = [options.switchRowColumn, options.extractCat, options.extractTx].every(isDefined)
  const { switchRowColumn, extractCat, extractTx } = given
    ? options
    : findLayout(plotArea.dataDir, series)

  const table: CellValue[][] = []
  const fill = (row: number, col: number, values: unknown) => {
    const run: unknown[] = Array.isArray(values) ? values : [values]
    run.forEach((value, at) => {
      if (switchRowColumn) setCell(table, col + at, row, translate(value))
      else setCell(table, row, col + at, translate(value))
    })
  }
  const firstRow = extractCat ? 1 : 0
  const firstCol = extractTx ? 1 : 0
  const withCategories = series.find(one => isRecord(one) && isDefined(one.cat))
  if (extractCat && isRecord(withCategories)) fill(0, firstCol, withCategories.cat)
  series.forEach((one, index) => {
    if (!isRecord(one)) return
    const name = Array.isArray(one.tx) ? one.tx[0] : one.tx
    if (extractTx && isDefined(name)) fill(firstRow + index, 0, name)
    if (isDefined(one.val)) fill(firstRow + index, firstCol, one.val)
  })
  if (extractCat && extractTx) setCell(table, 0, 0, (config.cornerData ?? '') as CellValue)
  return ensureData(table)
}

/** `dataDir` is "row" or "col", in which the cells of a series lie; rows where the chart doesn't say. */
function findLayout(dataDir: unknown, series: readonly unknown[]): ExtractOptions {
  const some = (key: string) => series.some(one => isRecord(one) && isDefined(one[key]))
  return {
    switchRowColumn: Boolean(dataDir) && dataDir !== 'row',
    extractCat: some('cat'),
    extractTx: some('tx'),
  }
}

/** Grows the table as far as the cell; what lies between is filled with empty texts. */
function setCell(table: CellValue[][], row: number, col: number, value: CellValue): void {
  if ((row + 1) * (col + 1) > maxPaddedCells) return
  while (table.length <= row) table.push([])
  const cells = table[row]!
  while (cells.length < col) cells.push('')
  cells[col] = value
}
