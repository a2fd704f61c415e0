import type { CellValue, DataTable } from '#office/drawing/chart/chart-data.ts'
import { isNumber } from '#office/drawing/chart/values.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import { getFirstValue } from '../../shared/first-value.ts'
import { isFormulaInput } from '../../shared/input-text.ts'
import * as errors from '../../syntax/error-values.ts'
import type { RangeAddress } from '../../syntax/range-address.ts'
import { type ColumnFill, findColumnFill } from './fill-columns.ts'
import { joinLabels } from './series-references.ts'
import { listStoredSeries, readSeriesRanges } from './stored-series.ts'

interface Row {
  readonly name: readonly RangeAddress[]
  readonly values: readonly RangeAddress[]
  readonly fill?: ColumnFill | undefined
}

interface Place {
  readonly sheet: Sheet
  readonly row: number
  readonly col: number
}

/** Undefined for what can't be drawn. The chart keeps its copy then. */
type CellReader = (place: Place) => CellValue | undefined

/**
 * The cells that a chart stores a copy of. Results of formulas are read from them again: programs that don't
 * compute formulas store nothing for them, or zeros.
 */
export class OwnCells {
  /** of the chart's table, from the first row on */
  readonly #rows: readonly Row[]
  /**
   * For each cell of a series its column in the table. Only charts over dates have this: their tables also have
   * columns for days without a cell. null for a cell that isn't shown.
   */
  readonly #columns: readonly (number | null)[] | undefined
  readonly #sheet: Sheet
  /** all of them, as a formula names them */
  readonly label: string

  constructor(chartObj: FeatureJson, sheet: Sheet) {
    const { ownColumns } = chartObj
    this.#sheet = sheet
    this.#columns = Array.isArray(ownColumns) ? ownColumns : undefined
    const read = (text: unknown) => readSeriesRanges(text, sheet)
    const series = listStoredSeries(chartObj)
    const categories = series.find(({ cat }) => cat)?.cat
    this.#rows = [
      { name: [], values: read(categories) },
      ...series.map(one => ({
        name: read(one.tx),
        values: read(one.val),
        fill: findColumnFill(one, chartObj),
      })),
    ]
    const all = this.#rows.flatMap(({ name, values }) => [...name, ...values])
    this.label = joinLabels(all.filter(({ sheetInfo }) => sheetInfo))
  }

  /** The table with what its formulas give by now */
  readAnew(table: DataTable, readCategory: CellReader): DataTable {
    return table.map(([head = '', ...copies], index) => {
      const row: Row = this.#rows[index] ?? { name: [], values: [] }
      const read = index === 0 ? readCategory : readPoint
      return [this.#readName(row) ?? head, ...this.#readValues(row, copies, read)]
    })
  }

  /** Undefined where no formula gives it. */
  #readName({ name }: Row): string | undefined {
    const [first] = countCells(name) === 1 ? this.#listFormulas(name) : []
    return first && readText(first[1])
  }

  /** The copies stay where there are more of them than cells, or fewer: nobody knows which is whose. */
  #readValues({ values, fill }: Row, copies: readonly CellValue[], read: CellReader): CellValue[] {
    const shown = [...copies]
    // A damaged file may name columns that the table doesn't have.
    const columns = this.#columns?.map(column =>
      column !== null && column in shown ? column : null,
    )
    if (countCells(values) !== (columns ?? copies).length) return shown
    for (const [at, place] of this.#listFormulas(values)) {
      const column = columns ? columns[at] : at
      const value = read(place)
      if (value !== undefined && isNumber(column)) shown[column] = value
    }
    return columns && fill
      ? fill(
          shown,
          columns.filter(isNumber).sort((a, b) => a - b),
        )
      : shown
  }

  /** The cells with formulas. `at` counts all cells of the ranges. */
  *#listFormulas(ranges: readonly RangeAddress[]): Generator<[at: number, Place]> {
    let start = 0
    for (const range of ranges) {
      const { sheetInfo, from, to } = range
      const sheet = this.#sheet.getWorkbook().getSheetById(sheetInfo?.sheetId ?? '')
      const width = range.getWidth()
      for (let row = from.row; sheet && row <= to.row; row++) {
        for (let col = from.col; col <= to.col; col++) {
          const cell = sheet.getCellModel(row, col)
          const isFormula = cell && isFormulaInput(String(cell.value), cell.getCellStyle())
          const at = start + (row - from.row) * width + col - from.col
          if (isFormula) yield [at, { sheet, row, col }]
        }
      }
      start += width * range.getHeight()
    }
  }
}

const countCells = (ranges: readonly RangeAddress[]): number =>
  ranges.reduce((sum, range) => sum + range.getWidth() * range.getHeight(), 0)

const readText = ({ sheet, row, col }: Place): string =>
  sheet.getCellTextDesc(row, col)?.getText() ?? ''

/** For charts whose categories are places on an axis */
export function readNumber({ sheet, row, col }: Place): number | undefined {
  const value = getFirstValue(sheet.getCellFormulaValue(row, col))
  return isNumber(value) ? value : undefined
}

/** For charts that name their categories: numbers as the format has them, or else as their cells do */
export function createCategoryReader(format: string | null): CellReader {
  return place => {
    const number = format ? readNumber(place) : undefined
    if (number === undefined) return readText(place)
    return String(place.sheet.getWorkbook().getLocale().getSSF().render(format!, number))
  }
}

/** Words are drawn as 0, and what isn't available leaves a gap. */
function readPoint(place: Place): number | null | undefined {
  const value = getFirstValue(place.sheet.getCellFormulaValue(place.row, place.col))
  if (typeof value === 'string') return 0
  return value === errors.na ? null : readNumber(place)
}
