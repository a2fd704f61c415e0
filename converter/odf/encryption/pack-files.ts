import { endLength, endPlaces, endSignature, entryPlaces } from '../../container/zip-directory.ts'
import { headerPlaces, signatures } from '../../container/zip-entry.ts'

/** A file as it stands in an archive. */
export interface PackedFile {
  readonly name: string
  /** one of `packing` */
  readonly method: number
  /** bytes after unpacking */
  readonly size: number
  readonly bytes: Uint8Array
}

/** An archive of files that are packed already. Its checksums and dates are left at 0, as our own reader doesn't ask for them. */
export function packFiles(files: readonly PackedFile[]): Uint8Array {
  const names = files.map(({ name }) => new TextEncoder().encode(name))
  const length = files.reduce(
    (sum, { bytes }, at) =>
      sum + headerPlaces.name + entryPlaces.name + 2 * names[at]!.length + bytes.length,
    endLength,
  )
  const archive = new Uint8Array(length)
  const view = new DataView(archive.buffer)
  const offsets: number[] = []
  let at = 0
  /** Writes what a file's own header and its entry in the directory both say, each at its own `places`. */
  const describe = (
    places: typeof headerPlaces | typeof entryPlaces,
    { method, size, bytes }: PackedFile,
    name: Uint8Array,
  ) => {
    view.setUint16(at + places.method, method, true)
    view.setUint32(at + places.packedSize, bytes.length, true)
    view.setUint32(at + places.size, size, true)
    view.setUint16(at + places.nameLength, name.length, true)
    archive.set(name, at + places.name)
  }
  files.forEach((file, index) => {
    const name = names[index]!
    offsets.push(at)
    view.setUint32(at, signatures.local, true)
    describe(headerPlaces, file, name)
    at += headerPlaces.name + name.length
    archive.set(file.bytes, at)
    at += file.bytes.length
  })
  const directory = at
  files.forEach((file, index) => {
    const name = names[index]!
    view.setUint32(at, signatures.entry, true)
    describe(entryPlaces, file, name)
    view.setUint32(at + entryPlaces.offset, offsets[index]!, true)
    at += entryPlaces.name + name.length
  })
  view.setUint32(at, endSignature, true)
  // Before the number of all files stands that of the files on this disk.
  view.setUint16(at + endPlaces.count - 2, files.length, true)
  view.setUint16(at + endPlaces.count, files.length, true)
  view.setUint32(at + endPlaces.size, at - directory, true)
  view.setUint32(at + endPlaces.offset, directory, true)
  return archive
}
