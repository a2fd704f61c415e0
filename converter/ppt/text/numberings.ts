import { type ArtRecord, findRecord, readRecords } from '../../art/records.ts'
import { attempt } from '../../attempt.ts'
import type { BinaryView } from '../../container/binary-view.ts'
import { deckRecord } from '../record-types.ts'
import { Cursor } from './cursor.ts'
import type { Numbering } from './paragraph-format.ts'

/** Numbered lists came later than the format: what says so stands apart, in this record. */
const extensionName = '___PPT9'

/** The records that a later version added to these. */
export function readExtension(records: readonly ArtRecord[]): ArtRecord[] {
  const tags = findRecord(records, deckRecord.extensions)
  for (const { type, content } of tags ? readRecords(tags.content) : []) {
    if (type !== deckRecord.extension) continue
    const inner = readRecords(content)
    const name = findRecord(inner, deckRecord.string)?.content
    if (name?.text(0, name.length >> 1) !== extensionName) continue
    const found = findRecord(inner, deckRecord.extensionContent)
    return found ? readRecords(found.content) : []
  }
  return []
}

/**
 * By the number that characters have for them; undefined for those of paragraphs that aren't numbered.
 */
export function readNumberings(records: readonly ArtRecord[]): readonly (Numbering | undefined)[] {
  const numbering = findRecord(records, deckRecord.numbering)
  return (numbering && attempt('The numbers of a list', () => readAll(numbering.content))) ?? []
}

function readAll(content: BinaryView): (Numbering | undefined)[] {
  const cursor = new Cursor(content)
  const numberings: (Numbering | undefined)[] = []
  while (!cursor.isAtEnd) {
    const mask = cursor.u32()
    if (mask & 0x80_0000) cursor.u16() // a picture as the bullet
    const isNumbered = mask & 0x200_0000 ? cursor.u16() !== 0 : false
    const numbering =
      mask & 0x100_0000 ? { scheme: cursor.u16(), start: cursor.u16() } : { scheme: 3, start: 1 }
    numberings.push(isNumbered ? numbering : undefined)
    skipCharacters(cursor)
    skipLanguage(cursor)
  }
  return numberings
}

function skipCharacters(cursor: Cursor): void {
  if (cursor.u32() & 0x10_0000) cursor.u32()
}

function skipLanguage(cursor: Cursor): void {
  const mask = cursor.u32()
  for (const bit of [0x1, 0x2, 0x4, 0x40]) if (mask & bit) cursor.u16()
  if (mask & 0x20) cursor.u32()
  if (mask & 0x200) cursor.at += cursor.u32() * 4
}
