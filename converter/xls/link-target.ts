import type { RecordReader } from './record-reader.ts'

interface LinkTarget {
  readonly address: string
  /** inside the workbook, or inside the file at the address */
  readonly place: string
}

/** Bits that tell which texts follow. */
const hasAddress = 0x01
const hasPlace = 0x08
const hasCaption = 0x10
const hasFrame = 0x80
const hasPlainAddress = 0x100
/** bytes of a mark that says what kind of data follows */
const markSize = 16
/** The first byte of the mark before an address of the web; others stand before files. */
const webMark = 0xe0
/** "../" at the start of a path: only damaged files have more */
const mostUps = 20

/** Reads what a link points to, from behind the cells that it covers. */
export function readLinkTarget(record: RecordReader): LinkTarget {
  const versionSize = 4
  record.skip(markSize + versionSize)
  const flags = record.u32()
  const readText = () => untilNull(record.characters(record.u32(), true))
  if (flags & hasCaption) readText()
  if (flags & hasFrame) readText()
  let address = ''
  if (flags & hasAddress) {
    if (flags & hasPlainAddress) address = readText()
    else if (record.bytes(markSize)[0] === webMark) address = readWebAddress(record)
    else address = readFilePath(record)
  }
  return { address, place: flags & hasPlace ? readText() : '' }
}

/** Other data may stand behind the address, inside its size. */
function readWebAddress(record: RecordReader): string {
  const size = record.u32()
  return untilNull(record.characters(size >> 1, true))
}

function readFilePath(record: RecordReader): string {
  const upCount = record.u16()
  const path = untilNull(record.characters(record.u32(), false))
  // marks that are the same in all files
  record.skip(24)
  const fullPath = record.u32() > 0 ? readFullPath(record) : path
  return '../'.repeat(Math.min(upCount, mostUps)) + fullPath.replaceAll('\\', '/')
}

/** The path once more, where it has letters that the first one can't have. */
function readFullPath(record: RecordReader): string {
  const size = record.u32()
  // a mark that is the same in all files
  record.skip(2)
  return untilNull(record.characters(size >> 1, true))
}

function untilNull(text: string): string {
  const end = text.indexOf('\u0000')
  return end === -1 ? text : text.slice(0, end)
}
