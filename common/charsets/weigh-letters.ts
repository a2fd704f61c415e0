import { charsetDecoder } from './charset-decoder.ts'
import { currencyWords, oddSpellings, oddWords } from './letter-usage.ts'
import { oneIn } from './one-in.ts'

/**
 * Estimates, tuned by hand until tables and notes in many languages were read rightly. After a change, the short texts of
 * `charset.test.ts` show what it breaks: they are the hardest to tell apart.
 */
const likelihood = {
  /** Letters with accents and the like in western words that have any. */
  accented: oneIn(7),
  /** one that the language doesn't write */
  foreignLetter: oneIn(3000),
  /** Each language of a character set has fewer writers than the one before. */
  nextLanguage: oneIn(1.5),
  oddWord: oneIn(20),
  /** Signs of western texts look like single letters of other scripts. */
  loneLetter: oneIn(20),
  latinBesideAccented: oneIn(1.1),
  /** Hardly a word mixes Latin letters with others. */
  latinBesideOther: oneIn(150),
  capital: oneIn(1.65),
  /** Capitals stand first, or among others. */
  capitalAfterSmall: oneIn(150),
  mark: oneIn(55),
  /** behind a letter and not at the word's end; also one before a letter that no word begins with */
  markInWord: oneIn(3000),
  symbol: oneIn(22_000),
  /** a byte that means nothing in the character set */
  none: oneIn(1_200_000),
}

/** A currency's own word makes the character set 150 times as likely. */
const currencyWordGain = -oneIn(150)

/** What a sign is to those beside it. The kinds from `small` to `letter` are letters. */
const Kind = {
  other: 0,
  small: 1,
  capital: 2,
  letter: 3,
  mark: 4,
  loneMark: 5,
  symbol: 6,
  none: 7,
} as const

/** Beside words or alone, in texts of any language. */
const usualMarks = /[’‘“”„´«»–—…•·°€£¥¢©®™¹²³¼½¾‰§№ªº¿¡µ±×÷]/

/** Those among them that no word begins with */
const loneMarks = /[©®±¼½¾]/

/** Words that are looked through for odd ones: of more, the letters alone say enough. */
const mostLookedAt = 100

/**
 * How likely these are words of the character set, by the likeliest of the languages that are written with it: their letters, as
 * `lettersOfLanguages` has them.
 */
export function weighLetters(
  charset: string,
  languages: readonly string[],
  words: readonly Uint8Array[],
): number {
  const signs = [...charsetDecoder(charset).decode(Uint8Array.from({ length: 256 }, (_, at) => at))]
  const kinds = Uint8Array.from(signs, kindOf)
  const isLatin = /^\p{Script=Latin}/u.test(languages[0]!)
  const likelihoods = languages.map((letters, index) => {
    const shares = shareOut(letters)
    const weights = Float64Array.from(signs, sign => {
      // The first character: "İ" becomes two, an "i" and a dot.
      const share = shares.get(sign.toLowerCase()[0]!) ?? likelihood.foreignLetter
      return isLatin ? likelihood.accented + share : share
    })
    return words.reduce(
      (sum, word) => sum + weighWord(word, { kinds, weights, isLatin }),
      index * likelihood.nextLanguage,
    )
  })
  const texts = words
    .slice(0, mostLookedAt)
    .map(word => Array.from(word, byte => signs[byte]).join(''))
  const odd = texts.filter(text => oddWords.test(text) || oddSpellings.test(text.toLowerCase()))
  const ofCurrency = texts.filter(text => currencyWords.test(text))
  return (
    Math.max(...likelihoods) +
    odd.length * likelihood.oddWord +
    ofCurrency.length * currencyWordGain
  )
}

function kindOf(sign: string): number {
  // Parts words as a space does.
  if (sign === '\u00a0') return Kind.other
  if (loneMarks.test(sign)) return Kind.loneMark
  // Some of these are letters, too.
  if (usualMarks.test(sign)) return Kind.mark
  if (/\p{Ll}/u.test(sign)) return Kind.small
  if (/\p{Lu}/u.test(sign)) return Kind.capital
  if (/[\p{L}\p{M}]/u.test(sign)) return Kind.letter
  if (sign < '\x80') return Kind.other
  return /[\p{C}\ufffd]/u.test(sign) ? Kind.none : Kind.symbol
}

/** Letters are taken to be rarer the later they stand in the list: their shares are as 1/2 to 1/3 to 1/4 and so on. */
function shareOut(letters: string): Map<string, number> {
  const all = [...letters]
  const sum = all.reduce((total, _, index) => total + 1 / (index + 2), 0)
  return new Map(all.map((letter, index) => [letter, Math.log(1 / (index + 2) / sum)]))
}

/** What a character set and a language make of each byte */
interface Reading {
  readonly kinds: Uint8Array
  /** of the bytes that are letters */
  readonly weights: Float64Array
  readonly isLatin: boolean
}

function weighWord(word: Uint8Array, reading: Reading): number {
  let weight = !reading.isLatin && word.length === 1 ? likelihood.loneLetter : 0
  for (let at = 0; at < word.length; at++) weight += weighByte(word, at, reading)
  return weight
}

function weighByte(word: Uint8Array, at: number, { kinds, weights, isLatin }: Reading): number {
  const byte = word[at]!
  // Around the word stand zeros, which are no letters.
  const [byteBefore, byteAfter] = [word[at - 1] ?? 0, word[at + 1] ?? 0]
  const [before, kind, after] = [kinds[byteBefore]!, kinds[byte]!, kinds[byteAfter]!]
  if (byte < 0x80) {
    const isBesideForeign = byteBefore >= 0x80 || byteAfter >= 0x80
    if (!isLetter(kind) || !isBesideForeign) return 0
    return isLatin ? likelihood.latinBesideAccented : likelihood.latinBesideOther
  }
  if (isLetter(kind)) return weights[byte]! + weighCase(before, kind, after)
  if (kind === Kind.mark || kind === Kind.loneMark) {
    const isInWord =
      (isLetter(before) && after !== Kind.other) || (kind === Kind.loneMark && isLetter(after))
    return isInWord ? likelihood.markInWord : likelihood.mark
  }
  // a no-break space
  if (kind === Kind.other) return likelihood.mark
  return kind === Kind.none ? likelihood.none : likelihood.symbol
}

function weighCase(before: number, kind: number, after: number): number {
  if (kind !== Kind.capital) return after === Kind.capital ? likelihood.capitalAfterSmall : 0
  if (before === Kind.small) return likelihood.capitalAfterSmall
  // Whole tables are in capitals: behind one, the next is nothing rare.
  return before === Kind.capital ? 0 : likelihood.capital
}

const isLetter = (kind: number): boolean => kind >= Kind.small && kind <= Kind.letter
