import {
  type ArtRecord,
  findRecord,
  readRecord,
  recordHeadSize,
  recordType,
} from '../art/records.ts'
import type { BinaryView } from '../container/binary-view.ts'
import { lostType, readIntactRecords } from './intact-records.ts'
import { readPlaces } from './places-table.ts'
import { deckRecord } from './record-types.ts'

/** A part of a presentation, such as a slide, and where it is in the stream. */
export interface StoredPart {
  readonly at: number
  readonly record: ArtRecord
}

const { document, master, slide } = deckRecord
const pageTypes: ReadonlySet<number> = new Set([master, slide])
const contentTypes: ReadonlySet<number> = new Set([
  document,
  master,
  slide,
  deckRecord.notes,
  deckRecord.handout,
  deckRecord.embeddedFile,
])
const drawingTypes: ReadonlySet<number> = new Set(Object.values(recordType))
const partTypes = new Set([...contentTypes, deckRecord.places, deckRecord.lastEdit])

/** All parts in their order. Of one whose head is damaged, what is left: if nobody knows what it was, it is of `lostType`. */
export function listParts(stream: BinaryView): StoredPart[] {
  const records = readIntactRecords(stream)
  const starts = listPlaces(records)
  const parts: StoredPart[] = []
  let next = 0
  const addLost = (from: number | undefined, to: number) => {
    if (from === undefined) return
    while (starts[next]! <= from) next++
    // Several parts may be damaged in a row.
    for (let start = from; start < to; ) {
      const end = starts[next]! < to ? starts[next++]! : to
      parts.push({ at: start, record: readLost(stream.part(start, end - start)) })
      start = end
    }
  }
  let lostFrom: number | undefined
  let at = 0
  for (const record of records) {
    const end = record.content.bytes.byteOffset - stream.bytes.byteOffset + record.content.length
    if (partTypes.has(record.type)) {
      addLost(lostFrom, at)
      lostFrom = undefined
      parts.push({ at, record })
    } else lostFrom ??= at
    at = end
  }
  addLost(lostFrom, at)
  return parts
}

/** Where the tables that are left say that parts begin, from the first on */
function listPlaces(records: readonly ArtRecord[]): number[] {
  const tables = records.filter(({ type }) => type === deckRecord.places)
  const places = new Set(tables.flatMap(table => Array.from(readPlaces(table), ([, at]) => at)))
  return [...places].sort((one, other) => one - other)
}

/** A part that stands between damaged ones, whole or cut off, or what is left of one */
function readLost(content: BinaryView): ArtRecord {
  const record = readRecord(content, 0)
  return record && contentTypes.has(record.type)
    ? record
    : { type: typeOf(content), instance: 0, content }
}

/** By the records in it. Tables of places have none. */
function typeOf(content: BinaryView): number {
  const records = readIntactRecords(content)
  const has = (type: number) => findRecord(records, type) !== undefined
  const isDocument = [deckRecord.slideList, deckRecord.slideEntry, deckRecord.environment].some(has)
  if (isDocument) return document
  if (has(deckRecord.masterFormats)) return master
  if (hasNotes(content)) return deckRecord.notes
  const isPage =
    [deckRecord.pageHead, deckRecord.colorScheme, deckRecord.drawing].some(has) ||
    records.some(({ type }) => drawingTypes.has(type))
  return isPage ? slide : lostType
}

/** Only what a speaker sees has texts of this kind, however deep they stand in it. */
function hasNotes(content: BinaryView): boolean {
  for (let at = 0; at + notesHead.length * 4 <= content.length; at++) {
    if (notesHead.every((part, index) => content.u32(at + index * 4) === part)) return true
  }
  return false
}

/** The record in front of a text, with the kind of notes */
const notesHead = [deckRecord.textHead * 0x1_0000, 4, 2]

/** What was saved together, and the table of its places unless that is lost */
export interface Save {
  readonly parts: readonly StoredPart[]
  readonly table?: ArtRecord
  /** It may have had more parts. */
  readonly isCutOff?: boolean
}

/** From the oldest to the newest: a table and an edit follow what they are for. */
export function splitSaves(parts: readonly StoredPart[]): Save[] {
  const saves: Save[] = []
  let open: StoredPart[] = []
  const close = (end?: Omit<Save, 'parts'>) => {
    // What is lost alone may be an edit.
    const isSave = open.some(part => part.record.type !== lostType || hasRoom(part, open.length))
    if (end?.table || isSave) saves.push({ parts: open, ...end })
    open = []
  }
  for (const part of parts) {
    const { type } = part.record
    if (type === deckRecord.places) close({ table: part.record })
    else if (type === deckRecord.lastEdit) close()
    else {
      // Each save has the document.
      if (isDocument(part) && open.some(isDocument)) close()
      open.push(part)
    }
  }
  close({ isCutOff: open.at(-1)?.record.type !== lostType })
  return saves
}

/** Whether a damaged place may have held more than the table and the edit of a save with so many parts */
export const hasRoom = ({ record }: StoredPart, partCount: number): boolean =>
  record.type === lostType && record.content.length > 2 * recordHeadSize + editSize + partCount * 8

/** bytes without the head */
const editSize = 28

export const isPage = ({ record }: StoredPart): boolean => pageTypes.has(record.type)

export const isDocument = ({ record }: StoredPart): boolean => record.type === document
