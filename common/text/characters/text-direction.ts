export type TextDirection = 'ltr' | 'rtl'

// Whole blocks of letters with a direction. That is enough here: the exact table (`unicode-data.ts`) is only loaded for texts that
// have to be laid out by it.
const rightToLeft = '\\u0591-\\u07ff\\u200f\\ufb1d-\\ufdfd\\ufe70-\\ufefc'
const leftToRight =
  'A-Za-z\\u00c0-\\u00d6\\u00d8-\\u00f6\\u00f8-\\u02b8\\u0300-\\u0590\\u0800-\\u1fff\\u200e\\u2c00-\\ufb1c\\ufe00-\\ufe6f\\ufefd-\\uffff'
const firstStrong = new RegExp(`[${rightToLeft}${leftToRight}]`, 'u')
const startsRightToLeft = new RegExp(`^[${rightToLeft}]`, 'u')

/** The reading order says it (1 is left to right, 2 right to left), or else the first strong character. */
export function getTextDirection(
  text: string | null | undefined,
  readingOrder?: number | null,
): TextDirection {
  if (readingOrder === 2) return 'rtl'
  if (readingOrder === 1 || !text) return 'ltr'
  const strong = firstStrong.exec(text)?.[0]
  return strong && startsRightToLeft.test(strong) ? 'rtl' : 'ltr'
}

/** Whether a right-to-left mark stands before the first letter: the text's author chose the direction. */
function isMarkedRightToLeft(text: string): boolean {
  return firstStrong.exec(text)?.[0] === '\u200f'
}

/**
 * Documents say the direction of a paragraph only by a mark. Without one, a text that is aligned to the left runs
 * from the left, even if it begins with an Arabic or Hebrew word.
 */
export function readsRightToLeft(text: string, textAlign: string): boolean {
  return textAlign === 'left' ? isMarkedRightToLeft(text) : getTextDirection(text) === 'rtl'
}
