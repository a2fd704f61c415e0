import { placeDataTable } from '../../drawing/chart/data-table.ts'
import type { Figure } from '../../drawing/figure.ts'
import { readMembers } from '../../drawing/read-figures.ts'

/** A chart with the table of its values. In texts and sheets, nothing else stands where a chart does. */
export function withDataTable(figure: Figure): Figure[] {
  if (figure.kind !== 'chart' || !figure.chart.table) return [figure]
  const { chart, part, box } = figure
  const placed = placeDataTable(chart, chart.table!, part.space, box, part.source)
  const table = readMembers(placed.shapes, part.source, { depth: 0 })
  return [{ ...figure, chart: placed.chart }, ...table]
}
