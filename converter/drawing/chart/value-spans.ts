import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { cssColor } from '../color/paint-color.ts'
import type { ColorSource } from '../color/read-color.ts'
import { findFill, readPaint } from '../read-fill.ts'
import { readGapWidth } from './bar-spacing.ts'
import { readThinLine } from './border.ts'
import type { ChartAxisJson, ChartSpansJson } from './chart-json.ts'
import type { ColumnOf } from './chart-table.ts'
import { readErrorBars, type SpanPlaces } from './error-bars.ts'
import type { PlotGroup } from './plot-group.ts'
import type { ReadSeries } from './read-series.ts'

type Ranges = ChartSpansJson['ranges']

/**
 * The lines and boxes that a chart draws between its values: from the highest to the lowest, from the first
 * to the last, down to the axis, and those that tell how exact a value is.
 */
export function readSpans(
  series: readonly ReadSeries[],
  axis: ChartAxisJson | undefined,
  places: SpanPlaces,
  source: ColorSource,
): ChartSpansJson[] {
  const groups = [...new Set(series.map(({ group }) => group))]
  const bottom = axis?.scaling.min ?? 0
  return [
    ...groups.flatMap(group => {
      const members = series.filter(one => one.group === group)
      return readGroupSpans(group, members, bottom, places.columnOf, source)
    }),
    ...series.flatMap((one, at) =>
      one.errors.flatMap(errors => readErrorBars(errors, one, at, places, source)),
    ),
  ]
}

function readGroupSpans(
  { element, axis2, stacking }: PlotGroup,
  members: readonly ReadSeries[],
  bottom: number,
  columnOf: ColumnOf,
  source: ColorSource,
): ChartSpansJson[] {
  const look = (parent: XmlElement | undefined) => ({
    ...readThinLine(childElement(parent, 'c:spPr'), source),
    ...(axis2 && { axis2 }),
  })
  const length = members.reduce((most, { values }) => Math.max(most, values.length), 0)
  const rangesOf = (pick: (values: number[]) => [number, number] | undefined): Ranges =>
    Array.from({ length }, (_, at) => at).flatMap(at => {
      const values = members.flatMap(one => one.values[at] ?? [])
      const range = values.length ? pick(values) : undefined
      const column = columnOf(at)
      return range && column !== undefined ? [[column, ...range] as const] : []
    })
  const spans: ChartSpansJson[] = []
  const bridges = stacking && childElement(element, 'c:serLines')
  if (bridges) {
    const ranges = bridgesBetween(members, length, columnOf)
    spans.push({ ranges, ...look(bridges), boxWidth: boxWidthIn(element), isBridge: true })
  }
  const highLow = childElement(element, 'c:hiLowLines')
  if (highLow) {
    const ranges = rangesOf(values => [Math.min(...values), Math.max(...values)])
    spans.push({ ranges, ...look(highLow) })
  }
  const drops = childElement(element, 'c:dropLines')
  if (drops) spans.push({ ranges: rangesOf(all => [bottom, Math.max(...all)]), ...look(drops) })
  const boxes = childElement(element, 'c:upDownBars')
  if (!boxes) return spans
  for (const [name, usual, sign] of [
    ['c:upBars', '#ffffff', 1],
    ['c:downBars', '#404040', -1],
  ] as const) {
    const box = childElement(boxes, name)
    const paint = readPaint(findFill(childElement(box, 'c:spPr')), source)
    const ranges = rangesOf(values => {
      const [first, last] = [values[0]!, values.at(-1)!]
      return values.length > 1 && (last - first) * sign >= 0 ? [first, last] : undefined
    })
    const backgroundColor = paint ? cssColor(paint) : usual
    spans.push({ ranges, ...look(box), backgroundColor, boxWidth: boxWidthIn(boxes) })
  }
  return spans
}

/** Of the room that each name has */
const boxWidthIn = (element: XmlElement): number => 100 / (100 + readGapWidth(element))

/** From the end of each value in a stack to that of the same series in the next one. */
function bridgesBetween(
  members: readonly ReadSeries[],
  length: number,
  columnOf: ColumnOf,
): Ranges {
  const above = Array.from({ length }, () => 0)
  const below = Array.from({ length }, () => 0)
  return members.flatMap(({ values }) => {
    const ends = above.map((_, at) => {
      const value = values[at] ?? 0
      const side = value < 0 ? below : above
      side[at]! += value
      return side[at]!
    })
    return ends.slice(1).flatMap((to, at) => {
      const column = columnOf(at)
      const next = columnOf(at + 1)
      return column !== undefined && next === column + 1 ? [[column, ends[at]!, to] as const] : []
    })
  })
}
