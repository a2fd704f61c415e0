/*
 * Turns Gregorian dates into the civil Islamic calendar through two `Intl` formatters, each made
 * at its first use and then kept, as making one is slow.
 */
import type { SerialDateParts } from './serial-date.ts'

/** A date as people in Arabia count it. */
export interface IslamicDate {
  readonly year: number
  /** 1 to 12 */
  readonly month: number
  readonly day: number
}

let numbers: Intl.DateTimeFormat | undefined
let names: Intl.DateTimeFormat | undefined

export function toIslamicDate(date: SerialDateParts): IslamicDate {
  numbers ??= new Intl.DateTimeFormat('en-u-ca-islamic-civil', {
    timeZone: 'UTC',
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
  })
  const parts = numbers.formatToParts(toTime(date))
  // Looked up by type, since the parts also hold separators and an era.
  const find = (kind: string) => Number(parts.find(({ type }) => type === kind)?.value)
  return { year: find('year'), month: find('month'), day: find('day') }
}

export function nameIslamicMonth(date: SerialDateParts): string {
  names ??= new Intl.DateTimeFormat('ar-u-ca-islamic-civil', { timeZone: 'UTC', month: 'long' })
  return names.format(toTime(date))
}

function toTime({ year, month, day }: SerialDateParts): number {
  // `Date.UTC` counts months from 0, so March goes in as 2. Both formatters use UTC too, or the
  // day could shift with the reader's time zone.
  return Date.UTC(year, month - 1, day)
}
