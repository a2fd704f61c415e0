/** Scripts whose writers put no space between words, or none before what ends a word, as in Korean. */
const letter =
  '[\\p{sc=Han}\\p{sc=Hira}\\p{sc=Kana}\\p{sc=Bopo}\\p{sc=Hang}\\p{sc=Thai}\\p{sc=Laoo}\\p{sc=Khmr}\\p{sc=Mymr}]'

const letterAt = new RegExp(letter, 'uy')
/** Writers of all scripts forget the space behind a short heading, as in `**Note:**text`. */
const headingEnd = /^[!?.]/
const anyLetterAt = /\p{L}/uy
/** Behind other signs, stars before a number may be a power, as in `n!**2`. */
const colon = /^[:：]/
const letterOrDigitAt = /[\p{L}\p{Nd}]/uy
/** Behind these, stars do begin an emphasis. */
const opening = /^[\s\p{Ps}\p{Pi}]/u

/** The parser's groups for stars that can only begin an emphasis, and for those that can begin and end one. */
const beginning = 3
const either = 5

/**
 * The parser's rule for where emphasis can end. By itself it takes stars between a sign and a letter for a
 * beginning, as in `**标题：**内容`: it counts on spaces between words.
 */
export class UnspacedClosingRule extends RegExp {
  override exec(source: string): RegExpExecArray | null {
    const match = super.exec(source)
    if (!match?.[beginning] || opening.test(match[0])) return match
    const next = nextAfter(match[0])
    next.lastIndex = this.lastIndex
    if (!next.test(source)) return match
    match[either] = match[beginning]
    match[beginning] = ''
    return match
  }
}

/** What can follow the emphasis that ends with this sign and its stars. */
function nextAfter(end: string): RegExp {
  if (colon.test(end)) return letterOrDigitAt
  return headingEnd.test(end) ? anyLetterAt : letterAt
}

/** The parser's rule for what may stand before emphasis that begins with a sign, as in `他说**「重要」**的事`. */
export function withUnspacedLetters(rule: RegExp): RegExp {
  return new RegExp(`${rule.source}|^${letter}`, rule.flags)
}
