/** More marks over one letter than any script has, and each makes the letter's drawing slower. */
const surplusMarks = /(\p{M}{30})\p{M}+/gu

/**
 * Signs that nobody sees: those that join letters or let a line end, and those that turn the text's direction. So many
 * in a row do no more than fewer would, but browsers draw each by itself.
 */
const surplusSigns =
  /([\u00ad\u061c\u200b-\u200f\u202a-\u202e\u2060-\u2069\ufeff]{100})[\u00ad\u061c\u200b-\u200f\u202a-\u202e\u2060-\u2069\ufeff]+/g

/** Shorter texts have no surplus. */
const shortest = 30

export function withoutSurplusMarks(text: string): string {
  if (text.length <= shortest) return text
  return text.replace(surplusMarks, '$1').replace(surplusSigns, '$1')
}
