/** Three digits after a comma are thousands. */
const behindPoint = /(?:(?:\.|,(?!\d{3}\b))\d+)?\D*$/
const behindComma = /(?:,\d+)?\D*$/

/** Numbers and their units are shorter than this. */
const mostLetters = 40

/**
 * What of a number stands behind a tab stop for points. A text without digits ends there. `hasDecimalCommas` tells of a text
 * whose numbers have commas in the place of points.
 */
export function textBehindPoint(text: string, hasDecimalCommas = false): string {
  const end = text.slice(-mostLetters)
  if (!/\d/.test(end)) return ''
  return (hasDecimalCommas ? behindComma : behindPoint).exec(end)![0]
}

/** Whether numbers are written so in a language. */
export function hasDecimalCommas(language: string): boolean {
  try {
    // Alone, a language that browsers don't know would have the numbers of the device's own.
    return new Intl.NumberFormat([language, 'en']).format(1.5) === '1,5'
  } catch {
    // Files name languages that there aren't.
    return false
  }
}
