import { charsetDecoder } from './charset-decoder.ts'
import { currencyWords, lettersOfLanguages, oddWords } from './letter-usage.ts'

/*
 * What each sign adds is the natural logarithm of how likely it is, found by trying real tables and notes.
 */

/** What a sign is to those beside it. */
const Kind = { other: 0, small: 1, capital: 2, letter: 3, mark: 4, symbol: 5, none: 6 } as const

/** Beside words or alone, in texts of any language. */
const usualMarks = /[’‘“”„´«»–—…•·°€£¥¢©®™¹²³¼½¾‰§№ªº¿¡µ±×÷\u00a0]/

/** Of more words, their letters say enough. */
const mostLookedAt = 100

/** How likely these are words of the character set, by the likeliest of the languages that are written with it. */
export function weighLetters(charset: string, words: readonly Uint8Array[]): number {
  const signs = [...charsetDecoder(charset).decode(Uint8Array.from({ length: 256 }, (_, at) => at))]
  const kinds = Uint8Array.from(signs, kindOf)
  const isLatin = /^(?:windows-125[0247]|macintosh|iso-8859-(?:2|15)|ibm85[02])$/.test(charset)
  const likelihoods = lettersOfLanguages[charset]!.map((letters, index) => {
    const shares = shareOut(letters)
    // One in seven letters of such words is foreign.
    const weights = Float64Array.from(signs, sign => {
      return (isLatin ? -1.9 : 0) + (shares.get(sign.toLowerCase()[0]!) ?? -8)
    })
    // The languages of more people stand first.
    return words.reduce((sum, word) => sum + weighWord(word, kinds, weights, isLatin), -0.4 * index)
  })
  const texts = words
    .slice(0, mostLookedAt)
    .map(word => Array.from(word, byte => signs[byte]).join(''))
  const odd = texts.filter(text => oddWords.test(text))
  const sure = texts.filter(text => currencyWords.test(text))
  return Math.max(...likelihoods) - 3 * odd.length + 5 * sure.length
}

function kindOf(sign: string): number {
  // Some of these are letters, too.
  if (usualMarks.test(sign)) return Kind.mark
  if (/\p{Ll}/u.test(sign)) return Kind.small
  if (/\p{Lu}/u.test(sign)) return Kind.capital
  if (/[\p{L}\p{M}]/u.test(sign)) return Kind.letter
  if (sign < '\x80') return Kind.other
  return /[\p{C}\ufffd]/u.test(sign) ? Kind.none : Kind.symbol
}

/** Each letter is about as usual as its place in the list says. */
function shareOut(letters: string): Map<string, number> {
  const all = [...letters]
  const sum = all.reduce((total, _, index) => total + 1 / (index + 2), 0)
  return new Map(all.map((letter, index) => [letter, Math.log(1 / (index + 2) / sum)]))
}

function weighWord(
  word: Uint8Array,
  kinds: Uint8Array,
  weights: Float64Array,
  isLatin: boolean,
): number {
  const isLetter = (at: number) => {
    const kind = kinds[word[at] ?? 0]!
    return kind >= Kind.small && kind <= Kind.letter
  }
  // Signs of western texts look like single letters of other scripts.
  let weight = !isLatin && word.length === 1 ? -3 : 0
  for (let at = 0; at < word.length; at++) {
    const byte = word[at]!
    const kind = kinds[byte]!
    const [before, after] = [kinds[word[at - 1] ?? 0]!, kinds[word[at + 1] ?? 0]!]
    if (byte < 0x80) {
      // Hardly a word mixes Latin letters with others.
      const isBesideForeign = (word[at - 1] ?? 0) >= 0x80 || (word[at + 1] ?? 0) >= 0x80
      if (isLetter(at) && isBesideForeign) weight -= isLatin ? 0.1 : 5
    } else if (isLetter(at)) {
      weight += weights[byte]!
      // A capital stands first, or among others.
      if (kind === Kind.capital) weight -= before === Kind.small ? 5 : 0.5
      else if (after === Kind.capital) weight -= 5
    } else if (kind === Kind.mark) {
      weight -= isLetter(at - 1) && after !== Kind.other ? 8 : 4
    } else {
      weight -= kind === Kind.none ? 14 : 10
    }
  }
  return weight
}
