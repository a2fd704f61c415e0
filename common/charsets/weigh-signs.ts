import { usualSigns } from './letter-usage.ts'

/**
 * The natural logarithm of how likely a sign is, as `weighLetters` has it for letters, found by trying real tables and notes.
 * A character set that isn't the text's own gives signs that are rare, or belong to another language.
 */
const likelihood = {
  /** one that makes up much of all texts in the character set */
  usual: -5,
  kana: -4.3,
  kanaElsewhere: -9,
  /** Old programs write whole words in narrow kana. A single one is mostly a misread letter. */
  narrowKana: -4,
  loneNarrowKana: -7,
  hangul: -7,
  rareHangul: -12,
  mark: -5,
  wideLatin: -7,
  character: -8.8,
  rareCharacter: -12.5,
  /** Koreans hardly write these any more. */
  characterInKorean: -14,
  other: -12,
  /** for a sign right beside a Latin letter, as misread accents are */
  besideLatin: -3,
}

/** How likely words are in one of the character sets of East Asia. */
export function weighSigns(charset: string, words: readonly Uint8Array[]): number {
  const decoder = new TextDecoder(charset)
  const usual = new Set(usualSigns[charset === 'euc-jp' ? 'shift_jis' : charset])
  const rare = listRareSigns(charset)
  const isJapanese = /jis|jp/.test(charset)
  const weighSign = (sign: string, before: string | undefined): number => {
    if (sign < '\x80') return 0
    if (usual.has(sign)) return likelihood.usual
    if (/[\u3040-\u30ff]/.test(sign)) return isJapanese ? likelihood.kana : likelihood.kanaElsewhere
    if (/[\uff61-\uff9f]/.test(sign)) {
      const isInWord = /^[\uff61-\uff9f]$/.test(before ?? '')
      return isInWord ? likelihood.narrowKana : likelihood.loneNarrowKana
    }
    if (/[\uac00-\ud7a3]/.test(sign))
      return rare.has(sign) ? likelihood.rareHangul : likelihood.hangul
    if (/[，。、：；（）「」！？・％　《》“”]/.test(sign)) return likelihood.mark
    if (/[\uff01-\uff5e]/.test(sign)) return likelihood.wideLatin
    if (!/\p{Script=Han}/u.test(sign)) return likelihood.other
    if (charset === 'euc-kr') return likelihood.characterInKorean
    return rare.has(sign) ? likelihood.rareCharacter : likelihood.character
  }
  return words.reduce((sum, word) => {
    const signs = [...decoder.decode(word).replace(/\ufffd$/, '')]
    return signs.reduce((weight, sign, at) => {
      const isJoined = /^(?:[a-z][^\0-\x7f]|[^\0-\x7f][a-z])$/u.test(`${signs[at - 1]}${sign}`)
      return weight + weighSign(sign, signs[at - 1]) + (isJoined ? likelihood.besideLatin : 0)
    }, sum)
  }, 0)
}

/** Where the standards begin with the signs that few texts need, and where they end. */
const rareRows: Readonly<Record<string, readonly [first: number, last: number]>> = {
  gb18030: [0xd8, 0xf7],
  big5: [0xc9, 0xf9],
  'euc-jp': [0xd0, 0xf4],
  'euc-kr': [0x81, 0xa0],
  shift_jis: [0x98, 0xea],
}

function listRareSigns(charset: string): ReadonlySet<string> {
  const [first, last] = rareRows[charset] ?? [1, 0]
  const bytes: number[] = []
  for (let row = first; row <= last; row++) {
    for (let cell = 0xa1; cell < 0xfd; cell++) bytes.push(row, cell)
    if (/big5|shift_jis|euc-kr/.test(charset))
      for (let cell = 0x40; cell < 0x7f; cell++) bytes.push(row, cell)
  }
  return new Set(new TextDecoder(charset).decode(Uint8Array.from(bytes)))
}
