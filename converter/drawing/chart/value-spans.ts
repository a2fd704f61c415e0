import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { cssColor } from '../color/paint-color.ts'
import type { ColorSource } from '../color/read-color.ts'
import { findFill, readPaint } from '../read-fill.ts'
import { readGapWidth } from './bar-spacing.ts'
import { readThinLine } from './border.ts'
import type { ChartSpansJson } from './chart-json.ts'
import type { ColumnOf } from './chart-table.ts'
import { readErrorBars, type SpanPlaces } from './error-bars.ts'
import type { ReadAxes } from './plot-axes.ts'
import type { PlotGroup } from './plot-group.ts'
import type { ReadSeries } from './read-series.ts'

type Ranges = ChartSpansJson['ranges']

/**
 * The lines and boxes that a chart draws between its values: from the highest to the lowest, from the first
 * to the last, down to the axis, and those that tell how exact a value is.
 */
export function readSpans(
  series: readonly ReadSeries[],
  { yAxis, yAxis2 }: ReadAxes,
  places: SpanPlaces,
  source: ColorSource,
): ChartSpansJson[] {
  const groups = [...new Set(series.map(({ group }) => group))]
  return [
    ...groups.flatMap(group => {
      const members = series.filter(one => one.group === group)
      const axis = group.axis2 ? yAxis2 : yAxis
      return readGroupSpans(group, members, axis?.scaling.min ?? 0, places.columnOf, source)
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
  const spans: ChartSpansJson[] = []
  const bridges = stacking && childElement(element, 'c:serLines')
  if (bridges) {
    const ranges = bridgesBetween(members, columnOf)
    spans.push({ ranges, ...look(bridges), boxWidth: boxWidthIn(element), isBridge: true })
  }
  const highLow = childElement(element, 'c:hiLowLines')
  if (highLow) spans.push({ ranges: findRanges(members, columnOf, reachOf), ...look(highLow) })
  const drops = childElement(element, 'c:dropLines')
  if (drops) {
    const ranges = findRanges(members, columnOf, values => {
      const reach = reachOf(values)
      return reach && [bottom, reach[1]]
    })
    spans.push({ ranges, ...look(drops) })
  }
  const boxes = childElement(element, 'c:upDownBars')
  if (!boxes || members.length < 2) return spans
  for (const { name, usualColor, isShown } of boxKinds) {
    const box = childElement(boxes, name)
    const paint = readPaint(findFill(childElement(box, 'c:spPr')), source)
    const ranges = findRanges(members, columnOf, values => {
      const [first, last] = [values[0], values.at(-1)]
      return first != null && last != null && isShown(first, last) ? [first, last] : undefined
    })
    const backgroundColor = paint ? cssColor(paint) : usualColor
    spans.push({ ranges, ...look(box), backgroundColor, boxWidth: boxWidthIn(boxes) })
  }
  return spans
}

interface BoxKind {
  readonly name: string
  readonly usualColor: string
  readonly isShown: (first: number, last: number) => boolean
}

/** Boxes from the value of the first series to that of the last */
const boxKinds: readonly BoxKind[] = [
  { name: 'c:upBars', usualColor: '#ffffff', isShown: (first, last) => last > first },
  { name: 'c:downBars', usualColor: '#404040', isShown: (first, last) => last <= first },
]

type Reach = readonly [from: number, to: number]

/** What `find` makes of the values of each category, which are null where a series lacks one. */
const findRanges = (
  members: readonly ReadSeries[],
  columnOf: ColumnOf,
  find: (values: readonly (number | null)[]) => Reach | undefined,
): Ranges =>
  Array.from({ length: longestOf(members) }, (_, at) => at).flatMap(at => {
    const range = find(members.map(({ values }) => values[at] ?? null))
    const column = columnOf(at)
    return range && column !== undefined ? [[column, ...range] as const] : []
  })

const longestOf = (members: readonly ReadSeries[]): number =>
  members.reduce((most, { values }) => Math.max(most, values.length), 0)

/** From the lowest to the highest value. */
function reachOf(values: readonly (number | null)[]): Reach | undefined {
  const known = values.filter(value => value !== null)
  return known.length > 0 ? [Math.min(...known), Math.max(...known)] : undefined
}

/** The width of a box, as a share of the room that each category has. Gaps are in % of that width. */
const boxWidthIn = (element: XmlElement): number => 100 / (100 + readGapWidth(element))

/** Lines from the top of each series in a stack to the top of the same series in the next stack. */
function bridgesBetween(members: readonly ReadSeries[], columnOf: ColumnOf): Ranges {
  const above = new Array<number>(longestOf(members)).fill(0)
  const below = [...above]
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
