const stored = /^(\d{4})-(\d\d)-(\d\d)(?:T(\d\d):(\d\d)(?::(\d\d))?)?/

/** Characters. Each may stand for a word, and people write some twenty. */
const longestForm = 100

/** Letters of a kind, large or small, and texts in quotes */
const parts = /'([^']*)'|d+|m+|y+|h+|s+|am\/pm/gi

/** A date as files store it ("2026-05-04"), in the form "d MMMM yyyy"; undefined for what isn't one. */
export function writeDate(text: string, form: string, language = 'en-US'): string | undefined {
  const [, ...numbers] = stored.exec(text) ?? []
  if (numbers.length === 0) return undefined
  const [year = 0, month = 1, day = 1, hour = 0, minute = 0, second = 0] = numbers.map(each =>
    Number(each ?? 0),
  )
  const date = new Date(Date.UTC(year, month - 1, day, hour, minute, second))
  const word = (kind: 'month' | 'weekday', width: 'long' | 'short'): string => {
    // Beside a day, some languages write months otherwise.
    const beside = kind === 'month' && /d/.test(form) ? ({ day: 'numeric' } as const) : {}
    // The numbers beside it are Gregorian, also where people mostly use another calendar, as in Iran.
    const options = { [kind]: width, ...beside, timeZone: 'UTC', calendar: 'gregory' }
    const written = formatterOf(language, options).formatToParts(date)
    return written.find(({ type }) => type === kind)?.value ?? ''
  }
  const number = (value: number, letters: string) =>
    String(value).padStart(Math.min(letters.length, 2), '0')
  return form
    .slice(0, longestForm)
    .replace(parts, (letters: string, quoted: string | undefined) => {
      if (quoted !== undefined) return quoted
      const width = letters.length > 3 ? 'long' : 'short'
      switch (letters[0]) {
        case 'd':
        case 'D':
          return letters.length > 2 ? word('weekday', width) : number(day, letters)
        case 'M':
          return letters.length > 2 ? word('month', width) : number(month, letters)
        case 'y':
        case 'Y':
          return letters.length > 2 ? String(year) : number(year % 100, '00')
        case 'H':
          return number(hour, letters)
        case 'h':
          return number(hour % 12 || 12, letters)
        case 'm':
          return number(minute, letters)
        case 's':
        case 'S':
          return number(second, letters)
        default:
          return hour < 12 ? 'AM' : 'PM'
      }
    })
}

/** What the code of a field for the day or the time stands for at this moment (`DATE \@ "d MMMM yyyy"`). */
export function writeNow(kind: 'DATE' | 'TIME', code: string, language?: string): string {
  const now = new Date()
  const [, quoted, word] = /\\@\s*(?:"([^"]*)"|(\S+))/.exec(code) ?? []
  const form = quoted ?? word
  if (form === undefined) {
    const usual =
      kind === 'DATE' ? ({ dateStyle: 'short' } as const) : ({ timeStyle: 'short' } as const)
    return formatterOf(language ?? 'en-US', usual).format(now)
  }
  // `toISOString` tells the time of UTC, and the reader's clock is to be shown.
  const local = new Date(now.getTime() - now.getTimezoneOffset() * 60_000)
  return writeDate(local.toISOString(), form, language) ?? ''
}

/** Files may name languages that nobody knows. */
function formatterOf(language: string, options: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  try {
    return new Intl.DateTimeFormat(language, options)
  } catch {
    return new Intl.DateTimeFormat('en-US', options)
  }
}
