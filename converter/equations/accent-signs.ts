import type { XmlElement } from '../xml/xml-element.ts'
import { propertyOf } from './part-properties.ts'

/** Accents that stand by themselves, each with the combining character that puts it on the letter before. */
export const joiningAccents: ReadonlyMap<string, string> = new Map([
  ['`', '\u0300'],
  ['´', '\u0301'],
  ['^', '\u0302'],
  ['~', '\u0303'],
  ['¯', '\u0305'],
  ['‾', '\u0305'],
  ['˘', '\u0306'],
  ['˙', '\u0307'],
  ['¨', '\u0308'],
  ['ˇ', '\u030c'],
])

/** The accent that `m:acc` puts above its content, as a combining character if there is one: a circumflex by default. */
export function accentOf(accent: XmlElement): string {
  const sign = propertyOf(accent, 'm:chr') ?? '\u0302'
  return joiningAccents.get(sign) ?? sign
}
