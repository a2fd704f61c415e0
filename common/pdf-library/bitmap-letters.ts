/*
 * Typesetting programs without the outlines of a font pack its letters as pictures, and name each after its code alone.
 * These are the orders that such fonts have their letters in.
 */

/** from code 0 on */
const beginning = '`´ˆ˜¨˝˚ˇ˘¯˙¸˛‚‹›“”„«»–—\u200b‰ıȷﬀﬁﬂﬃﬄ'
/** from code 0x80 on */
const european = `ĂĄĆČĎĚĘĞĹĽŁŃŇŊŐŔŘŚŠŞŤŢŰŮŸŹŽŻĲİđ§ăąćčďěęğĺľłńňŋőŕřśšşťţűůÿźžżĳ¡¿£\
ÀÁÂÃÄÅÆÇÈÉÊËÌÍÎÏÐÑÒÓÔÕÖŒØÙÚÛÜÝÞẞàáâãäåæçèéêëìíîïðñòóôõöœøùúûüýþß`
/** what Cyrillic fonts have before `lastQuarter` */
const cyrillic: ReadonlyMap<number, string> = new Map([
  [0x9c, 'Ё'],
  [0x9d, '№'],
  [0xbc, 'ё'],
  [0xbd, '„'],
  [0xbe, '«'],
  [0xbf, '»'],
])
/** Of fonts with signs alone. The others are where they are in Unicode. */
const signs: ReadonlyMap<number, string> = new Map([
  [0x84, '†'],
  [0x85, '‡'],
  [0x87, '‰'],
  [0x88, '•'],
  [0x97, '™'],
  [0x9b, '№'],
  [0xbf, '€'],
])

const upperHalf = 0x80
/** From here on, fonts for Europe have letters with accents, and Cyrillic ones the letters of Russian. */
const lastQuarter = 0xc0
const firstRussian = 'А'.charCodeAt(0)
/** Fewer may be the accented letters of a single word. */
const leastCyrillic = 4
/** So few may follow each other without a gap. */
const fewLetters = 4

/** What the codes of such a font mean, by their numbers. Undefined for another font. */
export function lettersOfBitmaps(names: Readonly<Record<number, string>>): string[] | undefined {
  const entries = Object.entries(names)
  const drawn = entries.filter(([, name]) => name !== '.notdef')
  // Fonts with the letters of one text say of the code behind each stretch of letters that it has none.
  const isSubset = drawn.length < entries.length || drawn.length <= fewLetters
  if (drawn.length === 0 || !isSubset || drawn.some(([code, name]) => name !== `a${code}`)) {
    return undefined
  }
  const codes = drawn.map(([code]) => Number(code))
  const letterOf = findOrder(codes)
  const letters: string[] = []
  for (const code of codes) letters[code] = letterOf(code) ?? String.fromCharCode(code)
  return letters
}

function findOrder(codes: readonly number[]): (code: number) => string | undefined {
  const latin = codes.filter(code => /[a-z]/i.test(String.fromCharCode(code))).length
  const last = codes.filter(code => code >= lastQuarter).length
  if (codes.every(code => code >= upperHalf && code < lastQuarter)) return code => signs.get(code)
  if (last >= leastCyrillic && last > 2 * latin) {
    return code =>
      code >= lastQuarter
        ? String.fromCharCode(firstRussian + code - lastQuarter)
        : (cyrillic.get(code) ?? beginning[code])
  }
  return code => beginning[code] ?? european[code - upperHalf]
}
