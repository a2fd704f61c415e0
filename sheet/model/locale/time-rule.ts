import { escapeRegExp } from 'es-toolkit'
import { msPerDay } from '#common/days.ts'
import { createCivilDate } from '#common/number-format/civil-date.ts'
import { dayOfTimes, type ParsedDateTime } from './parsed-date-time.ts'

/** What a locale calls AM and PM. */
export interface PeriodWords {
  /** the source of a pattern */
  readonly pattern: string
  /** by word in lower case */
  readonly isAfternoon: ReadonlyMap<string, boolean>
}

type Pair = readonly [morning: string, afternoon: string]

const piecesForm = /hh?|mm?|ss?|AM\/PM|"[^"]*"|\s+|./gs

/** Reads times typed as a time format shows them, such as "hh:mm AM/PM". */
export class TimeRule {
  readonly #format: string
  readonly #form: RegExp
  readonly #periods: PeriodWords

  constructor(format: string, periods: PeriodWords) {
    this.#format = format
    this.#periods = periods
    const source = format.replace(piecesForm, piece => {
      if (piece === 'AM/PM') return `(${periods.pattern})`
      if (piece.startsWith('s')) return '(\\d+(?:\\.\\d*)?)'
      if (/^[hm]/.test(piece)) return '(\\d+)'
      if (/^\s/.test(piece)) return '\\s+'
      // All other pieces are single characters, but for quoted texts.
      return escapeRegExp(piece.length > 1 ? piece.slice(1, -1) : piece)
    })
    this.#form = new RegExp(`^${source}$`, 'i')
  }

  static preBuild(data: {
    readonly long_day_period: Pair
    readonly short_day_period: Pair
  }): PeriodWords {
    const isAfternoon = new Map<string, boolean>()
    for (const [morning, afternoon] of [data.short_day_period, data.long_day_period]) {
      isAfternoon.set(morning.toLowerCase(), false)
      isAfternoon.set(afternoon.toLowerCase(), true)
    }
    // "AM" begins with "A".
    const sorted = [...isAfternoon.keys()].sort((a, b) => b.length - a.length)
    return { pattern: sorted.map(escapeRegExp).join('|'), isAfternoon }
  }

  match(text: string, wantsCode = false): ParsedDateTime | null {
    const fields = this.#form.exec(text)?.slice(1)
    if (!fields) return null
    const periodAt = fields.findIndex(field => this.#periods.isAfternoon.has(field.toLowerCase()))
    const isAfternoon =
      periodAt < 0 ? null : this.#periods.isAfternoon.get(fields[periodAt]!.toLowerCase())!
    const numbers = fields.filter((_, at) => at !== periodAt).map(Number)
    // Fractions of seconds may be typed, but aren't kept.
    const [typedHours = 0, minutes = 0, seconds = 0] = numbers.map(Math.floor)
    if (isAfternoon !== null && typedHours > 12) return null
    const hours = isAfternoon === null ? typedHours : (typedHours % 12) + (isAfternoon ? 12 : 0)
    const v = createCivilDate(...dayOfTimes, hours, minutes, seconds)
    // Some numbers of hours are beyond any calendar.
    if (Number.isNaN(v.getTime())) return null
    const total = (hours * 3600 + minutes * 60 + seconds) * 1000
    return { v, t: true, ...(wantsCode && { fc: this.getFc(total >= msPerDay) }) }
  }

  /** The format code. Times from 24 hours on go on counting. */
  getFc(isElapsed: boolean): string {
    return isElapsed ? this.#format.replace(/hh?/, '[$&]') : this.#format
  }
}
