/** Character sets by the numbers that fonts name them with. */
const ofFonts: ReadonlyMap<number, string> = new Map([
  [77, 'macintosh'],
  [128, 'shift_jis'],
  [129, 'euc-kr'],
  [134, 'gbk'],
  [136, 'big5'],
  [161, 'windows-1253'],
  [162, 'windows-1254'],
  [163, 'windows-1258'],
  [177, 'windows-1255'],
  [178, 'windows-1256'],
  [186, 'windows-1257'],
  [204, 'windows-1251'],
  [222, 'windows-874'],
  [238, 'windows-1250'],
])

/** Character sets by the number of their code page, where the name doesn't have it. */
const ofCodePages: ReadonlyMap<number, string> = new Map([
  // But for some signs, this one has the letters of the next.
  [437, 'ibm850'],
  [850, 'ibm850'],
  [852, 'ibm852'],
  [866, 'ibm866'],
  [874, 'windows-874'],
  [932, 'shift_jis'],
  [936, 'gbk'],
  [949, 'euc-kr'],
  [950, 'big5'],
  [10_000, 'macintosh'],
  [65_001, 'utf-8'],
])

/** The number by which fonts say that they have signs in place of letters */
export const signsCharset = 2

/** The text of a font of signs: each sign is one byte, whatever the language. */
export const signsIn = (bytes: Uint8Array): string =>
  Array.from(bytes, byte => String.fromCharCode(byte)).join('')

/** Undefined for the usual characters and for signs. */
export function fontCharset(number: number): string | undefined {
  return ofFonts.get(number)
}

export function codePageCharset(codePage: number): string {
  if (codePage >= 1250 && codePage <= 1258) return `windows-${codePage}`
  return ofCodePages.get(codePage) ?? 'windows-1252'
}
