import { escapeRegExp } from 'es-toolkit'
import { createCivilDate, getCivilNow } from '#common/number-format/civil-date.ts'
import type { MonthName } from '#common/number-format/number-format-locale.ts'
import { own } from '#common/own.ts'
import type { ParsedDateTime } from './parsed-date-time.ts'

/** What all date rules of a locale share of its month names. */
export interface MonthWords {
  /** the source of a pattern: digits or a name */
  readonly pattern: string
  /** the month, counted from 0, by its name in lower case */
  readonly names: ReadonlyMap<string, number>
  /** the same by its abbreviation, without a dot at the end */
  readonly abbreviations: ReadonlyMap<string, number>
}

type DateField = 'D' | 'M' | 'Y'

/** A field as typed: its number (months count from 0), and how many letters of a format code show it the same way. */
interface FieldValue {
  readonly value: number
  readonly width: number
}

/** Reads dates typed in one order of day, month and year, such as "M/D/Y". */
export class DateRule {
  readonly #fields: readonly DateField[]
  /** as it stands in format codes */
  readonly #separator: string
  readonly #form: RegExp
  readonly #months: MonthWords

  constructor(pattern: string, months: MonthWords) {
    this.#months = months
    this.#fields = (pattern.match(/[DMY]/g) ?? []).slice(0, 3) as DateField[]
    this.#separator = findSeparator(pattern)
    const sources = { D: '(\\d{1,2})', M: `(${months.pattern})`, Y: '(\\d{4}|\\d{2})' }
    const source = pattern.replace(/[DMY]|\s+|[^DMY\s]+/g, piece => {
      if (/\s/.test(piece)) return '\\s+'
      return own(sources, piece) ?? escapeRegExp(piece)
    })
    this.#form = new RegExp(`^${source}$`, 'i')
  }

  static preBuild(data: { readonly months: readonly MonthName[] }): MonthWords {
    const names = new Map<string, number>()
    const abbreviations = new Map<string, number>()
    const words = new Set<string>()
    for (const [month, [, abbreviation, name]] of data.months.entries()) {
      const short = abbreviation.toLowerCase()
      names.set(name.toLowerCase(), month)
      abbreviations.set(dropDot(short), month)
      words.add(escapeRegExp(name.toLowerCase()))
      words.add(escapeRegExp(dropDot(short)) + (short.endsWith('.') ? '\\.?' : ''))
    }
    // "March" begins with "Mar".
    const sorted = [...words].sort((a, b) => b.length - a.length)
    return { pattern: ['\\d{1,2}', ...sorted].join('|'), names, abbreviations }
  }

  match(text: string, wantsCode = false): ParsedDateTime | null {
    const match = this.#form.exec(text)
    if (!match) return null
    /** Undefined for a field that the pattern doesn't have */
    const typed = (field: DateField) => match.slice(1)[this.#fields.indexOf(field)]
    const now = getCivilNow()
    const year = readYear(typed('Y'), now.getUTCFullYear())
    const day = readDay(typed('D'), now.getUTCDate())
    const month = this.#readMonth(typed('M'))
    if (!month || year.value <= 0 || day.value > 31) return null
    // The day with the serial number 0 is shown as 1/0/1900. No other year has a day 0.
    if (day.value === 0 && year.value !== 1900) return null
    const values = { D: day, M: month, Y: year }
    return {
      // A day beyond the month's end leads into the next month: 2/30/2021 is the 2nd of March.
      v: createCivilDate(year.value, month.value, day.value),
      d: true,
      ...(wantsCode && { fc: this.#writeCode(values) }),
    }
  }

  /** Null also for a pattern without a month: it would take any number for a date of this one. */
  #readMonth(text = ''): FieldValue | null {
    if (/^\d/.test(text)) {
      const value = Number(text) - 1
      return value >= 0 && value < 12 ? { value, width: getWidth(text) } : null
    }
    const name = dropDot(text.toLowerCase())
    const named = this.#months.names.get(name)
    if (named !== undefined) return { value: named, width: 4 }
    const abbreviated = this.#months.abbreviations.get(name)
    return abbreviated === undefined ? null : { value: abbreviated, width: 3 }
  }

  #writeCode(values: Readonly<Record<DateField, FieldValue>>): string {
    return this.#fields
      .map(field => field.toLowerCase().repeat(values[field].width))
      .join(this.#separator)
  }
}

/** Two digits always mean a year of this century. */
function readYear(text: string | undefined, thisYear: number): FieldValue {
  if (text === undefined) return { value: thisYear, width: 4 }
  const value = Number(text)
  return text.length === 2 ? { value: 2000 + value, width: 2 } : { value, width: 4 }
}

function readDay(text: string | undefined, today: number): FieldValue {
  return text === undefined
    ? { value: today, width: 1 }
    : { value: Number(text), width: getWidth(text) }
}

/** "dd" keeps a zero that was typed in front, "d" doesn't. */
function getWidth(text: string): number {
  return /^0\d/.test(text) ? 2 : 1
}

function dropDot(text: string): string {
  return text.replace(/\.$/, '')
}

/** Quoted where format codes would take it for a decimal point. */
function findSeparator(pattern: string): string {
  if (pattern.includes('-')) return '-'
  return pattern.includes('.') ? '"."' : '/'
}
