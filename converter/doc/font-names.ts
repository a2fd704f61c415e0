import type { BinaryView } from '../container/binary-view.ts'
import { fontCharset } from '../fonts/charsets.ts'
import type { DocumentHead } from './document-head.ts'
import { characterCodes } from './modifier-codes.ts'
import { forEachModifier } from './modifiers.ts'

/** bytes before the first font: how many there are, and two that say nothing */
const fontsStart = 4
/** bytes before a font's name: its kind, weight, character set and shape */
const nameOffset = 39

/** The fonts that formats refer to by number. */
export function readFontNames(head: DocumentHead): string[] {
  const table = head.table('fonts')
  if (head.isOlder) return readOlderNames(table, head.charset)
  return listFonts(table, fontsStart).map(font => {
    const length = Math.max(0, font.length - nameOffset) >> 1
    return length > 0 ? font.text(nameOffset, length).split('\0')[0]! : ''
  })
}

/** bytes before the first font in older files: the length of the table */
const olderFontsStart = 2
/** bytes before the name in these, of which one is the character set */
const olderNameOffset = 5
const olderCharsetOffset = 3

function readOlderNames(table: BinaryView, charset: string): string[] {
  return listFonts(table, olderFontsStart).map(font => {
    if (font.length < olderNameOffset) return ''
    const decoder = new TextDecoder(olderCharsetOf(font) ?? charset)
    return decoder.decode(font.from(olderNameOffset).bytes).split('\0')[0]!
  })
}

/** By the font's number, in files before 1997. Undefined where that of the file's language counts. */
export function readFontCharsets(head: DocumentHead): (string | undefined)[] {
  return listFonts(head.table('fonts'), olderFontsStart).map(olderCharsetOf)
}

const olderCharsetOf = (font: BinaryView): string | undefined =>
  font.length > olderCharsetOffset ? fontCharset(font.u8(olderCharsetOffset)) : undefined

/** What is said of each font, after its length. One that is cut short ends the list. */
function listFonts(table: BinaryView, start: number): BinaryView[] {
  const fonts: BinaryView[] = []
  for (let at = start; at < table.length; ) {
    const size = table.u8(at)
    if (at + 1 + size > table.length) break
    fonts.push(table.part(at + 1, size))
    at += 1 + size
  }
  return fonts
}

/** The number of the font that the modifiers name last for Latin letters. */
export function fontIn(list: BinaryView): number | undefined {
  let font: number | undefined
  forEachModifier(list, (code, value) => {
    if (code === characterCodes.latinFont) font = value.u16(0)
  })
  return font
}
