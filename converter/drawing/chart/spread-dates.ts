import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { isDay } from './calendar-days.ts'
import { categoryWriter } from './category-writer.ts'
import type { ColumnOf } from './chart-table.ts'
import { childValue, readNumber } from './child-values.ts'
import { type DateSlots, findDateSlots } from './date-slots.ts'
import type { ReadSeries } from './read-series.ts'
import { isPlainLine, joinDates, spreadSeries } from './spread-series.ts'
import { type TimeUnit, timeUnitOf } from './time-units.ts'

export interface SpreadSeries {
  readonly series: ReadSeries[]
  /** The slot of each point. Dates beyond the ends of the axis have none. */
  readonly placeOf: ColumnOf
  /** the date of each slot */
  readonly days: readonly number[]
  /** Lines break at dates that lack a value, though not at the days between dates. */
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
  const found = placeDates(dates, axis)
  if (!found) return undefined
  const { unit, numbers, slotOf } = found
  /** Moves the items of `list`, one for each date, to the slots of their dates. `between` gives what fills the others. */
  const spread = <T>(list: readonly T[], between: (number: number) => T | null = () => null) => {
    const moved = numbers.map(between)
    for (const [at, slot] of slotOf) moved[slot] = list[at] ?? null
    return moved
  }
  const write = categoryWriter(format)
  const labelOf = (day: number) => write(String(day))
  const labels = dates.map(date => (date === null ? null : labelOf(date)))
  const categories = spread(labels, number => labelOf(unit.dayOf(number)))
  const hasGaps = breaksLines && series.some(one => lacksValues(one, dates))
  const moved = series.map(one => {
    if (one.group.kind === 'scatter') return one
    const placed = spreadSeries(one, categories, spread)
    return hasGaps && isPlainLine(one) ? joinDates(placed, [...slotOf.values()]) : placed
  })
  return { series: moved, placeOf: at => slotOf.get(at), days: numbers.map(unit.dayOf), hasGaps }
}

/** Undefined where the dates stand in their places already, or aren't all dates. */
function placeDates(
  dates: readonly (number | null)[],
  axis: XmlElement | undefined,
): (DateSlots & { readonly unit: TimeUnit }) | undefined {
  // A chart may have more points than dates: those without one are null.
  const known = dates.filter(date => date !== null)
  if (known.length === 0 || !known.every(isDay)) return undefined
  const unit = timeUnitOf(childValue(axis, 'c:baseTimeUnit'), known)
  const endOf = (name: string) => {
    const day = readNumber(childValue(childElement(axis, 'c:scaling'), name))
    return day !== undefined && isDay(day) ? unit.numberOf(day) : undefined
  }
  const slots = findDateSlots(
    dates.map(date => (date === null ? null : unit.numberOf(date))),
    { first: endOf('c:min'), last: endOf('c:max') },
  )
  const { numbers, slotOf } = slots
  const isSpread = numbers.length === dates.length && dates.every((_, at) => slotOf.get(at) === at)
  return isSpread || numbers.length === 0 ? undefined : { ...slots, unit }
}

const lacksValues = (series: ReadSeries, dates: readonly (number | null)[]) =>
  isPlainLine(series) &&
  !series.config.joinsGaps &&
  series.values.some((value, at) => value === null && dates[at] !== null)
