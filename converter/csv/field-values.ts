const msPerDay = 86_400_000
/** 1899-12-30, from which days are counted. */
const firstDay = Date.UTC(1899, 11, 30)

type DatePart = 'year' | 'month' | 'day'

export interface FieldValue {
  readonly value: number | string
  /** The number format that shows it as it was written. */
  readonly format?: string
}

/** Reads the fields of a text file as the people of a country write them. */
export class FieldReader {
  readonly #decimal: string
  readonly #group: string
  readonly #dateOrder: readonly DatePart[]
  readonly #number: RegExp

  constructor(locale?: string) {
    // Only what is written in these digits is read, whose signs differ from those beside a script's own.
    const parts = new Intl.NumberFormat(locale, { numberingSystem: 'latn' }).formatToParts(12345.6)
    const symbolOf = (type: string) => parts.find(part => part.type === type)?.value
    this.#decimal = symbolOf('decimal') ?? '.'
    this.#group = symbolOf('group') ?? ','
    // The order is the same in every time zone, so nobody has to find out the reader's.
    this.#dateOrder = new Intl.DateTimeFormat(locale, { calendar: 'gregory', timeZone: 'UTC' })
      .formatToParts(0)
      .map(({ type }) => type)
      .filter((type): type is DatePart => /^(?:year|month|day)$/.test(type))
    const [decimal, group] = [this.#decimal, this.#group].map(
      symbol => `\\u{${symbol.codePointAt(0)!.toString(16)}}`,
    )
    // Digits that begin with 0 and those of telephones, cards and accounts are names, not numbers.
    this.#number = new RegExp(
      `^-?(?:0|[1-9]\\d{0,14}|[1-9]\\d{0,2}(?:${group}\\d{3})+)(?:${decimal}\\d+)?(%?)$`,
      'u',
    )
  }

  read(text: string): FieldValue {
    const first = text.charCodeAt(0)
    // Most fields are words: nothing that begins like one is a number or a date.
    if (!(first >= 48 && first <= 57) && first !== 45) return { value: text }
    return this.#readNumber(text) ?? this.#readDate(text) ?? { value: text }
  }

  #readNumber(text: string): FieldValue | undefined {
    const found = this.#number.exec(text)
    if (!found) return undefined
    const digits = text.replaceAll(this.#group, '').replace(this.#decimal, '.')
    if (!found[1]) return { value: Number(digits) }
    const places = digits.split('.')[1]?.length ?? 1
    return {
      value: Number.parseFloat(digits) / 100,
      format: places > 1 ? `0.${'0'.repeat(places - 1)}%` : '0%',
    }
  }

  #readDate(text: string): FieldValue | undefined {
    const iso = /^(\d{4})-(\d\d)-(\d\d)(?:[T ](\d\d):(\d\d)(?::(\d\d))?)?$/.exec(text)
    if (iso) {
      const [, year, month, day, hours = 0, minutes = 0, seconds = 0] = iso.map(Number)
      const days = toDays(year!, month!, day!)
      if (days === undefined) return undefined
      const value = days + ((hours || 0) * 3600 + (minutes || 0) * 60 + (seconds || 0)) / 86_400
      const time = text.slice(10).replace('T', '"T"').replace(/\d\d/, 'hh')
      return { value, format: `yyyy-mm-dd${time.replace(/:\d\d/, ':mm').replace(/:\d\d/, ':ss')}` }
    }
    const local = /^(\d{1,4})([./-])(\d{1,2})\2(\d{1,4})$/.exec(text)
    if (!local) return undefined
    const numbers = [local[1], local[3], local[4]].map(Number)
    const partAt = (part: DatePart) => numbers[this.#dateOrder.indexOf(part)] ?? 0
    const year = partAt('year')
    const days = toDays(
      year < 100 ? year + (year < 30 ? 2000 : 1900) : year,
      partAt('month'),
      partAt('day'),
    )
    if (days === undefined) return undefined
    const codes = this.#dateOrder.map((part, at) => {
      const written = [local[1], local[3], local[4]][at]!
      const isLong = part === 'year' || written.startsWith('0')
      return part[0]!.repeat(isLong ? written.length : 1)
    })
    return { value: days, format: codes.join(local[2]) }
  }
}

/** Undefined for a day that no calendar has. */
function toDays(year: number, month: number, day: number): number | undefined {
  const time = Date.UTC(year, month - 1, day)
  const date = new Date(time)
  const exists = date.getUTCMonth() === month - 1 && date.getUTCDate() === day && year >= 1900
  return exists ? (time - firstDay) / msPerDay : undefined
}
