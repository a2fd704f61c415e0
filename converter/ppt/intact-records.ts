import {
  type ArtRecord,
  findRecord,
  readRecord,
  recordHeadSize,
  recordSize,
  recordType,
} from '../art/records.ts'
import type { BinaryView } from '../container/binary-view.ts'
import { deckRecord } from './record-types.ts'

/** The type of a record that stands for a damaged place. */
export const lostType = -1

/** The numbers that records of presentations and their drawings have for types */
const isType = (type: number): boolean => (type >= 1000 && type < 0x4000) || type >= 0xf000

/** Whether a record of a known type is there as a whole. */
export function isRecordAt(view: BinaryView, at: number): boolean {
  const content = at + recordHeadSize
  return (
    content <= view.length && isType(view.u16(at + 2)) && content + view.u32(at + 4) <= view.length
  )
}

/** The records that follow each other. Behind a damaged place, they go on with the next ones that are whole. */
export function readIntactRecords(view: BinaryView): ArtRecord[] {
  const records: ArtRecord[] = []
  for (let at = 0; at + recordHeadSize <= view.length; ) {
    const record = readRecord(view, at)!
    if (isRecordAt(view, at)) {
      records.push(record)
      at += recordSize(record)
      continue
    }
    const next = findRecords(view, at + 1)
    // One that is cut off is the last.
    records.push(next === view.length && isType(record.type) ? record : lostPart(view, at, next))
    at = next
  }
  return records
}

/** What a record among these has in it. Where its head is damaged, that follows the damaged place. */
export function readInnerRecords(
  records: readonly ArtRecord[],
  type: number,
  instance?: number,
): readonly ArtRecord[] {
  const record = findRecord(records, type, instance)
  if (record) return readIntactRecords(record.content)
  const lost = records.findIndex(one => one.type === lostType)
  return lost === -1 ? [] : records.slice(lost)
}

const lostPart = (view: BinaryView, at: number, end: number): ArtRecord => ({
  type: lostType,
  instance: 0,
  content: view.part(at, end - at),
})

/** Any bytes may look like a record of some type, and end where a true one begins. */
const readTypes: ReadonlySet<number> = new Set([
  ...Object.values(deckRecord),
  ...Object.values(recordType),
])

function findRecords(view: BinaryView, from: number): number {
  for (let at = from; at + recordHeadSize <= view.length; at++) {
    if (readTypes.has(view.u16(at + 2)) && areRecords(view, at)) return at
  }
  return view.length
}

/** So many records in a row are no chance. */
const sureCount = 3

function areRecords(view: BinaryView, from: number): boolean {
  let at = from
  for (let count = 0; count < sureCount; count++) {
    // The last ones are fewer.
    if (count > 0 && at + recordHeadSize > view.length) return true
    if (!isRecordAt(view, at)) return false
    at += recordHeadSize + view.u32(at + 4)
  }
  return true
}
