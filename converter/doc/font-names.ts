import type { BinaryView } from '../container/binary-view.ts'
import type { DocumentHead } from './document-head.ts'

/** bytes before a font's name: its kind, weight, character set and shape */
const nameOffset = 39

/** The fonts that formats refer to by number. */
export function readFontNames(head: DocumentHead): string[] {
  const table = head.table('fonts')
  if (head.isOlder) return readOlderNames(table, head.charset)
  if (table.length < 4) return []
  const fonts: string[] = []
  const count = table.u16(0)
  for (let at = 4; fonts.length < count && at < table.length; ) {
    const font = table.part(at + 1, table.u8(at))
    const [name = ''] = font.text(nameOffset, (font.length - nameOffset) >> 1).split('\0')
    fonts.push(name)
    at += 1 + font.length
  }
  return fonts
}

const olderNameOffset = 5

function readOlderNames(table: BinaryView, charset: string): string[] {
  const fonts: string[] = []
  const decoder = new TextDecoder(charset)
  for (let at = 2; at < table.length; ) {
    const font = table.part(at + 1, table.u8(at))
    const [name = ''] = decoder.decode(font.from(olderNameOffset).bytes).split('\0')
    fonts.push(name)
    at += 1 + font.length
  }
  return fonts
}
