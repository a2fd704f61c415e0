import type { BinaryView } from '../container/binary-view.ts'
import { makeSettings } from '../text-settings.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { DocumentHead } from './document-head.ts'

/** Programs before 2003 keep the colour for a view without pages. */
export const showsPageColor = (table: BinaryView): boolean =>
  table.length >= 600 && (table.u8(598) & 0x80) !== 0

/** Programs before 2000 don't know the second half of the table, and add up the spaces between paragraphs. */
export function readSettings(head: DocumentHead, hasPageColor: boolean): XmlElement {
  const table = head.table('settings')
  return makeSettings({
    tabStep: table.length >= 12 ? table.u16(10) : 720,
    hasEvenPages: table.length > 0 && (table.u8(0) & 1) !== 0,
    joinsSpaces: table.length >= 516 && (table.u32(512) & 4) === 0,
    endsBelowBreaks: true,
    hasFreeCells: table.length >= 516 && (table.u32(512) & 8) !== 0,
    stretchesBreaks: table.length >= 10 && (table.u16(8) & 0x2000) !== 0,
    showsPageColor: hasPageColor,
    // Programs for other languages leave the bit as it is.
    hasHalfWidthSpaces:
      head.eastAsianLanguage !== undefined && table.length >= 10 && (table.u16(8) & 0x8000) === 0,
    hasGutterAtTop: table.length >= 84 && table.u16(82) >= 0x8000,
  })
}
