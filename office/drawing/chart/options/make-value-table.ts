import type { ValueTableConfig } from '../config/value-table.ts'
import type { ChartModel } from '../model.ts'
import { writeNumber } from '../number-shape.ts'
import { ensureString } from '../values.ts'
import { cutName } from './cut-name.ts'
import type { ChartFrame } from './frame.ts'
import { mostCells, type ValueRow, ValueTable } from './value-table.ts'

/** What is drawn, by its source places in the data */
interface DrawnData {
  readonly model: ChartModel
  /** the categories, from the left */
  readonly columns: readonly { readonly name: string; readonly index: number }[]
  readonly series: readonly {
    readonly index: number
    readonly color: string
    readonly isLine: boolean
  }[]
}

/** The table of values below the plot area of a chart; undefined where nobody could read it. */
export function makeValueTable(
  look: ValueTableConfig,
  { model, columns, series }: DrawnData,
  frame: ChartFrame,
): ValueTable | undefined {
  const listed = look.getSeries()
  const shown = Array.isArray(listed)
    ? [...new Set(listed)].flatMap(index => series.find(one => one.index === index) ?? [])
    : series
  if (columns.length * shown.length > mostCells) return undefined
  const isTurned = model.ensureXAxis().ensureScaling().getRevert()
  const inOrder = isTurned ? columns.toReversed() : columns
  const rows = shown.map(
    ({ index, color, isLine }): ValueRow => ({
      name: cutName(model.getSeriesTx(index)),
      values: inOrder.map(column => writeCell(model, index, column.index)),
      color,
      isLine,
    }),
  )
  const names = inOrder.map(({ name }) => name)
  const table = new ValueTable(look, names, rows, frame)
  return table.canBeRead(frame) ? table : undefined
}

function writeCell(model: ChartModel, index: number, category: number): string {
  const config = model.ensureSeries(index)
  const values = config.getTableValues()
  const value = Array.isArray(values)
    ? values[category]
    : (model.getWholeValue(index, category) ?? model.getSeriesVal(index, category))
  return writeNumber(value, config.getTableNumbers()) ?? ensureString(value)
}
