import { fillBetween } from '#common/fill-between.ts'
import { isRecord } from '#common/is-record.ts'
import type { CellValue } from '#office/drawing/chart/chart-data.ts'
import type { ChartSeriesJson } from '#office/drawing/chart/chart-json.ts'
import { isNumber, type Unchecked } from '#office/drawing/chart/values.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'

/**
 * Fills the gaps in a row of a chart's table. A chart over dates also has columns for days without a cell; `columns`
 * are the places of all that have a cell, in order.
 */
export type ColumnFill = (row: readonly CellValue[], columns: readonly number[]) => CellValue[]

/** Undefined for series whose points the chart joins by itself, and for those that join none. */
export function findColumnFill(
  { type, stacked }: Unchecked<ChartSeriesJson>,
  { chartType, grouping, plotArea }: FeatureJson,
): ColumnFill | undefined {
  const kind = type ?? chartType
  if (kind === 'area' || (kind === 'line' && (stacked || grouping === 'stacked'))) return fillAll
  const isBroken = isRecord(plotArea) && plotArea.blankAs === 'gap'
  return kind === 'line' && isBroken ? fillBetweenNeighbours : undefined
}

const toNumber = (value: CellValue | undefined) => (isNumber(value) ? value : null)

/** Areas and stacks have no gaps. */
function fillAll(row: readonly CellValue[], columns: readonly number[]): CellValue[] {
  const own = new Set(columns)
  return fillBetween(row.map((value, at) => (own.has(at) ? toNumber(value) : null)))
}

/** A line that breaks where a cell has no value doesn't break between dates. */
function fillBetweenNeighbours(row: readonly CellValue[], columns: readonly number[]): CellValue[] {
  const filled = row.map(() => null as CellValue)
  columns.forEach((column, at) => {
    const next = columns[at + 1] ?? column
    const [start, end] = [toNumber(row[column]), toNumber(row[next])]
    filled[column] = start
    if (start === null || end === null) return
    const between = new Array<null>(Math.max(0, next - column - 1)).fill(null)
    const values = fillBetween([start, ...between, end])
    for (let from = column; from < next; from++) filled[from] = values[from - column]!
  })
  return filled
}
