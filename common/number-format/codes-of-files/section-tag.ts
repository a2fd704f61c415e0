import { languageNumbers } from '../../language-numbers.ts'

/** Programs leave the meaning of some signs to the language of their user. It matters for these four. */
export type AuthorLanguage = 'ja-JP' | 'zh-CN' | 'zh-TW' | 'ko-KR'

/** What a format asks for in "[$-D07041E]" or "[$-th-TH]". */
export interface SectionTag {
  /** The lower half is the language's; above it stand a byte for the calendar and one for the numerals. */
  readonly number: number
  readonly language: string | undefined
}

/** Languages that need their country beside them. */
const languages: ReadonlyMap<number, AuthorLanguage> = new Map([
  [0x404, 'zh-TW'],
  [0x411, 'ja-JP'],
  [0x412, 'ko-KR'],
  [0x804, 'zh-CN'],
])

/** Null for a sign that is no tag. */
export function readTag(sign: string): SectionTag | null {
  // From the first hyphen on: the country of "de-DE" alone would pass as a hexadecimal number.
  const [, digits, name] =
    /^\[\$.*?-(?:([\da-f]{1,8})|([a-z]{2,3}-[a-z]{2})\b.*)(?:,[\da-f]+)?\]$/is.exec(sign) ?? []
  if (name) return { number: 0, language: name }
  if (!digits) return null
  const number = Number.parseInt(digits, 16)
  return { number, language: languages.get(number & 0xffff) ?? languageNumbers[number & 0x3ff] }
}
