import { koreanLetter } from '../text/characters/korean-letter.ts'
import { usualSigns } from './letter-usage.ts'
import { oneIn } from './one-in.ts'

/**
 * Estimates, tuned like those of `weigh-letters.ts`. A character set that isn't the text's own gives signs that are rare, or
 * belong to another language.
 */
const likelihood = {
  /** one that makes up much of all texts in the character set */
  usual: oneIn(150),
  kana: oneIn(75),
  kanaElsewhere: oneIn(8000),
  /** Old programs write whole words in narrow kana. A single one is mostly a misread letter. */
  narrowKana: oneIn(55),
  loneNarrowKana: oneIn(1100),
  hangul: oneIn(1100),
  rareHangul: oneIn(160_000),
  mark: oneIn(150),
  wideLatin: oneIn(1100),
  character: oneIn(6600),
  rareCharacter: oneIn(270_000),
  /** Koreans hardly write these any more. */
  characterInKorean: oneIn(1_200_000),
  other: oneIn(160_000),
  /** for a sign right beside a small Latin letter, as misread accents are */
  besideLatin: oneIn(20),
}

const kana = /[\u3040-\u30ff]/
const narrowKana = /[\uff61-\uff9f]/
const mark = /[，。、：；（）「」！？・％　《》“”]/
const wideLatin = /[\uff01-\uff5e]/
const latinBeside = /^(?:[a-z][^\0-\x7f]|[^\0-\x7f][a-z])$/u

/** How likely words are in one of the character sets of East Asia. */
export function weighSigns(charset: string, words: readonly Uint8Array[]): number {
  const decoder = new TextDecoder(charset)
  const weighSign = signWeigher(charset)
  let weight = 0
  for (const word of words) {
    let before = ''
    // The last sign may be cut in two.
    for (const sign of decoder.decode(word).replace(/\ufffd$/, '')) {
      weight += weighSign(sign, before)
      if (latinBeside.test(before + sign)) weight += likelihood.besideLatin
      before = sign
    }
  }
  return weight
}

/** Gives what tells how likely a sign of the character set is, behind the one before it. */
function signWeigher(charset: string): (sign: string, before: string) => number {
  const isJapanese = charset === 'shift_jis' || charset === 'euc-jp'
  const usual = new Set(usualSigns[isJapanese ? 'shift_jis' : charset])
  const rare = listRareSigns(charset)
  return (sign, before) => {
    if (sign < '\x80') return 0
    if (usual.has(sign)) return likelihood.usual
    if (kana.test(sign)) return isJapanese ? likelihood.kana : likelihood.kanaElsewhere
    if (narrowKana.test(sign)) {
      return narrowKana.test(before) ? likelihood.narrowKana : likelihood.loneNarrowKana
    }
    if (koreanLetter.test(sign)) return rare.has(sign) ? likelihood.rareHangul : likelihood.hangul
    if (mark.test(sign)) return likelihood.mark
    if (wideLatin.test(sign)) return likelihood.wideLatin
    if (!/\p{Script=Han}/u.test(sign)) return likelihood.other
    if (charset === 'euc-kr') return likelihood.characterInKorean
    return rare.has(sign) ? likelihood.rareCharacter : likelihood.character
  }
}

/** The first bytes of signs that few texts need. The standards have them together. */
const rareRows: Readonly<Record<string, readonly [first: number, last: number]>> = {
  gb18030: [0xd8, 0xf7],
  big5: [0xc9, 0xf9],
  'euc-jp': [0xd0, 0xf4],
  'euc-kr': [0x81, 0xa0],
  shift_jis: [0x98, 0xea],
}

/** The second bytes of signs in all of these character sets; those that one lacks give nothing that is looked up. */
const secondBytes = { first: 0x40, last: 0xfe }
/** Ends a sign in any case: in some of them a first byte may be a sign by itself, and the second begin another one. */
const space = 0x20

function listRareSigns(charset: string): ReadonlySet<string> {
  const [firstRow, lastRow] = rareRows[charset]!
  const bytes: number[] = []
  for (let row = firstRow; row <= lastRow; row++) {
    for (let cell = secondBytes.first; cell <= secondBytes.last; cell++) {
      bytes.push(row, cell, space)
    }
  }
  return new Set(new TextDecoder(charset).decode(Uint8Array.from(bytes)))
}
