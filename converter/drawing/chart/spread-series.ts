import { fillBetween } from '#common/fill-between.ts'
import { transparent } from './chart-paint.ts'
import { movePoints } from './move-points.ts'
import type { ReadSeries } from './read-series.ts'

/** Moves all that a series says of single points to the places of their dates. `spread` does that with a list. */
export function spreadSeries(
  series: ReadSeries,
  categories: ReadSeries['categories'],
  spread: <T>(list: readonly T[]) => (T | null)[],
): ReadSeries {
  const { kind, stacking } = series.group
  const values = spread(series.values)
  const isFilled = kind === 'area' || (kind === 'line' && stacking !== undefined)
  const { linePieces } = series.config
  const config = {
    ...movePoints(series.config, spread),
    ...(linePieces && { linePieces: reachBack(spread(linePieces.map(piece => ({ piece })))) }),
  }
  return { ...series, categories, values: isFilled ? fillBetween(values) : values, config }
}

/** Whether the series is a line that may break where values are missing. */
export const isPlainLine = ({ group, trends }: ReadSeries) =>
  group.kind === 'line' && !group.stacking && trends.length === 0

/**
 * A line that breaks where a date lacks its value would also break at the days between dates. So these get points on the
 * line, without a mark or label.
 */
export function joinDates(series: ReadSeries, places: readonly number[]): ReadSeries {
  const dates = places.toSorted((a, b) => a - b)
  const values = [...series.values]
  dates.forEach((place, at) => {
    const next = dates[at + 1] ?? place
    const between = fillBetween(series.values.slice(place, next + 1))
    if (series.values[next] !== null) values.splice(place, between.length, ...between)
  })
  const own = new Set(dates)
  const { label, marker, pointColors } = series.config
  const unmarked = values.map((_, place) =>
    own.has(place) ? (pointColors?.[place] ?? null) : transparent,
  )
  const texts = values.map((_, place) => (own.has(place) ? (label.texts?.[place] ?? null) : ''))
  const config = {
    ...series.config,
    ...(marker?.symbol !== 'none' && { pointColors: unmarked }),
    ...(!label.hidden && { label: { ...label, texts } }),
  }
  return { ...series, values, config }
}

/**
 * The line to a date now has a piece for each place on the way: all of them get the look that it had. Looks stand in
 * records, as null is the usual look, where a place without a record has no date.
 */
function reachBack<T>(pieces: readonly ({ readonly piece: T | null } | null)[]): (T | null)[] {
  let next: T | null = null
  return pieces
    .toReversed()
    .map(one => {
      if (one) next = one.piece
      return next
    })
    .reverse()
}
