import { endSignature } from '../../container/zip-directory.ts'
import { signatures } from '../../container/zip-entry.ts'

/** A file as it stands in an archive. */
export interface PackedFile {
  readonly name: string
  /** one of `packing` */
  readonly method: number
  /** bytes after unpacking */
  readonly size: number
  readonly bytes: Uint8Array
}

/** bytes of the header before each file, without its name */
const headerSize = 30
/** bytes that the directory has for each file, without its name */
const entrySize = 46
/** bytes of the record that ends the archive */
const endSize = 22
/** Where the fields that headers and entries share are, in bytes from the packing method on */
const offset = { method: 0, packedSize: 10, size: 14, nameLength: 18 } as const

/** An archive of files that are packed already. Its checksums are left at 0, as our own reader doesn't ask for them. */
export function packFiles(files: readonly PackedFile[]): Uint8Array {
  const names = files.map(({ name }) => new TextEncoder().encode(name))
  const length = files.reduce(
    (sum, { bytes }, at) => sum + headerSize + entrySize + 2 * names[at]!.length + bytes.length,
    endSize,
  )
  const archive = new Uint8Array(length)
  const view = new DataView(archive.buffer)
  const offsets: number[] = []
  let at = 0
  /** `start` is where the packing method stands. Dates and checksums stay 0. */
  const describe = (start: number, { method, size, bytes }: PackedFile, name: Uint8Array) => {
    view.setUint16(start + offset.method, method, true)
    view.setUint32(start + offset.packedSize, bytes.length, true)
    view.setUint32(start + offset.size, size, true)
    view.setUint16(start + offset.nameLength, name.length, true)
  }
  files.forEach((file, index) => {
    const name = names[index]!
    offsets.push(at)
    view.setUint32(at, signatures.local, true)
    describe(at + 8, file, name)
    archive.set(name, at + headerSize)
    archive.set(file.bytes, at + headerSize + name.length)
    at += headerSize + name.length + file.bytes.length
  })
  const directory = at
  files.forEach((file, index) => {
    const name = names[index]!
    view.setUint32(at, signatures.entry, true)
    describe(at + 10, file, name)
    view.setUint32(at + 42, offsets[index]!, true)
    archive.set(name, at + entrySize)
    at += entrySize + name.length
  })
  view.setUint32(at, endSignature, true)
  // files on this disk, and in all
  view.setUint16(at + 8, files.length, true)
  view.setUint16(at + 10, files.length, true)
  view.setUint32(at + 12, at - directory, true)
  view.setUint32(at + 16, directory, true)
  return archive
}
