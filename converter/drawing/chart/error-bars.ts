import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { ColorSource } from '../color/read-color.ts'
import { readThinLine } from './border.ts'
import type { ChartSpansJson } from './chart-json.ts'
import type { ColumnOf } from './chart-table.ts'
import { childValue, isOn, readNumber } from './child-values.ts'
import { readNumbers } from './read-cache.ts'
import type { ReadSeries } from './read-series.ts'

/**
 * Reads `c:errBars`, the lines that tell how exact the values of a series are. Those that lie across a chart
 * of points aren't shown.
 */
export function readErrorBars(
  errors: XmlElement,
  { values, categories, group }: ReadSeries,
  at: number,
  columnOf: ColumnOf,
  source: ColorSource,
): ChartSpansJson[] {
  if (childValue(errors, 'c:errDir') === 'x') return []
  const kind = childValue(errors, 'c:errBarType') ?? 'both'
  const reach = findReach(errors, values)
  const ranges = values.flatMap((value, place): ChartSpansJson['ranges'][number][] => {
    const x = group.kind === 'scatter' ? Number(categories[place]) : columnOf(place)
    if (value === null || x === undefined) return []
    const [below, above] = reach(value, place)
    return [[x, kind === 'plus' ? value : value - below, kind === 'minus' ? value : value + above]]
  })
  return [
    {
      ranges,
      ...readThinLine(childElement(errors, 'c:spPr'), source),
      axis2: group.axis2 || undefined,
      hasEnds: !isOn(errors, 'c:noEndCap') || undefined,
      series: at,
    },
  ]
}

type Reach = (value: number, place: number) => [below: number, above: number]

function findReach(errors: XmlElement, values: readonly (number | null)[]): Reach {
  const size = readNumber(childValue(errors, 'c:val')) ?? 0
  const known = values.filter(value => value !== null)
  const mean = known.reduce((sum, value) => sum + value, 0) / known.length
  const variance =
    known.reduce((sum, value) => sum + (value - mean) ** 2, 0) / Math.max(1, known.length - 1)
  switch (childValue(errors, 'c:errValType')) {
    case 'cust': {
      const plus = readNumbers(childElement(errors, 'c:plus'))
      const minus = readNumbers(childElement(errors, 'c:minus'))
      return (_, place) => [minus[place] ?? 0, plus[place] ?? 0]
    }
    case 'percentage':
      return value => [(Math.abs(value) * size) / 100, (Math.abs(value) * size) / 100]
    case 'stdDev': {
      const deviation = size * Math.sqrt(variance)
      // They stand around the mean, not around each value.
      return value => [value - mean + deviation, mean + deviation - value]
    }
    case 'stdErr': {
      const error = Math.sqrt(variance / Math.max(1, known.length))
      return () => [error, error]
    }
    default:
      return () => [size, size]
  }
}
