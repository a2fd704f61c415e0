import { usualSigns } from './letter-usage.ts'

/** How likely words are in one of the character sets of East Asia. */
export function weighSigns(charset: string, words: readonly Uint8Array[]): number {
  const decoder = new TextDecoder(charset)
  const usual = new Set(usualSigns[charset === 'euc-jp' ? 'shift_jis' : charset])
  const rare = listRareSigns(charset)
  const isJapanese = /jis|jp/.test(charset)
  const weighSign = (sign: string, before: string | undefined): number => {
    if (sign < '\x80') return 0
    if (usual.has(sign)) return -5
    if (/[\u3040-\u30ff]/.test(sign)) return isJapanese ? -4.3 : -9
    if (/[\uff61-\uff9f]/.test(sign)) return /^[\uff61-\uff9f]$/.test(before ?? '') ? -4 : -7
    if (/[\uac00-\ud7a3]/.test(sign)) return rare.has(sign) ? -12 : -7
    if (/[，。、：；（）「」！？・％　《》“”]/.test(sign)) return -5
    if (/[\uff01-\uff5e]/.test(sign)) return -7
    if (!/\p{Script=Han}/u.test(sign)) return -12
    return charset === 'euc-kr' ? -14 : rare.has(sign) ? -12.5 : -8.8
  }
  return words.reduce((sum, word) => {
    const signs = [...decoder.decode(word).replace(/\ufffd$/, '')]
    return signs.reduce((weight, sign, at) => {
      const isJoined = /^(?:[a-z][^\0-\x7f]|[^\0-\x7f][a-z])$/u.test(`${signs[at - 1]}${sign}`)
      return weight + weighSign(sign, signs[at - 1]) - (isJoined ? 3 : 0)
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
