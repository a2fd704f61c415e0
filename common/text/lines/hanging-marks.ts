import type { TextRuler } from '../measuring/text-ruler.ts'

const closingMark = /[、。，．：；！？）］｝〉》」』】〕〗]/
const closingQuote = /[”’]/
/** From this share of a letter's width on, a quote counts as one of East Asian fonts, in which it is as wide as letters. */
const wideQuote = 0.9
/** "）". Browsers leave out the blank half of any closing mark before it, by which that half is measured. */
const otherMark = 0xff09

/** What of an East Asian point, comma or closing bracket may stand behind a line's end */
export type HangingPart = 'whole' | 'blank half'

/**
 * px of an East Asian mark that may stand behind a line's end. Undefined for what doesn't close the text before it. The ruler
 * has the mark's style.
 */
export function widthOfHanging(
  part: HangingPart,
  mark: string,
  ruler: TextRuler,
): number | undefined {
  const isClosing = closingMark.test(mark) || (closingQuote.test(mark) && isWide(mark, ruler))
  if (!isClosing) return undefined
  return part === 'whole' ? ruler.measure(mark).width : blankHalfOf(mark, ruler)
}

/** px that the browser leaves out between it and another mark; 0 where the font has no such gap */
function blankHalfOf(mark: string, ruler: TextRuler): number {
  return -ruler.measureKerning(mark.charCodeAt(0), otherMark)
}

/** Quotes are as wide as East Asian letters in fonts for these alone. */
function isWide(quote: string, ruler: TextRuler): boolean {
  return ruler.measure(quote).width > wideQuote * ruler.measure('一').width
}
