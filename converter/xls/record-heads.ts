import { viewOf } from '#common/view-of.ts'

/** bytes of a record's type and size */
export const recordHeadSize = 4
/** bytes; what is longer goes on in the next record */
const mostContent = 8224

/** The type of the record that ends a part of the workbook. It has no content. */
const end = 0x0a

/** The types of records that workbooks have, whether they are read here or not, as hexadecimal ranges */
const typesInFiles =
  '1 4 6 9-f 10-1d 22-23 26-2b 2f 31 33-34 3c-3d 40-42 4d 50-52 55 59-61 63 7d 7f-86 89-8d 90-92 94-9e a0-a1 a9 ab ae-b0 b2 b4-b8 bd-c7 cd d0-eb ec-f9 fb-ff 100-106 122 13d 160-161 18b 1a9-1bf 1c0-1c2 200-209 20b 218 221-225 231 236 23e 243 27e 293 406 418 41e 43c 443 4bc 643 800-8d6 1001-1068'
const isTypeInFiles = new Uint8Array(0x1100)
for (const range of typesInFiles.split(' ')) {
  const [first, last = first] = range.split('-').map(type => Number.parseInt(type, 16))
  isTypeInFiles.fill(1, first, last! + 1)
}

/** So many records in a row are no chance. */
const sureCount = 6

export function isRecordHead(view: DataView, at: number): boolean {
  if (at + recordHeadSize > view.byteLength) return false
  const type = view.getUint16(at, true)
  return (
    isTypeInFiles[type] === 1 && view.getUint16(at + 2, true) <= (type === end ? 0 : mostContent)
  )
}

/** Where records go on behind a damaged place; the end if there are none. */
export function findRecords(bytes: Uint8Array, from: number): number {
  const view = viewOf(bytes)
  for (let at = from; at + recordHeadSize <= bytes.length; at++) {
    const last = lastSure(view, at)
    if (last !== undefined) return firstBetween(view, at, last)
  }
  return bytes.length
}

export const endOfRecord = (view: DataView, at: number): number =>
  at + recordHeadSize + view.getUint16(at + 2, true)

/** Where the last of so many records in a row begins that they are no chance. */
function lastSure(view: DataView, from: number): number | undefined {
  let at = from
  for (let count = 1; ; count++) {
    // The last records of a workbook are fewer.
    if (at === view.byteLength && count > 2) return at
    if (!isRecordHead(view, at)) return undefined
    if (count === sureCount) return at
    at = endOfRecord(view, at)
  }
}

/**
 * What looks like a record in a damaged place may reach over many whole ones. Where far more lead to the same end, gives the place
 * of the first of these.
 */
function firstBetween(view: DataView, from: number, end: number): number {
  // How many records there are from each place to the end
  const counts = new Uint16Array(end - from + 1)
  let first = from
  let most = sureCount * 2
  for (let at = end - recordHeadSize; at > from; at--) {
    const next = isRecordHead(view, at) ? endOfRecord(view, at) : end + 1
    const count = next === end ? 1 : counts[next - from] ? counts[next - from]! + 1 : 0
    counts[at - from] = count
    if (count > most) [first, most] = [at, count]
  }
  return first
}
