import { languageBits } from '../in-capitals.ts'

/** By the number of the language, without its country. Western Europe has the usual set. */
const charsets: ReadonlyMap<number, string> = new Map([
  // Arabic, Urdu, Farsi
  ...[0x01, 0x20, 0x29].map(language => [language, 'windows-1256'] as const),
  // Bulgarian, Russian, Ukrainian, Belarusian, Macedonian
  ...[0x02, 0x19, 0x22, 0x23, 0x2f].map(language => [language, 'windows-1251'] as const),
  // Czech, Hungarian, Polish, Romanian, Croatian and Serbian, Slovak, Albanian, Slovenian
  ...[0x05, 0x0e, 0x15, 0x18, 0x1a, 0x1b, 0x1c, 0x24].map(
    language => [language, 'windows-1250'] as const,
  ),
  // Greek
  [0x08, 'windows-1253'],
  // Hebrew
  [0x0d, 'windows-1255'],
  // Thai
  [0x1e, 'windows-874'],
  // Turkish
  [0x1f, 'windows-1254'],
  // Estonian, Latvian, Lithuanian
  ...[0x25, 0x26, 0x27].map(language => [language, 'windows-1257'] as const),
  // Vietnamese
  [0x2a, 'windows-1258'],
])

/** Croatian and Serbian share the number of their language. With this country it is Serbian in Cyrillic letters. */
const cyrillicSerbian = 0x0c1a

/** The character set in which programs before Unicode wrote a language. The number has its country, too. */
export function charsetOfLanguage(language: number): string {
  if (language === cyrillicSerbian) return 'windows-1251'
  return charsets.get(language & languageBits) ?? 'windows-1252'
}
