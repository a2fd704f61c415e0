/*
 * Builds small compound files with `packStreams`, overwrites chosen bytes, and checks which
 * streams `CompoundFile` still gives. The edits rely on fixed places: the header fills 512 bytes,
 * sector 0 at 512 is the table, and sector 1 at 1024 begins the directory, with the root as entry
 * 0 and the streams behind it in the order given. Contents mostly count up every 32 bytes, so that
 * a missing or misplaced sector changes the result.
 */
import { describe, expect, it } from 'vitest'
import { viewOf } from '#common/view-of.ts'
import { packStreams } from '../testing/pack-streams.ts'
import { CompoundFile } from './compound-file.ts'

// With 0 in the header, `#isSmall` falls back to 4096, because the root names a stream that isn't
// empty.
it.each([
  ['', 4096],
  [', also where the header has lost which ones are small', 0],
])('reads a small stream whole that has more sectors than its file%s', (_, least) => {
  // Each small sector of 64 bytes holds its own number, 0 to 15. The 1000 bytes read below need
  // all 16 of them, as 1000 / 64 is 15.6.
  const shared = Uint8Array.from({ length: 1024 }, (_, at) => at >> 6)
  const chain = new Uint32Array(128).fill(0xffff_fffe).map((end, at) => (at < 15 ? at + 1 : end))
  const file = packStreams({ shared, chain: new Uint8Array(chain.buffer), small: new Uint8Array() })
  const view = viewOf(file)
  const [root, first, second, last] = [0, 1, 2, 3].map(entry => 1024 + entry * 128)
  // Streams below 4096 bytes lie in the one that the root names.
  view.setUint32(0x38, least, true)
  // The packed streams take on new roles: `chain` becomes the table of small sectors, and `shared`
  // the stream that the root names.
  view.setUint32(0x3c, view.getUint32(second! + 0x74, true), true)
  view.setUint32(root! + 0x74, view.getUint32(first! + 0x74, true), true)
  view.setUint32(root! + 0x78, shared.length, true)
  view.setUint32(last! + 0x74, 0, true)
  view.setUint32(last! + 0x78, 1000, true)
  expect(new CompoundFile(file).read('small')).toEqual(shared.subarray(0, 1000))
})

it.each([
  ['zeros', 0],
  ['noise', 0x1234_5678],
])('reads a stream whose sectors are chained by %s', (_, link) => {
  const long = Uint8Array.from({ length: 5000 }, (_, at) => at >> 5)
  const file = packStreams({ long })
  // The table is the first sector behind the header.
  const table = new Uint32Array(file.buffer, 512, 128)
  // Links 0 and 1 stay, as they belong to the table and the directory. All ten sectors of the
  // stream lose theirs.
  table.fill(link, 2)
  expect(new CompoundFile(file).read('long')).toEqual(long)
})

describe('a file with a damaged place', () => {
  // The first record of a workbook, and some that tell whether they come in order
  const book = Uint8Array.from({ length: 5120 }, (_, at) => at >> 5)
  // Read as numbers, these are 0x100809 and, at byte 6, the 5 that `isWorkbook` asks for. The
  // length of exactly ten sectors matters, too: a stream found by its chain alone is as long as
  // its sectors.
  book.set([0x09, 0x08, 0x10, 0, 0, 6, 5, 0])
  const other = new Uint8Array(6000).fill(7)

  it.each([
    ['its first bytes', 0, 8],
    ['all before its sectors', 0, 512],
    ['the place of its directory', 0x30, 4],
    ['the size of its sectors', 0x1e, 2],
    ['the list of its table', 0x4c, 436],
    ['its table', 512, 512],
    ['a link in its table', 512 + 16 * 4, 1],
    ['its directory', 1024, 512],
  ])('has its text without %s', (_, from, size) => {
    // As links, these bytes give sector 0, a sector far behind the end, and 0xffffffff, which
    // marks a free sector.
    for (const byte of [0, 0x5a, 0xff]) {
      const file = packStreams({ other, workbook: book }).fill(byte, from, from + size)
      const damaged = new CompoundFile(file)
      expect([damaged.hasOwn('Workbook'), damaged.read('Workbook')]).toEqual([true, book])
    }
  })

  it('has its text without its directory, whatever the table says of sectors that the file lacks', () => {
    const file = packStreams({ other, workbook: book })
    // Must be read before the directory is blanked below. Links 64 to 127 then all lead to the
    // workbook's first sector, which must still count as the beginning of a chain.
    const start = viewOf(file).getUint32(1024 + 2 * 128 + 0x74, true)
    new Uint32Array(file.buffer, 768, 64).fill(start)
    expect(new CompoundFile(file.fill(0, 1024, 1536)).read('workbook')).toEqual(book)
  })

  it('finds a directory whose root has no name, as on the Mac', () => {
    const file = packStreams({ other, workbook: book }).fill(0xff, 0x30, 0x34)
    // A length of 2 counts only the zero at the end of a name. `isDirectoryPart` accepts that for
    // the root alone.
    viewOf(file).setUint16(1024 + 0x40, 2, true)
    expect(new CompoundFile(file).read('other')).toEqual(other)
  })

  it.each([book.length, 3000])(
    'has the first %i bytes of its text where all behind them is cut off',
    size => {
      const file = new Uint8Array(512 + size)
      file.set(packStreams({}).subarray(0, 512))
      file.set(book.subarray(0, size), 512)
      // A directory behind the end makes the file count as cut off. The 3000 bytes fill only six
      // sectors, or 3072 bytes, so the size is raised to 4096 lest the stream be taken for a small
      // one.
      viewOf(file).setUint32(0x30, 100, true)
      // Only streams below that size share one.
      viewOf(file).setUint32(0x38, 4096, true)
      viewOf(file).setUint32(0x4c, 101, true)
      expect(new CompoundFile(file).read('workbook')).toEqual(book.subarray(0, size))
    },
  )

  /** Without its directory, which stood at `directory` behind the end. There, streams began at `starts`, too. */
  const cutOff = (streams: Record<string, Uint8Array>, directory: number, ...starts: number[]) => {
    const file = packStreams(streams).fill(0, 1024, 1536)
    const view = viewOf(file)
    view.setUint32(0x30, directory, true)
    // A sector of the table has 128 links, so a directory at 40 needs one such sector, and one at
    // 300 needs three.
    view.setUint32(0x2c, Math.ceil(directory / 128), true)
    view.setUint32(512 + 4, 0xffff_ffff, true)
    for (const start of starts) view.setUint32(512 + start * 4, 0xffff_fffe, true)
    return file
  }

  it('has its text behind other streams only where none is cut off that may have it, too', () => {
    const streams = { other, workbook: book }
    expect(new CompoundFile(cutOff(streams, 40, 40)).read('workbook')).toEqual(book)
    // The chain at 41 is not the directory's, so another stream began behind the end. Then only
    // the first stream left is tried as a text, and that is `other`.
    expect(new CompoundFile(cutOff(streams, 40, 40, 41)).hasOwn('workbook')).toBe(false)
  })

  it('takes no other stream for the rest of one that is cut off with a part of the table', () => {
    const file = cutOff({ workbook: book, other }, 300)
    const lastSector = 2 + book.length / 512 - 1
    // Sector 200 is behind both the end of the file and the 128 links that are left. The chain
    // must stop there and not go on into `other`, which comes next.
    viewOf(file).setUint32(512 + lastSector * 4, 200, true)
    expect(new CompoundFile(file).read('workbook')).toEqual(book)
  })

  it('has the beginning of a presentation that starts with its pictures', () => {
    const pictures = new Uint8Array(5120).fill(7)
    // Gives the record type 0xf01e, within the range that `isPicture` takes. Without it the single
    // chain of 20 sectors would not be split at sector 10, where the deck begins.
    pictures.set([0, 0, 0x1e, 0xf0])
    const deck = Uint8Array.from({ length: 5120 }, (_, at) => at >> 5)
    deck.set([0x0f, 0, 0xe8, 3, 0, 0, 0, 0, 1, 0, 0xe9, 3])
    const file = new Uint8Array(512 + 10_240)
    file.set(packStreams({}).subarray(0, 512))
    file.set(pictures, 512)
    file.set(deck, 512 + pictures.length)
    viewOf(file).setUint32(0x30, 100, true)
    viewOf(file).setUint32(0x4c, 101, true)
    const read = (name: string) => new CompoundFile(file).read(name)
    expect(read('PowerPoint Document')).toEqual(deck)
    expect(read('Pictures')).toEqual(pictures)
  })

  it.each([
    ['the first sectors', 0],
    ['those behind the header', 512],
  ])('has a workbook without %s, but none that may be embedded', (_, from) => {
    const part = [9, 8, 16, 0, 0, 6]
    const long = Uint8Array.from({ length: 9216 }, (_, at) => at >> 5)
    // Its only sheet, "One", begins at 6000.
    long.set([0x85, 0, 11, 0, 0x70, 0x17, 0, 0, 0, 0, 3, 0, 79, 110, 101], 4000)
    long.set([...part, 0x10, 0], 6000)
    const openBlank = (streams: Record<string, Uint8Array>) =>
      new CompoundFile(packStreams(streams).fill(0, from, 4096)).read('workbook')
    // The table and the directory stand before it.
    expect(openBlank({ workbook: long })).toEqual(long.slice().fill(0, 0, 4096 - 1536))
    expect(openBlank({ embedded: long, workbook: book })).toBeUndefined()
  })

  it('has the text of two programs, of which each reads its own, without the type of its root', () => {
    const file = packStreams({ book, workbook: book })
    // This type is neither root nor folder, so the members of the first entry still count as the
    // file's own.
    file[1024 + 0x42] = 0x5a
    expect(new CompoundFile(file).hasOwn('workbook')).toBe(true)
  })

  it('takes no embedded file for its own where the folder of one is the first that is left', () => {
    const file = packStreams({ workbook: book })
    const folderType = 1
    file[1024 + 0x42] = folderType
    expect(new CompoundFile(file).hasOwn('workbook')).toBe(false)
  })

  it('has the newer of two formats that a workbook was saved in, without its directory', () => {
    const older = book.slice()
    // Now begins with 0x080809, also a workbook. As neither stream embeds a file,
    // `newerOfTwoFormats` decides for 0x100809.
    older.set([0x09, 0x08, 0x08, 0, 0, 5])
    const file = packStreams({ older, newer: book }).fill(0, 1024, 1536)
    expect(new CompoundFile(file).read('workbook')).toEqual(book)
  })

  it('shows none of two texts where one is that of an embedded file', () => {
    const embedded = new Uint8Array(9000)
    embedded.set([0x0f, 0, 0xe8, 3])
    const streams = { a: other, b: other, workbook: book, 'powerpoint document': embedded }
    // Four entries fill a sector of the directory: that of the workbook is lost, and the other one left.
    const damaged = new CompoundFile(packStreams(streams).fill(0, 1024, 1536))
    expect(['workbook', 'powerpoint document'].filter(name => damaged.hasOwn(name))).toEqual([])
  })

  const word = Uint8Array.from({ length: 5120 }, (_, at) => at >> 5)
  word.set([0xec, 0xa5, 0xc1, 0])
  const hostBook = book.slice()
  const source = [9, 0, 12, 0, 10, 0, 5, 0, 0, 0, 0, 0, 2, 0, 0, 0]
  // The first record takes 4 + 16 bytes, so the next one must stand at 20 to be met by
  // `hasEmbeddedObject`. The 2 at byte 12 of `source` marks an embedded object.
  hostBook.set([0x5d, 0, 6 + source.length, 0, 8, 0, 2, 0, 1, 0, ...source], 20)
  const hostWord = word.slice()
  hostWord.set(new TextEncoder().encode('\x13 EMBED Excel.Sheet.8 \x15'), 2048)

  it.each([
    ['workbook', hostBook, 'worddocument', word],
    ['worddocument', hostWord, 'workbook', book],
  ])('knows its own text, a %s, by the files that are embedded there', (name, own, inner, text) => {
    // The embedded text comes before the file's own, so that taking the first one found would
    // fail.
    const streams = { a: other, b: other, [inner]: text, [name]: own }
    const file = packStreams(streams)
    const damaged = new CompoundFile(file.fill(0, 1024, 2048))
    expect([damaged.read(name), damaged.hasOwn(inner)]).toEqual([own, false])
  })
})
