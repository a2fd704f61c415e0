import type { BinaryView } from '../container/binary-view.ts'

/** Drawings are trees of these, in all old office files. */
export interface ArtRecord {
  readonly type: number
  /** What it says depends on the type. */
  readonly instance: number
  readonly content: BinaryView
}

export const recordType = {
  allDrawings: 0xf000,
  pictures: 0xf001,
  drawing: 0xf002,
  group: 0xf003,
  shape: 0xf004,
  picture: 0xf007,
  drawingHead: 0xf008,
  groupSpace: 0xf009,
  shapeHead: 0xf00a,
  options: 0xf00b,
  text: 0xf00d,
  memberPlace: 0xf00f,
  place: 0xf010,
  role: 0xf011,
  moreOptions: 0xf121,
  evenMoreOptions: 0xf122,
} as const

/** Bytes of a record's head: version and instance in two, the type in two, the length in four */
export const recordHeadSize = 8

/** Undefined at the end. A record that is longer than the rest ends with it. */
export function readRecord(view: BinaryView, at: number): ArtRecord | undefined {
  if (at + recordHeadSize > view.length) return undefined
  const length = Math.min(view.u32(at + 4), view.length - at - recordHeadSize)
  return {
    type: view.u16(at + 2),
    instance: view.u16(at) >> 4,
    content: view.part(at + recordHeadSize, length),
  }
}

/** Bytes of a record with its head */
export const recordSize = ({ content }: ArtRecord): number => recordHeadSize + content.length

/** The records that follow each other. */
export function readRecords(view: BinaryView): ArtRecord[] {
  const records: ArtRecord[] = []
  let at = 0
  for (let record = readRecord(view, at); record; record = readRecord(view, at)) {
    records.push(record)
    at += recordSize(record)
  }
  return records
}

/** The first of a type, and of an instance where several things share the type. */
export function findRecord(
  records: readonly ArtRecord[],
  type: number,
  instance?: number,
): ArtRecord | undefined {
  return records.find(
    record => record.type === type && (instance === undefined || record.instance === instance),
  )
}

/** Metafiles, which are drawings rather than pixels, have a longer head than other pictures, and are packed. */
export const metafileRecord = { emf: 0xf01a, wmf: 0xf01b, pict: 0xf01c } as const
/** Bytes of an id. A picture's record begins with one or two of them, and then comes its head. */
export const pictureIdSize = 16
export const metafileHeadSize = 34
