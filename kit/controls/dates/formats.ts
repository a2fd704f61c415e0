import { format, isValid, parse } from 'date-fns'
import { isDefined } from '#common/is-defined.ts'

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

/**
 * A word of the library's own letters: one letter any number of times ("EEEE"), or several, each at least twice
 * ("MMMyy"). Other words, such as "um", are plain text. The letters in the first brackets mean nothing to the library,
 * which throws at them.
 */
const libraryLetters = /^(?!.*[ACDFJNUVWZfgjlnorv])(?:(.)\1*|(?:(.)\2+(?!\2))+)$/

/** The first of each is the usual one. */
export const dateFormats = ['m/d/Y', 'd/m/Y', 'Y-m-d', 'd.m.Y', 'd-m-Y'] as const
export const timeFormats = ['h:i a', 'H:i'] as const

/** Words between the letters, such as "um" and "Uhr", stand for themselves. */
export function convertToLibraryFormat(kitFormat: string): string {
  return kitFormat.replace(/'[^']*'|[\p{Script=Latin}\p{M}]+/gu, word => {
    if (word.startsWith("'")) return word
    const letters = Array.from(word, letter => patterns.get(letter))
    if (letters.every(isDefined)) return letters.join('')
    return libraryLetters.test(word) ? word : `'${word}'`
  })
}

export { convertToLibraryFormat as convertToDateFnFormat }

/** The blank is there without a date, too: a text with a time alone has to begin with one. */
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
