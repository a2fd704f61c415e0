import { type ArtRecord, findRecord } from '../../art/records.ts'
import { attempt } from '../../attempt.ts'
import type { BinaryView } from '../../container/binary-view.ts'
import { deckRecord } from '../record-types.ts'
import { Cursor } from './cursor.ts'
import type { Numbering } from './paragraph-format.ts'

/** Bits of what stands before each part of a numbering: they say which of its fields follow. */
const paragraphField = { picture: 0x80_0000, isNumbered: 0x200_0000, scheme: 0x100_0000 }
const characterField = { runId: 0x10_0000 }
/** `shorts` are spelling, languages and direction, two bytes each. */
const textField = { shorts: [0x1, 0x2, 0x4, 0x40], runId: 0x20, tags: 0x200 }

/** "1.", "2.", from one on */
const usualNumbers = { scheme: 3, start: 1 }

/** By the number that characters have for them. Undefined for paragraphs that aren't numbered. */
export function readNumberings(records: readonly ArtRecord[]): readonly (Numbering | undefined)[] {
  const numbering = findRecord(records, deckRecord.numbering)
  return (numbering && attempt('The numbers of a list', () => readAll(numbering.content))) ?? []
}

function readAll(content: BinaryView): (Numbering | undefined)[] {
  const cursor = new Cursor(content)
  const numberings: (Numbering | undefined)[] = []
  while (!cursor.isAtEnd) {
    const mask = cursor.u32()
    if (mask & paragraphField.picture) cursor.u16()
    const isNumbered = mask & paragraphField.isNumbered ? cursor.u16() !== 0 : false
    const numbering =
      mask & paragraphField.scheme ? { scheme: cursor.u16(), start: cursor.u16() } : usualNumbers
    numberings.push(isNumbered ? numbering : undefined)
    skipCharacters(cursor)
    skipLanguage(cursor)
  }
  return numberings
}

function skipCharacters(cursor: Cursor): void {
  if (cursor.u32() & characterField.runId) cursor.u32()
}

function skipLanguage(cursor: Cursor): void {
  const mask = cursor.u32()
  for (const bit of textField.shorts) if (mask & bit) cursor.u16()
  if (mask & textField.runId) cursor.u32()
  if (mask & textField.tags) cursor.skip(cursor.u32() * 4)
}
