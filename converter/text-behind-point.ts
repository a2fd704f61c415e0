/** Three digits after a comma are thousands. */
const behindPoint = /(?:(?:\.|,(?!\d{3}\b))\d+)?\D*$/

/** Numbers and their units are shorter than this. */
const mostLetters = 40

/** What of a number stands behind a tab stop for points. A text without digits ends there. */
export function textBehindPoint(text: string): string {
  const end = text.slice(-mostLetters)
  return /\d/.test(end) ? behindPoint.exec(end)![0] : ''
}
