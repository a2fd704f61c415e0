import type { XmlElement } from '../xml/xml-element.ts'
import { propertyOf } from './part-properties.ts'

/** Signs above letters, and the same ones as they join a letter. */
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

/** The sign above what an accent (`m:acc`) belongs to: one that joins the letter before it. */
export function accentOf(accent: XmlElement): string {
  const sign = propertyOf(accent, 'm:chr') ?? '\u0302'
  return joiningAccents.get(sign) ?? sign
}
