import { secondsPerDay, toOfficeDay } from '#common/days.ts'
import { sampleLength } from './split-fields.ts'

export type DatePart = 'year' | 'month' | 'day'

export const dayFirst: readonly DatePart[] = ['day', 'month', 'year']

export const monthFirst: readonly DatePart[] = ['month', 'day', 'year']

/**
 * Whether a file has the 3rd of February as "3/2/2026" or as "2/3/2026". Undefined where none of its dates
 * tells it.
 */
export function findDateOrder(text: string): readonly DatePart[] | undefined {
  // Nothing that goes on like a version or an address.
  const date = /(?:^|[^\d./-])(\d\d?)([./-])(\d\d?)\2(?:\d\d){1,2}(?![\d./-])/g
  const dates = text.slice(0, sampleLength).matchAll(date)
  for (const [, first, , second] of dates) {
    if (Number(first) > 12 && Number(second) <= 12) return dayFirst
    if (Number(second) > 12 && Number(first) <= 12) return monthFirst
  }
  return undefined
}

export function localDateOrder(locale?: string): readonly DatePart[] {
  // The order is the same in every time zone, so nobody has to find out the reader's.
  return new Intl.DateTimeFormat(locale, { calendar: 'gregory', timeZone: 'UTC' })
    .formatToParts(0)
    .map(({ type }) => type)
    .filter((type): type is DatePart => /^(?:year|month|day)$/.test(type))
}

/** A day, or a time of it, in the days that workbooks count */
interface DayValue {
  readonly value: number
  /** The number format that shows it as it was written. */
  readonly format: string
}

/** Of years in two digits, "29" is 2029, and "30" is 1930, as spreadsheets read them. */
const firstOfLastCentury = 30

const isoDate = /^(\d{4})-(\d\d)-(\d\d)(?:[T ]([01]\d|2[0-3]):([0-5]\d)(?::([0-5]\d))?)?$/

/** Reads "2026-12-31", also with a time behind it, and dates with their parts in this order, such as "31.12.2026". */
export function readDate(text: string, order: readonly DatePart[]): DayValue | undefined {
  const iso = isoDate.exec(text)
  return iso ? readIsoDate(iso) : readLocalDate(text, order)
}

function readIsoDate(date: RegExpExecArray): DayValue | undefined {
  const [, year, month, day, hours, minutes, seconds] = date.map(Number)
  const days = toDays(year!, month!, day!)
  if (days === undefined) return undefined
  const value = days + ((hours || 0) * 3600 + (minutes || 0) * 60 + (seconds || 0)) / secondsPerDay
  // "T18:05:00" is shown by "T"hh:mm:ss.
  const time = date[0]
    .slice('2026-12-31'.length)
    .replace('T', '"T"')
    .replace(/\d\d/, 'hh')
    .replace(/:\d\d/, ':mm')
    .replace(/:\d\d/, ':ss')
  return { value, format: `yyyy-mm-dd${time}` }
}

function readLocalDate(text: string, order: readonly DatePart[]): DayValue | undefined {
  const local = /^(\d{1,4})([./-])(\d{1,2})\2(\d{1,4})$/.exec(text)
  if (!local) return undefined
  const written = [local[1]!, local[3]!, local[4]!]
  if (!order.every((part, at) => hasLengthOf(part, written[at]!))) return undefined
  const numbers = written.map(Number)
  const partAt = (part: DatePart) => numbers[order.indexOf(part)] ?? 0
  const days = toDays(
    wholeYear(written[order.indexOf('year')] ?? ''),
    partAt('month'),
    partAt('day'),
  )
  if (days === undefined) return undefined
  const codes = order.map((part, at) => {
    const digits = written[at]!
    const isLong = part === 'year' || digits.startsWith('0')
    return part[0]!.repeat(isLong ? digits.length : 1)
  })
  return { value: days, format: codes.join(local[2]) }
}

/** Programs write "0001" where they have no date. It isn't 2001. */
function wholeYear(digits: string): number {
  const year = Number(digits)
  if (digits.length > 2) return year
  return year + (year < firstOfLastCentury ? 2000 : 1900)
}

/** Versions such as "1.2.3" are no dates. */
function hasLengthOf(part: DatePart, { length }: string): boolean {
  return part === 'year' ? length === 2 || length === 4 : length <= 2
}

/** Undefined for a day that no calendar has, or that comes before those which workbooks count. */
function toDays(year: number, month: number, day: number): number | undefined {
  const time = Date.UTC(year, month - 1, day)
  const date = new Date(time)
  const exists = date.getUTCMonth() === month - 1 && date.getUTCDate() === day && year >= 1900
  return exists ? toOfficeDay(time) : undefined
}
