import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { ColorSource } from '../color/read-color.ts'
import { readThinLine } from './border.ts'
import type { ChartSpansJson } from './chart-json.ts'
import type { ColumnOf } from './chart-table.ts'
import { childValue, isOn, readNumber } from './child-values.ts'
import type { PlaceOf } from './place-points.ts'
import { readNumbers } from './read-cache.ts'
import { placeOfPoint, type ReadSeries } from './read-series.ts'

type Range = ChartSpansJson['ranges'][number]

export interface SpanPlaces {
  readonly columnOf: ColumnOf
  /** Where the points of a series without categories stand among those of the others; undefined for a series that has its own. */
  readonly placesOf: (series: ReadSeries) => PlaceOf | undefined
}

/** Reads `c:errBars`, the lines that tell how exact the values of a series are. `index` is the place of the series. */
export function readErrorBars(
  errors: XmlElement,
  series: ReadSeries,
  index: number,
  { columnOf, placesOf }: SpanPlaces,
  source: ColorSource,
): ChartSpansJson[] {
  const { group } = series
  const isAcross = childValue(errors, 'c:errDir') === (group.isTurned ? 'y' : 'x')
  if (isAcross && group.kind !== 'scatter') return []
  const found = findErrorRanges(errors, series, isAcross, columnOf)
  const toPlace = placesOf(series)
  const placed = toPlace ? found.map(range => placeRange(range, toPlace, isAcross)) : found
  return [
    {
      // What lies outside of the other series' categories has no place.
      ranges: placed.filter(range => range.every(Number.isFinite)),
      isFree: toPlace && true,
      ...readThinLine(childElement(errors, 'c:spPr'), source),
      axis2: group.axis2 || undefined,
      isAcross: isAcross || undefined,
      hasEnds: !isOn(errors, 'c:noEndCap') || undefined,
      series: index,
    },
  ]
}

/** Bars across the chart reach out from the places of their points, others from the values. */
function findErrorRanges(
  errors: XmlElement,
  series: ReadSeries,
  isAcross: boolean,
  columnOf: ColumnOf,
): Range[] {
  const { values, group } = series
  const places = values.map((_, at) =>
    group.kind === 'scatter' ? placeOfPoint(series, at) : columnOf(at),
  )
  const middles = isAcross ? places.map(place => place ?? null) : values
  const reach = findReach(errors, middles)
  const kind = childValue(errors, 'c:errBarType') ?? 'both'
  return values.flatMap((value, at): Range[] => {
    const [middle, place] = [middles[at], isAcross ? value : places[at]]
    if (value === null || middle == null || place == null) return []
    const [below, above] = reach(middle, at)
    const from = kind === 'plus' ? middle : middle - below
    return [[place, from, kind === 'minus' ? middle : middle + above]]
  })
}

function placeRange([at, from, to]: Range, toPlace: PlaceOf, isAcross: boolean): Range {
  return isAcross ? [at, toPlace(from), toPlace(to)] : [toPlace(at), from, to]
}

type Reach = (value: number, place: number) => [below: number, above: number]

function findReach(errors: XmlElement, values: readonly (number | null)[]): Reach {
  /** in %, in standard deviations or as the values count, by the type below */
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
      // These bars stand around the mean, not around each value.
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
