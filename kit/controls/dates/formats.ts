import { format, isValid, parse } from 'date-fns'

/** What the kit's format letters mean to the date library. Its own letters reach it as they are. */
const patterns: ReadonlyMap<string, string> = new Map([
  ['m', 'MM'],
  ['d', 'dd'],
  ['Y', 'yyyy'],
  ['h', 'hh'],
  ['H', 'HH'],
  ['i', 'mm'],
  ['a', 'aaa'],
])

/** The library refuses these, so a word that holds one, such as "Uhr", stands for itself. */
const lettersWithoutMeaning = /[ACDFJNUVWZfgjlnorv]/

/** The first of each is the usual one. */
export const dateFormats = ['m/d/Y', 'd/m/Y', 'Y-m-d', 'd.m.Y', 'd-m-Y'] as const
export const timeFormats = ['h:i a', 'H:i'] as const

export function convertToLibraryFormat(kitFormat: string): string {
  return kitFormat.replace(/'[^']*'|[a-z]+/gi, word => {
    if (word.startsWith("'")) return word
    if (lettersWithoutMeaning.test(word)) return `'${word}'`
    return Array.from(word, letter => patterns.get(letter) ?? letter).join('')
  })
}

export { convertToLibraryFormat as convertToDateFnFormat }

function joinFormats(dateFormat: string, timeFormat: string): string {
  return timeFormat ? `${dateFormat} ${timeFormat}` : dateFormat
}

export function isValidDateString(text: string, dateFormat = '', timeFormat = ''): boolean {
  return parseStringToDate(text, dateFormat, timeFormat) !== false
}

/** False for a text that isn't in the format, or names no date. */
export function parseStringToDate(text: string, dateFormat = '', timeFormat = ''): Date | false {
  const kitFormat = joinFormats(dateFormat, timeFormat)
  const date = parse(text, convertToLibraryFormat(kitFormat), new Date())
  if (!isValid(date)) return false
  // The date library reads "24" as the year 24, which nobody means.
  const year = String(date.getFullYear()).padStart(4, '0')
  return kitFormat.includes('Y') && !text.includes(year) ? false : date
}

export function toDateString(date: Date, kitFormat: string): string {
  // The bare text: callers compare what they catch with it.
  if (!(date instanceof Date)) throw 'need to be Date Object'
  return format(date, convertToLibraryFormat(kitFormat))
}

export { toDateString as toTimeString }

export function toDateTimeString(date: Date, dateFormat: string, timeFormat: string): string {
  return `${toDateString(date, dateFormat)} ${toDateString(date, timeFormat)}`
}
