/*
 * Gathers the notes of a sheet in one map from cell reference to text, then turns its entries into
 * rows and columns. Plain notes are written to the map first and conversations after them, so a
 * conversation takes the place of a note with the same reference.
 */
import { pushTo } from '#common/push-to.ts'
import type { NoteJson } from '#sheet/model/workbook/snapshot.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import { localChild, localName } from '../../xml/local-name.ts'
import {
  childElement,
  childrenNamed,
  descendant,
  elements,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import { readArea } from '../area.ts'
import { plainText, readText } from '../cells/rich-text.ts'
import { FewFonts } from '../styles/few-fonts.ts'
import type { SheetColors } from '../styles/sheet-colors.ts'

/** The notes of a sheet, and the conversations that newer files have in their place. */
export function readNotes(file: OfficePackage, sheetPart: string, colors: SheetColors): NoteJson[] {
  const notes = new Map<string, string>()
  const parts = [...file.relationshipsOf(sheetPart).values()].filter(({ external }) => !external)
  for (const { type, target } of parts) {
    if (type === 'comments') addNotes(notes, file.readXml(target), colors)
  }
  // Needs a pass of its own: relationships may come in any order, and a plain note read later
  // would overwrite its conversation.
  for (const { type, target } of parts) {
    if (type === 'threadedComment') addConversations(notes, file.readXml(target))
  }
  return [...notes].flatMap(([ref, text]) => {
    // A note whose reference gives no area is dropped; otherwise its top left cell gets it.
    const area = readArea(ref)
    return area ? { row: area.top, col: area.left, text } : []
  })
}

function addNotes(
  notes: Map<string, string>,
  xml: XmlElement | undefined,
  colors: SheetColors,
): void {
  // Only their words are shown.
  const look = { colors, fonts: new FewFonts() }
  for (const note of childrenNamed(descendant(xml, 's:commentList'), 's:comment')) {
    const text = childElement(note, 's:text')
    if (text) notes.set(note.attributes.ref ?? '', plainText(readText(text, look)).trim())
  }
}

/** For older programs, a conversation also has a note, with a warning instead of its texts: that one is replaced. */
function addConversations(notes: Map<string, string>, xml: XmlElement | undefined): void {
  const conversations = new Map<string, string[]>()
  for (const entry of xml ? elements(xml) : []) {
    const text = localName(entry) === 'threadedComment' && localChild(entry, 'text')
    if (text) pushTo(conversations, entry.attributes.ref ?? '', ownText(text))
  }
  // Entries of one cell are joined in file order: "Why?" and "Done", both at B2, become a single
  // note of two lines.
  for (const [ref, texts] of conversations) notes.set(ref, texts.join('\n'))
}
