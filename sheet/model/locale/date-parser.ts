import { type CivilDate, createCivilDate } from '#common/number-format/civil-date.ts'
import { DateRule } from './date-rule.ts'
import { getTimeFormats, type LocaleData } from './locale-data.ts'
import { oncePerLocale } from './once-per-locale.ts'
import { dayOfTimes, type ParsedDateTime } from './parsed-date-time.ts'
import { TimeRule } from './time-rule.ts'

/** Longer than any date with its time. Every text of a sheet may be offered here. */
const longestText = 100

/** Reads dates and times as a locale writes them. */
export class DateParser {
  readonly #dateRules: readonly DateRule[]
  readonly #timeRules: readonly TimeRule[]

  constructor(data: LocaleData, datePatterns: readonly string[], timeFormats: readonly string[]) {
    const months = DateRule.preBuild(data)
    const periods = TimeRule.preBuild(data)
    this.#dateRules = datePatterns.map(pattern => new DateRule(pattern, months))
    this.#timeRules = timeFormats.map(format => new TimeRule(format, periods))
  }

  /** A date, a time, or both in either order. */
  parse(text: string, wantsCode = false): ParsedDateTime | null {
    if (text.length > longestText || !/\d/.test(text)) return null
    const words = text.trim().split(/\s+/)
    for (let split = 0; split < words.length; split++) {
      const first = words.slice(0, split).join(' ')
      const second = words.slice(split).join(' ')
      const found =
        this.#parseBoth(first, second, wantsCode) ?? this.#parseBoth(second, first, wantsCode)
      if (found) return found
    }
    return null
  }

  parseDate(text: string, wantsCode = false): ParsedDateTime | null {
    return matchFirst(this.#dateRules, text, wantsCode)
  }

  parseTime(text: string, wantsCode = false): ParsedDateTime | null {
    return matchFirst(this.#timeRules, text, wantsCode)
  }

  /** The time may exceed a day, which then moves the date on. */
  mergeDateTime(
    date: ParsedDateTime | null,
    time: ParsedDateTime | null,
    wantsCode = false,
  ): ParsedDateTime | null {
    if (!date || !time) return date ?? time
    const passed = time.v.getTime() - createCivilDate(...dayOfTimes).getTime()
    return {
      v: new Date(date.v.getTime() + passed) as CivilDate,
      ...(wantsCode && { fc: `${date.fc} ${time.fc}` }),
    }
  }

  /** Either text may be empty, but what it holds must be read whole. */
  #parseBoth(dateText: string, timeText: string, wantsCode: boolean): ParsedDateTime | null {
    const date = dateText ? this.parseDate(dateText, wantsCode) : null
    if (dateText && !date) return null
    const time = timeText ? this.parseTime(timeText, wantsCode) : null
    if (timeText && !time) return null
    return this.mergeDateTime(date, time, wantsCode)
  }
}

export const getDateParser = oncePerLocale(locale => {
  const data = locale.getData()
  return new DateParser(data, data.date_patterns, getTimeFormats(data))
})

function matchFirst(
  rules: readonly (DateRule | TimeRule)[],
  text: string,
  wantsCode: boolean,
): ParsedDateTime | null {
  for (const rule of rules) {
    const found = rule.match(text, wantsCode)
    if (found) return found
  }
  return null
}
