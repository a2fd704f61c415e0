import { firstOfficeDay, msPerDay, toOfficeDay } from '#common/days.ts'

const lastDay = 2_958_465
/** Spreadsheets take no longer ones. Unclosed brackets are searched for their end from each one. */
export const longestCode = 255

export const isDay = (value: number): boolean => value >= 0 && value <= lastDay

/** In universal time. */
export const toDate = (day: number): Date => new Date(firstOfficeDay + Math.round(day * msPerDay))

export const toDay = (year: number, month: number): number =>
  Math.round(toOfficeDay(Date.UTC(year, month)))

/** A category's label as its number format shows it, as far as axes need it: dates and percentages. */
export function formatCategory(text: string, code = ''): string {
  const value = Number(text)
  if (text.trim() === '' || !Number.isFinite(value)) return text
  if (isDateFormat(code) && isDay(value)) return formatDate(toDate(value), patternIn(code))
  if (withoutTexts(patternIn(code)).includes('%')) return `${Math.round(value * 1e4) / 100}%`
  return String(Math.round(value * 1e10) / 1e10)
}

export function isDateFormat(code = ''): boolean {
  const plain = withoutTexts(patternIn(code))
  return /[ymd]/i.test(plain) && !/general/i.test(plain)
}

/** The first part of a number format, without colours and conditions. */
const patternIn = (code: string) =>
  code
    .slice(0, longestCode)
    .split(';')[0]!
    .replace(/"[^"]*"|\[[^\]]*\]|\\./g, literal => (literal.startsWith('[') ? '' : literal))

const withoutTexts = (pattern: string) => pattern.replace(/"[^"]*"|\\./g, '')

// Written out: the browser's own formats take longer to make than all the rest of a reader to load.
const months =
  'January February March April May June July August September October November December'.split(' ')
const weekdays = 'Sunday Monday Tuesday Wednesday Thursday Friday Saturday'.split(' ')

function formatDate(date: Date, pattern: string): string {
  const two = (value: number) => String(value).padStart(2, '0')
  let afterHours = false
  return pattern.replace(/"[^"]*"|\\.|y+|m+|d+|h+|s+|@|_.|\*./gi, token => {
    if (token.startsWith('"')) return token.slice(1, -1)
    if (token.startsWith('\\')) return token.slice(1)
    const [kind, length] = [token[0]!.toLowerCase(), token.length]
    const minutes = afterHours && length < 3
    afterHours = kind === 'h'
    switch (kind) {
      case 'y':
        return length > 2 ? String(date.getUTCFullYear()) : two(date.getUTCFullYear() % 100)
      case 'm': {
        if (minutes) return two(date.getUTCMinutes())
        if (length > 2) return inLetters(months[date.getUTCMonth()]!, length)
        const number = date.getUTCMonth() + 1
        return length > 1 ? two(number) : String(number)
      }
      case 'd':
        if (length > 2) return inLetters(weekdays[date.getUTCDay()]!, length)
        return length > 1 ? two(date.getUTCDate()) : String(date.getUTCDate())
      case 'h':
        return length > 1 ? two(date.getUTCHours()) : String(date.getUTCHours())
      case 's':
        return two(date.getUTCSeconds())
      default:
        return ''
    }
  })
}

const inLetters = (name: string, length: number) => (length > 3 ? name : name.slice(0, 3))
