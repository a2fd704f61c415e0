import type { BinaryView } from '../container/binary-view.ts'
import { makeSettings } from '../text-settings.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { DocumentHead } from './document-head.ts'

/** 1/20 pt between the tab stops of a file that doesn't say it */
const usualTabStep = 720

/**
 * Whether a setting is on: a bit of the two bytes at this place. Undefined where the table ends before it, as programs
 * write no more than they know.
 */
function settingAt(table: BinaryView, at: number, bit: number): boolean | undefined {
  return at + 2 <= table.length ? (table.u16(at) & bit) !== 0 : undefined
}

/**
 * Whether pages show their colour. Programs before 2003 don't know the setting, and show it only in a view without
 * pages.
 */
export const showsPageColor = (table: BinaryView): boolean => settingAt(table, 598, 0x80) === true

export function readSettings(head: DocumentHead, hasPageColor: boolean): XmlElement {
  const table = head.table('settings')
  return makeSettings({
    tabStep: table.length >= 12 ? table.u16(10) : usualTabStep,
    hasEvenPages: settingAt(table, 0, 1) === true,
    // Programs before 2000 don't know the setting, and add up the spaces between paragraphs.
    joinsSpaces: settingAt(table, 512, 4) === false,
    endsBelowBreaks: true,
    hasFreeCells: settingAt(table, 512, 8) === true,
    stretchesBreaks: settingAt(table, 8, 0x2000) === true,
    showsPageColor: hasPageColor,
    // Programs for other languages leave the bit as it is.
    hasHalfWidthSpaces:
      head.eastAsianLanguage !== undefined && settingAt(table, 8, 0x8000) === false,
    hasGutterAtTop: settingAt(table, 82, 0x8000) === true,
  })
}
