import { isUsualCharset } from './charset-decoder.ts'
import { lettersOfLanguages } from './letter-usage.ts'
import { oneIn } from './one-in.ts'
import { weighLetters } from './weigh-letters.ts'
import { weighSigns } from './weigh-signs.ts'

/*
 * A text without a named character set is read in each, and the likeliest reading counts. All likelihoods are natural
 * logarithms (`oneIn`), so that those of its letters add up.
 */

interface Reading {
  readonly charset: string
  /**
   * How likely it is before any text is seen, compared with the usual one of the West. These are estimates. They decide where
   * a text has only a few letters beyond ASCII, and `charset.test.ts` has such texts.
   */
  readonly start: number
}

/** Western Europe first: it wins where two fit alike. */
const readings: readonly Reading[] = [
  { charset: 'windows-1252', start: oneIn(1) },
  { charset: 'iso-8859-15', start: oneIn(55) },
  { charset: 'windows-1250', start: oneIn(7) },
  { charset: 'windows-1251', start: oneIn(3) },
  { charset: 'shift_jis', start: oneIn(20) },
  { charset: 'gb18030', start: oneIn(7) },
  { charset: 'big5', start: oneIn(7) },
  { charset: 'euc-kr', start: oneIn(7) },
  { charset: 'windows-1253', start: oneIn(20) },
  { charset: 'windows-1254', start: oneIn(7) },
  { charset: 'windows-1255', start: oneIn(20) },
  { charset: 'windows-1256', start: oneIn(20) },
  { charset: 'windows-1257', start: oneIn(55) },
  { charset: 'windows-874', start: oneIn(20) },
  { charset: 'koi8-r', start: oneIn(150) },
  { charset: 'euc-jp', start: oneIn(55) },
  { charset: 'macintosh', start: oneIn(400) },
  { charset: 'iso-8859-2', start: oneIn(55) },
  { charset: 'ibm850', start: oneIn(400) },
  { charset: 'ibm852', start: oneIn(400) },
  { charset: 'ibm866', start: oneIn(150) },
  { charset: 'iso-8859-5', start: oneIn(400) },
  { charset: 'x-mac-cyrillic', start: oneIn(150) },
]

/** More words tell nothing new, and neither does the rest of longer ones (in bytes). */
const mostWords = 1500
const longestWord = 200

/**
 * As windows-1252 stores it. Stands alone before sizes and averages in any western language, so that it says nothing about the
 * language.
 */
const diameter = 'Ø'

/** Takes a text that isn't Unicode, or its beginning. */
export function likeliestLegacy(bytes: Uint8Array): string {
  const words = listForeignWords(bytes)
  let best = { charset: 'windows-1252', likelihood: -Infinity }
  for (const { charset, start } of readings) {
    if (!canRead(charset, bytes)) continue
    // The character sets of East Asia have none: there, words are weighed by their signs.
    const languages = lettersOfLanguages[charset]
    const likelihood =
      start + (languages ? weighLetters(charset, languages, words) : weighSigns(charset, words))
    if (likelihood > best.likelihood) best = { charset, likelihood }
  }
  return best.charset
}

/** Words with letters beyond ASCII, each once: a name in every row says no more than in one. */
function listForeignWords(bytes: Uint8Array): Uint8Array[] {
  const words = new Map<string, Uint8Array>()
  let start = 0
  let isForeign = false
  for (let at = 0; at <= bytes.length && words.size < mostWords; at++) {
    const byte = bytes[at] ?? 0
    if (byte >= 0x80) isForeign = true
    // From "@" on, a byte may be the second one of a letter.
    if (byte >= 0x40) continue
    if (isForeign) {
      const word = bytes.subarray(start, Math.min(at, start + longestWord))
      const key = String.fromCharCode(...word)
      if (key !== diameter) words.set(key, word)
    }
    start = at + 1
    isForeign = false
  }
  return [...words.values()]
}

/** Bytes. Shorter texts come whole. Longer ones may be cut in the middle of a letter, which says nothing against them. */
const surelyWhole = 200

function canRead(charset: string, bytes: Uint8Array): boolean {
  if (!isUsualCharset(charset)) return true
  try {
    new TextDecoder(charset, { fatal: true }).decode(bytes, { stream: bytes.length > surelyWhole })
    return true
  } catch {
    return false
  }
}
