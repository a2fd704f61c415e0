/** Three digits after a comma are thousands. */
const behindPoint = /(?:(?:\.|,(?!\d{3}\b))\d+)?\D*$/
const behindComma = /(?:,\d+)?\D*$/

/** Numbers and their units are shorter than this. */
const mostLetters = 40

/**
 * The end of a text that stands to the right of a decimal tab stop: what follows the whole part of its number. A text
 * without digits ends at the stop. `hasDecimalCommas` tells of a text whose numbers have commas in the place of points.
 */
export function textBehindPoint(text: string, hasDecimalCommas = false): string {
  const end = text.slice(-mostLetters)
  if (!/\d/.test(end)) return ''
  return (hasDecimalCommas ? behindComma : behindPoint).exec(end)![0]
}

/** Whether numbers in a language have commas in the place of points */
export function hasDecimalCommas(language: string): boolean {
  try {
    // For a language that they don't know, browsers would take that of the device. With a second one here, they take
    // English.
    return new Intl.NumberFormat([language, 'en']).format(1.5) === '1,5'
  } catch {
    // Files name languages that there aren't.
    return false
  }
}
