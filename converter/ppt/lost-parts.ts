import { type ArtRecord, findRecord, recordType } from '../art/records.ts'
import type { BinaryView } from '../container/binary-view.ts'
import { lostType, readIntactRecords } from './intact-records.ts'
import { deckRecord } from './record-types.ts'

/** A part of a presentation, such as a slide, and where it is in the stream. */
export interface StoredPart {
  readonly at: number
  readonly record: ArtRecord
}

const { document, master, slide } = deckRecord
const pageTypes: ReadonlySet<number> = new Set([master, slide])
const partTypes: ReadonlySet<number> = new Set([
  document,
  master,
  slide,
  deckRecord.notes,
  deckRecord.handout,
  deckRecord.embeddedFile,
  deckRecord.places,
  deckRecord.lastEdit,
])

/** All parts in their order. Of one whose head is damaged, what is left. */
export function listParts(stream: BinaryView): StoredPart[] {
  const parts: StoredPart[] = []
  const addLost = (from: number | undefined, to: number) => {
    if (from === undefined) return
    const content = stream.part(from, to - from)
    const type = typeOf(content)
    if (type !== undefined) parts.push({ at: from, record: { type, instance: 0, content } })
  }
  let lostFrom: number | undefined
  let at = 0
  for (const record of readIntactRecords(stream)) {
    const end = record.content.bytes.byteOffset - stream.bytes.byteOffset + record.content.length
    if (partTypes.has(record.type)) {
      addLost(lostFrom, at)
      lostFrom = undefined
      parts.push({ at, record })
    } else if (record.type === lostType) lostFrom ??= at
    at = end
  }
  addLost(lostFrom, at)
  return parts
}

/** What kind of part has such records. Tables of places have none. */
function typeOf(content: BinaryView): number | undefined {
  const records = readIntactRecords(content)
  const has = (type: number) => findRecord(records, type) !== undefined
  if (has(deckRecord.slideList) || has(deckRecord.environment)) return document
  if (has(deckRecord.masterFormats)) return master
  const isPage =
    [deckRecord.pageHead, deckRecord.colorScheme, deckRecord.drawing].some(has) ||
    records.some(({ type }) => type >= recordType.allDrawings)
  return isPage ? slide : undefined
}

/** What was saved together, and the table of its places unless that is lost */
export interface Save {
  readonly parts: readonly StoredPart[]
  readonly table?: ArtRecord
}

/** From the oldest to the newest: a table and an edit follow what they are for. */
export function splitSaves(parts: readonly StoredPart[]): Save[] {
  const saves: Save[] = []
  let open: StoredPart[] = []
  const close = (table?: ArtRecord) => {
    if (table || open.length > 0) saves.push({ parts: open, table })
    open = []
  }
  for (const part of parts) {
    const { type } = part.record
    if (type === deckRecord.places) close(part.record)
    else if (type === deckRecord.lastEdit) close()
    else open.push(part)
  }
  close()
  return saves
}

export const isPage = ({ record }: StoredPart): boolean => pageTypes.has(record.type)

/**
 * Where the parts are in a file that has lost the table of their places: one that was saved once has its masters and slides in the
 * order of their lists. Empty where others are among them.
 */
export function placeParts(parts: readonly StoredPart[]): [number: number, at: number][] {
  const documents = parts.filter(({ record }) => record.type === document)
  const [found] = documents
  if (!found || documents.length > 1) return []
  const records = readIntactRecords(found.record.content)
  const numbers = [1, 0].flatMap(instance => {
    const list = findRecord(records, deckRecord.slideList, instance)
    return (list ? readIntactRecords(list.content) : []).flatMap(({ type, content }) =>
      type === deckRecord.slideEntry && content.length >= 4 ? content.u32(0) : [],
    )
  })
  const pages = parts.filter(isPage)
  if (pages.length !== numbers.length) return []
  return [
    [documentNumber, found.at],
    ...numbers.map((number, index): [number, number] => [number, pages[index]!.at]),
  ]
}

/** that programs give to the part with the whole document */
export const documentNumber = 1
