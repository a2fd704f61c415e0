import { fillBetween } from '#common/fill-between.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { transparent } from './border.ts'
import { isDay, toDate, toDay } from './calendar-days.ts'
import { categoryWriter } from './category-writer.ts'
import type { ColumnOf } from './chart-table.ts'
import { childValue, readNumber } from './child-values.ts'
import type { ReadSeries } from './read-series.ts'

/** The smallest step of an axis of time. */
interface TimeUnit {
  readonly placeOf: (day: number) => number
  readonly dayOf: (place: number) => number
}

const days: TimeUnit = { placeOf: Math.floor, dayOf: place => place }
const months: TimeUnit = {
  placeOf: day => 12 * toDate(day).getUTCFullYear() + toDate(day).getUTCMonth(),
  dayOf: place => toDay(Math.floor(place / 12), place % 12),
}
const years: TimeUnit = {
  placeOf: day => toDate(day).getUTCFullYear(),
  dayOf: place => toDay(place, 0),
}

/** By `c:baseTimeUnit`. */
const units: ReadonlyMap<string | undefined, TimeUnit> = new Map([
  ['days', days],
  ['months', months],
  ['years', years],
])

/** Some ten years of days, more than any chart has px. Dates that would need more places stand side by side instead. */
const mostPlaces = 4000

export interface SpreadSeries {
  readonly series: ReadSeries[]
  /** Dates beyond the ends of the axis have no place. */
  readonly placeOf: ColumnOf
  /** the date at each place */
  readonly days: readonly number[]
  /** Lines break at the dates that lack a value, though not between dates. */
  readonly hasGaps: boolean
}

/** Whether all dates are equally far apart, as those of weeks are: side by side, they have the right distances. */
export function haveEvenDates(series: readonly ReadSeries[]): boolean {
  const dates = series.find(one => one.dates?.length)?.dates ?? []
  const [first = 0, second = 0] = dates.map(Number)
  return second > first && dates.every((date, at) => date === first + at * (second - first))
}

/**
 * Gives the days, months or years between a chart's dates places of their own, so that points stand in the order of
 * their dates, and as far apart. Undefined where they do already. `format` is that of the labels; `breaksLines` says
 * whether lines break at missing values.
 */
export function spreadDates(
  series: readonly ReadSeries[],
  axis: XmlElement | undefined,
  format: string | undefined,
  breaksLines: boolean,
): SpreadSeries | undefined {
  const dates = series.find(one => one.dates?.length)?.dates ?? []
  // A chart may reach beyond the last of its dates.
  const known = dates.filter(date => date !== null)
  if (known.length === 0 || !known.every(isDay)) return undefined
  const unit = units.get(childValue(axis, 'c:baseTimeUnit')) ?? findUnit(known)
  const endOf = (name: string) => {
    const day = readNumber(childValue(childElement(axis, 'c:scaling'), name))
    return day !== undefined && isDay(day) ? unit.placeOf(day) : undefined
  }
  const slots = findSlots(
    dates.map(date => (date === null ? null : unit.placeOf(date))),
    { first: endOf('c:min'), last: endOf('c:max') },
  )
  const { places, slotOf } = slots
  const isSpread = places.length === dates.length && dates.every((_, at) => slotOf.get(at) === at)
  if (isSpread || places.length === 0) return undefined

  const spread = <T>(list: readonly T[], between: (place: number) => T | null = () => null) => {
    const moved = places.map(between)
    for (const [at, slot] of slotOf) moved[slot] = list[at] ?? null
    return moved
  }
  const write = categoryWriter(format)
  const labelOf = (day: number) => write(String(day))
  const labels = dates.map(date => (date === null ? null : labelOf(date)))
  const categories = spread(labels, place => labelOf(unit.dayOf(place)))
  const hasGaps = breaksLines && series.some(one => lacksValues(one, dates))
  const moved = series.map(one => {
    if (one.group.kind === 'scatter') return one
    const placed = spreadSeries(one, categories, spread)
    return hasGaps && isPlainLine(one) ? joinDates(placed, [...slotOf.values()]) : placed
  })
  return { series: moved, placeOf: at => slotOf.get(at), days: places.map(unit.dayOf), hasGaps }
}

interface Slots {
  /** the day, month or year of each, in their order */
  readonly places: readonly number[]
  /** by the point's place in the file; without those beyond the ends of the axis */
  readonly slotOf: ReadonlyMap<number, number>
}

/** Points of one day stand side by side, and all do so where there would be too many days. */
function findSlots(
  stored: readonly (number | null)[],
  ends: { readonly first: number | undefined; readonly last: number | undefined },
): Slots {
  const known = stored.filter(place => place !== null)
  const first = ends.first ?? known.reduce((least, place) => Math.min(least, place))
  const last = ends.last ?? known.reduce((most, place) => Math.max(most, place))
  const order = stored
    .flatMap((place, at) =>
      place !== null && place >= first && place <= last ? { place, at } : [],
    )
    .sort((one, other) => one.place - other.place)
  const shared = order.length - new Set(order.map(({ place }) => place)).size
  const isSparse = last - first + 1 + shared > mostPlaces
  const places: number[] = []
  const slotOf = new Map<number, number>()
  let next = first
  const fillUpTo = (end: number) => {
    for (; !isSparse && next < end; next++) places.push(next)
  }
  for (const { place, at } of order) {
    fillUpTo(place)
    slotOf.set(at, places.length)
    places.push(place)
    next = place + 1
  }
  fillUpTo(last + 1)
  return { places, slotOf }
}

function spreadSeries(
  series: ReadSeries,
  categories: ReadSeries['categories'],
  spread: <T>(list: readonly T[]) => (T | null)[],
): ReadSeries {
  const { kind, stacking } = series.group
  const values = spread(series.values)
  const isFilled = kind === 'area' || (kind === 'line' && stacking !== undefined)
  const { pointColors, pointGradients, linePieces, label } = series.config
  const config = {
    ...series.config,
    ...(pointColors && { pointColors: spread(pointColors) }),
    ...(pointGradients && { pointGradients: spread(pointGradients) }),
    ...(linePieces && { linePieces: reachBack(spread(linePieces.map(piece => ({ piece })))) }),
    ...(label.texts && { label: { ...label, texts: spread(label.texts) } }),
  }
  return { ...series, categories, values: isFilled ? fillBetween(values) : values, config }
}

const isPlainLine = ({ group, trends }: ReadSeries) =>
  group.kind === 'line' && !group.stacking && trends.length === 0

const lacksValues = (series: ReadSeries, dates: readonly (number | null)[]) =>
  isPlainLine(series) &&
  !series.config.joinsGaps &&
  series.values.some((value, at) => value === null && dates[at] !== null)

/** Sets points without a mark or label on a line between neighbouring dates, so that it breaks nowhere else. */
function joinDates(series: ReadSeries, places: readonly number[]): ReadSeries {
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

/** A piece of line is now several pieces, up to the place of its date: all of them get its look. */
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

/** The largest unit that is no longer than the shortest time between two different dates. */
function findUnit(dates: readonly number[]): TimeUnit {
  const sorted = dates.toSorted((a, b) => a - b)
  const least = sorted.reduce((shortest, date, at) => {
    const distance = date - (sorted[at - 1] ?? date)
    return distance > 0 ? Math.min(shortest, distance) : shortest
  }, Number.POSITIVE_INFINITY)
  return least >= 365 ? years : least >= 28 ? months : days
}
