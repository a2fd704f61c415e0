const sections = /(?:"[^"]*"?|\\.|[^;"\\])+/gs
/**
 * What has a meaning as it stands, then words with the point behind them, and points that belong to no number: only the last
 * two are in groups.
 */
const parts =
  /"[^"]*"?|[\\_*!].|\[[^\]]*\]|general|am\/pm|a\/p|(?<=[0#?.])e(?=[-+])|s+\.0+|([a-z]+)(\.?)|(?<![0#?,])(\.)(?![0#?])/gis
const placeholder = /[0#?]/
const dateLetters = /^[ymdhs]+$/i

/**
 * Puts letters in quotes that stand for themselves. Files written by scripts lack these, as in "0.0,K", "0 km" and
 * "yyyy-mm-ddThh:mm:ss".
 */
export function quoteWords(code: string): string {
  return code.replace(sections, section => {
    const words = [...section.matchAll(parts)].flatMap(([, word]) => word ?? [])
    const hasNumber = placeholder.test(section.replace(parts, ''))
    // Beside a number, words are text, unless they are those of a date. Without one, a section has a date or a word like "General",
    // and only where it has no words at all are its points text.
    const isText = hasNumber ? !isDate(words) : words.length === 0
    return section.replace(parts, (part, word?: string, end?: string, point?: string) => {
      if (isText) return word ? `"${word}${end}"` : point ? '\\.' : part
      // A word alone may be another language's "General".
      return part.replace(/^(d+)T(h+)$/i, '$1\\T$2').replace(/^(s+)Z$/i, '$1\\Z')
    })
  })
}

/** Fewer letters are a unit, such as "m/s" and "mm". */
const leastOfDate = 3

function isDate(words: readonly string[]): boolean {
  return words.every(word => dateLetters.test(word)) && words.join('').length >= leastOfDate
}
