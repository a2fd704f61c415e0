import { isRecord } from '#office/model/values/records.ts'
import { isDefined } from './values.ts'

export type CellValue = number | string | boolean | null

/** Rows of cells. A missing cell reads as null. */
export type DataTable = readonly (readonly CellValue[])[]

/** px of a chart that nobody has given a size */
export const usualChartSize = { width: 560, height: 410 } as const

/** One long row and very many short ones would fill the memory once all are of one length. */
const maxPaddedCells = 1_000_000

export function createDefaultData(): CellValue[][] {
  return [
    ['', 'Number 1', 'Number 2', 'Number 3', 'Number 4'],
    ['Category A', 500, 520, 540, 520],
    ['Category B', 520, 540, 560, 540],
    ['Category C', 540, 560, 580, 560],
  ]
}

/**
 * The table with rows of one length, missing cells filled with empty texts; itself where it is so
 * already, null where it has no cells. A table that would grow beyond all bounds is cut at the right.
 */
export function ensureData(table: unknown): DataTable | null {
  if (!Array.isArray(table) || !table.length) return null
  const lengths = table.map(row => (Array.isArray(row) ? row.length : 0))
  const longest = lengths.reduce((a, b) => Math.max(a, b))
  if (!longest) return null
  if (lengths.every(length => length === longest)) return table
  const width = Math.min(longest, Math.max(1, Math.floor(maxPaddedCells / table.length)))
  return table.map(row => fitRow(Array.isArray(row) ? row : [], width))
}

function fitRow(row: CellValue[], width: number): CellValue[] {
  if (row.length === width) return row
  if (row.length > width) return row.slice(0, width)
  return [...row, ...new Array<CellValue>(width - row.length).fill('')]
}

/** They count only where all three are given: else the chart itself tells them. */
export interface ExtractOptions {
  readonly switchRowColumn?: boolean
  readonly extractCat?: boolean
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
