import { isRecord } from '#common/is-record.ts'
import type { CellValue, DataTable } from '#office/drawing/chart/chart-data.ts'
import type { ChartSeriesJson } from '#office/drawing/chart/chart-json.ts'
import { isNumber, type Unchecked } from '#office/drawing/chart/values.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import { getFirstValue } from '../../shared/first-value.ts'
import { isFormulaInput } from '../../shared/input-text.ts'
import { RangeAddress } from '../../syntax/range-address.ts'
import { joinLabels } from './series-references.ts'

interface Place {
  readonly sheet: Sheet
  readonly row: number
  readonly col: number
}

/**
 * The cells that a chart has its own copy of. What formulas give may not have been known when it was made:
 * programs that compute nothing store none, or zeros.
 */
export class OwnCells {
  /** of the chart's table, from the first row on */
  readonly #rows: readonly { readonly name: RangeAddress[]; readonly values: RangeAddress[] }[]
  readonly #sheet: Sheet
  /** all of them, as a formula names them */
  readonly label: string

  constructor({ plotArea }: FeatureJson, sheet: Sheet) {
    this.#sheet = sheet
    const listed = isRecord(plotArea) && Array.isArray(plotArea.series) ? plotArea.series : []
    const read = (text: unknown) =>
      typeof text === 'string' ? RangeAddress.createRanges(text, sheet) : []
    const series = listed.map((one): Unchecked<ChartSeriesJson> => (isRecord(one) ? one : {}))
    const categories = series.find(({ cat }) => cat)?.cat
    this.#rows = [
      { name: [], values: read(categories) },
      ...series.map(({ tx, val }) => ({ name: read(tx), values: read(val) })),
    ]
    const all = this.#rows.flatMap(({ name, values }) => [...name, ...values])
    this.label = joinLabels(all.filter(({ sheetInfo }) => sheetInfo))
  }

  /** The table with what its formulas give by now. `isPlotted` says that its categories are numbers. */
  readAnew(table: DataTable, isPlotted: boolean): DataTable {
    return table.map((row, index) => {
      const { name, values } = this.#rows[index] ?? { name: [], values: [] }
      const asText = index === 0 && !isPlotted
      const [head = '', ...copies] = row
      const isWhole = countCells(values) === copies.length
      const [first] = index > 0 && countCells(name) === 1 ? this.#listFormulas(name) : []
      const shown = isWhole ? [...copies] : copies
      if (isWhole) {
        for (const [at, place] of this.#listFormulas(values)) {
          const value = asText ? readText(place) : readNumber(place)
          if (value !== undefined) shown[at] = value
        }
      }
      return [first ? readText(first[1]) : head, ...shown]
    })
  }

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

const readText = ({ sheet, row, col }: Place): CellValue =>
  sheet.getCellTextDesc(row, col)?.getText() ?? ''

/** Undefined for what can't be drawn: the copy may have had a reason. */
function readNumber({ sheet, row, col }: Place): number | undefined {
  const value = getFirstValue(sheet.getCellFormulaValue(row, col))
  return isNumber(value) ? value : undefined
}
