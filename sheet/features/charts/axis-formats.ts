import type { FormatAxis } from '#office/drawing/chart/model.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { ChartCell } from './cell-lines.ts'
import type { SheetChartModel } from './sheet-chart-model.ts'

/**
 * How the numbers at a chart's axes are written: as the axis says itself, or else as its first cell does. It keeps what
 * it has found in cells, so each change of the chart's table takes a new one.
 */
export class AxisFormats {
  readonly #chart: SheetChartModel
  readonly #sheet: Sheet
  readonly #getCell: (row: number, col: number) => ChartCell | null
  readonly #cellCodes = new Map<FormatAxis, string>()

  /** `getCell` gives the cell at a place of the chart's table. */
  constructor(
    chart: SheetChartModel,
    sheet: Sheet,
    getCell: (row: number, col: number) => ChartCell | null,
  ) {
    this.#chart = chart
    this.#sheet = sheet
    this.#getCell = getCell
  }

  getCode(axis: FormatAxis): string {
    return this.getOwnCode(axis) ?? this.#getCellCode(axis)
  }

  /** null where the axis leaves it to the cells */
  getOwnCode(axis: FormatAxis): string | null {
    const chart = this.#chart
    if (axis === 'x') return chart.ensureXAxis().getNumberFormat()
    const config = axis === 'y1' ? chart.ensureYAxis() : chart.ensureYAxis2()
    return config.getNumberFormat()
  }

  render(axis: FormatAxis, value: unknown): string {
    const formatter = this.#sheet.getWorkbook().getLocale().getSSF()
    return String(formatter.render(this.getCode(axis), value))
  }

  #getCellCode(axis: FormatAxis): string {
    let code = this.#cellCodes.get(axis)
    if (code === undefined) {
      code = this.#findCellCode(axis)
      this.#cellCodes.set(axis, code)
    }
    return code
  }

  #findCellCode(axis: FormatAxis): string {
    const cell = this.#findFirstCell(axis)
    const sheet = cell && this.#sheet.getWorkbook().getSheetById(cell.id)
    return sheet?.getComputedCellStyle(cell!.row, cell!.col).getNumberFormat().fc ?? 'General'
  }

  #findFirstCell(axis: FormatAxis): ChartCell | null {
    const chart = this.#chart
    const firstCol = chart.dataHasTx() ? 1 : 0
    if (axis === 'x') return chart.dataHasCat() ? this.#getCell(0, firstCol) : null
    const isSecond = axis === 'y2'
    const places = Array.from({ length: chart.getSeriesCount() }, (_, index) => index)
    for (const index of chart.ensureChart().getIsTurned() ? places.reverse() : places) {
      if (chart.ensureSeries(index).getRightAxis() !== isSecond) continue
      return this.#getCell(index + (chart.dataHasCat() ? 1 : 0), firstCol)
    }
    return null
  }
}
