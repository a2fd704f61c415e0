import type { BinaryView } from '../container/binary-view.ts'
import { fontCharset } from '../fonts/charsets.ts'
import type { DocumentHead } from './document-head.ts'
import { forEachModifier } from './modifiers.ts'

/** bytes before the first font: how many there are, and two that say nothing */
const fontsStart = 4
/** bytes before a font's name: its kind, weight, character set and shape */
const nameOffset = 39

/** The fonts that formats refer to by number. */
export function readFontNames(head: DocumentHead): string[] {
  const table = head.table('fonts')
  if (head.isOlder) return readOlderNames(table, head.charset)
  if (table.length < fontsStart) return []
  const fonts: string[] = []
  const count = table.u16(0)
  for (let at = fontsStart; fonts.length < count && at < table.length; ) {
    const font = table.part(at + 1, table.u8(at))
    const [name = ''] = font.text(nameOffset, (font.length - nameOffset) >> 1).split('\0')
    fonts.push(name)
    at += 1 + font.length
  }
  return fonts
}

/** bytes before the first font in older files: the length of the table */
const olderFontsStart = 2
/** bytes before the name in these, of which one is the character set */
const olderNameOffset = 5
const olderCharsetOffset = 3

function readOlderNames(table: BinaryView, charset: string): string[] {
  return listOlderFonts(table).map(font => {
    const decoder = new TextDecoder(fontCharset(font.u8(olderCharsetOffset)) ?? charset)
    const [name = ''] = decoder.decode(font.from(olderNameOffset).bytes).split('\0')
    return name
  })
}

/** By the font's number, in files before 1997. Undefined where that of the file's language counts. */
export function readFontCharsets(head: DocumentHead): (string | undefined)[] {
  return listOlderFonts(head.table('fonts')).map(font => fontCharset(font.u8(olderCharsetOffset)))
}

function listOlderFonts(table: BinaryView): BinaryView[] {
  const fonts: BinaryView[] = []
  for (let at = olderFontsStart; at < table.length; ) {
    const font = table.part(at + 1, table.u8(at))
    fonts.push(font)
    at += 1 + font.length
  }
  return fonts
}

/** The code of the modifier that names the font of Latin letters */
const fontChange = 0x4a4f

/** The number of the font that the modifiers name last. */
export function fontIn(list: BinaryView): number | undefined {
  let font: number | undefined
  forEachModifier(list, (code, value) => {
    if (code === fontChange) font = value.u16(0)
  })
  return font
}
