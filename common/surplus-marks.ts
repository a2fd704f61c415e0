/** More marks over one letter than any script has, and each makes the letter's drawing slower. */
const mostMarks = 30
const surplusMarks = new RegExp(`(\\p{M}{${mostMarks}})\\p{M}+`, 'gu')

/** Signs that nobody sees: those that join letters or let a line end, and those that turn the text's direction. */
const unseenSign = '[\\u00ad\\u061c\\u200b-\\u200f\\u202a-\\u202e\\u2060-\\u2069\\ufeff]'
/** A hundred in a row do no more than fewer would, but browsers draw each by itself. */
const surplusSigns = new RegExp(`(${unseenSign}{100})${unseenSign}+`, 'g')

export function withoutSurplusMarks(text: string): string {
  if (text.length <= mostMarks) return text
  return text.replace(surplusMarks, '$1').replace(surplusSigns, '$1')
}
