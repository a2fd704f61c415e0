/*
 * Damages archives in memory and checks what can still be read of them. Archives come from two
 * packers, one of which writes sizes behind the entries, so that a header alone doesn't tell where
 * its part ends. The damage is a cut, a hole, a byte more or less, or a field overwritten at a
 * place found by looking for the part's name. Most results go through `readParagraphs`, which
 * opens the bytes anew and compares texts. The last tests bound the time, the room and the budget
 * that reading may take.
 */
import { strToU8, Zip, ZipDeflate, ZipPassThrough, zipSync } from 'fflate'
import { expect, it, vi } from 'vitest'
import { timeAtOnce } from '#common/testing/time-by-size.ts'
import { packParts, relationshipsXml } from '../testing/make-package.ts'
import { elements, ownText } from '../xml/xml-element.ts'
import { openPackage } from './open-package.ts'
import { ReadingBudget } from './reading-budget.ts'
import { unpackStart } from './unpack-entry.ts'
import { endLength, endPlaces, entryPlaces } from './zip-directory.ts'

const part = 'word/document.xml'
/** With U+0092, as texts have it whose quotes were taken for letters of another character set */
const paragraphs = Array.from({ length: 2000 }, (_, at) => `${at}\u0092 ${Math.sin(at)}`)
const text = `<w:document>${paragraphs.map(one => `<w:p>${one}</w:p>`).join('')}</w:document>`
const note = '<w:document><w:p>inner</w:p></w:document>'

/** As programs write them that don't know sizes before: these stand behind each entry. */
function packWhileWriting(parts: Readonly<Record<string, string | Uint8Array>>): Uint8Array {
  const chunks: Uint8Array[] = []
  const archive = new Zip((_, chunk) => chunks.push(chunk))
  for (const [name, content] of Object.entries(parts)) {
    const isText = typeof content === 'string'
    // Bytes are stored as they are, so the headers inside the embedded document stand readable in
    // the outer archive and can be taken for its own.
    const entry = isText ? new ZipDeflate(name) : new ZipPassThrough(name)
    archive.add(entry)
    entry.push(isText ? strToU8(content) : content, true)
  }
  archive.end()
  return Uint8Array.from(chunks.flatMap(chunk => [...chunk]))
}

const parts = {
  'word/media/a.xml': `<a>${paragraphs.join('').slice(0, 5000)}</a>`,
  // Its own parts have the same names.
  'word/embeddings/a.docx': packParts({ [part]: note }),
  [part]: text,
  'word/styles.xml': '<w:styles/>',
}

const readParagraphs = (bytes: Uint8Array) => {
  // Undefined where the part can't be read at all, which differs from an empty list for a root
  // without children.
  const root = openPackage(bytes).readXml(part)
  return root && elements(root).map(ownText)
}

/**
 * Each returns a new array, as one archive serves them all: filling it in place would pile up the
 * damages. A byte taken out or put in at 500 moves all behind it, so the directory's places for
 * later parts are off by one.
 */
const damages: Readonly<Record<string, (bytes: Uint8Array) => Uint8Array>> = {
  'without its last byte': bytes => bytes.slice(0, -1),
  'without its directory': bytes => bytes.slice(0, bytes.length - 300),
  'with a byte too few': bytes => Uint8Array.of(...bytes.slice(0, 500), ...bytes.slice(501)),
  'whose last record is overwritten': bytes => bytes.slice().fill(0, bytes.length - 12),
  'behind a first try of it': bytes =>
    Uint8Array.of(...bytes.slice(0, bytes.length * 0.9), ...bytes),
  'with a byte too many': bytes => Uint8Array.of(...bytes.slice(0, 500), 0, ...bytes.slice(500)),
}

it.each(
  [packParts(parts), packWhileWriting(parts)].flatMap(archive =>
    Object.entries(damages).map(([name, damage]) => [name, damage(archive)] as const),
  ),
)('opens an archive %s', (_, bytes) => {
  expect(readParagraphs(bytes)).toEqual(paragraphs)
})

it.each([
  ['is cut off', (bytes, at) => bytes.slice(0, at)],
  ['has a hole', (bytes, at) => bytes.slice().fill(0, at, at + 512)],
  ['lacks a byte', (bytes, at) => Uint8Array.of(...bytes.slice(0, at), ...bytes.slice(at + 1))],
] satisfies [string, (bytes: Uint8Array, at: number) => Uint8Array][])(
  'reads a part that %s up to that place, and nothing that it never said',
  (_, damage) => {
    for (const archive of [packParts({ [part]: text }), packWhileWriting({ [part]: text })]) {
      const read = readParagraphs(damage(archive, Math.round(archive.length / 2)))!
      // The last paragraph may be cut in the middle, so only those before it have to be equal.
      const whole = read.slice(0, -1)
      expect(whole).toEqual(paragraphs.slice(0, whole.length))
      // Damage in the middle of 2000 paragraphs of similar length leaves about 1000. The lower
      // bound fails when too much is given up, the upper one when text from behind the damage is
      // taken in.
      expect(whole.length).toBeGreaterThan(800)
      expect(whole.length).toBeLessThan(1200)
    }
  },
)

/**
 * What stands before the name in a part's own header and in its directory entry, in bytes.
 */
const [headerLength, entryLength] = [30, 46]

// Both numbers count from the header's start, or from the name for the directory, where fields lie
// before it: the size at 24 of an entry is 24 - 46 = -22, up to -18.
it.each([
  ['header', 0, headerLength + part.length],
  ['header below its signature', 4, headerLength],
  ['lengths of its header', 26, headerLength],
  ['entry in the directory', -entryLength, 0],
  ['name in the directory', 0, 5],
  ['sizes in the directory', 16 - entryLength, 28 - entryLength],
  ['size in the directory', 24 - entryLength, 28 - entryLength],
  ['kind of packing in the directory', 10 - entryLength, 12 - entryLength],
  ['place in the directory', 42 - entryLength, 0],
])('reads all of a part whose %s is overwritten', (place, from, to) => {
  for (const archive of [packParts(parts), packWhileWriting(parts)]) {
    // This decoding makes one character of each byte, so an index in the text is also a place in
    // the archive.
    const text = new TextDecoder('latin1').decode(archive)
    const listed = text.lastIndexOf(part)
    const isListed = place.includes('directory')
    // Searched backwards from the directory, as a search from the start could find the part of the
    // same name inside the embedded document.
    const at = isListed ? listed : text.lastIndexOf(part, listed - 1) - headerLength
    expect(readParagraphs(archive.fill(0, at + from, at + to))).toEqual(paragraphs)
  }
})

it.each([
  ['header is overwritten', 0, headerLength + part.length, 'new'],
  ['header and text are overwritten', 0, headerLength + part.length + 20, undefined],
  ['sizes in the directory are overwritten', 16 - entryLength, 28 - entryLength, 'new'],
  ['place in the directory is overwritten', 42 - entryLength, 0, 'new'],
])("doesn't bring back the older one of a part whose %s", (place, from, to, expected) => {
  // As programs leave it that add what has changed at the end.
  const old = part.replace('word', 'w0rd')
  // An object can't hold one name twice. The older part is packed under a name of the same length,
  // which is then overwritten in its header and in the directory without moving anything.
  const archive = packParts({ [old]: note, [part]: note.replace('inner', 'new') })
  const text = new TextDecoder('latin1').decode(archive)
  for (const at of [text.indexOf(old), text.lastIndexOf(old)]) archive.set(strToU8(part), at)
  // `text` was decoded before the renaming, so `part` still finds the newer one alone in it.
  const at = place.includes('directory')
    ? text.lastIndexOf(part)
    : text.indexOf(part) - headerLength
  // With header and text gone, the part has to be missing: undefined is expected then, and not the
  // older text.
  expect(readParagraphs(archive.fill(0, at + from, at + to))).toEqual(expected && [expected])
})

it('keeps a part when damage gives its name to another one', () => {
  const other = part.replace('t.', 's.')
  const archive = packParts({ [part]: text, [other]: note })
  const names = new TextDecoder('latin1').decode(archive)
  for (const at of [names.indexOf(other), names.lastIndexOf(other)]) {
    // 0x74 is "t", and index 12 is the only letter in which the names differ. So both parts have
    // one name, first by a header and then, in a fresh copy, by the directory.
    expect(readParagraphs(archive.slice().fill(0x74, at + 12, at + 13))).toEqual(paragraphs)
  }
})

it('reads a part that has lost the length of its name, whose bytes seem to begin earlier', () => {
  const strings = 'xl/sharedStrings.xml'
  // Bytes 26 and 27 of the first header hold the length of its name. With 0 there, the content
  // seems to begin 20 bytes early, at the name itself.
  const archive = packParts({ [strings]: text, [part]: note }).fill(0, 26, 28)
  expect(openPackage(archive).readBytes(strings)).toEqual(strToU8(text))
})

it('finds a part whose name and place in the directory are both damaged, also beside a copy', () => {
  const archive = packParts({ 'word/copy.xml': text, ...parts })
  const at = new TextDecoder('latin1').decode(archive).lastIndexOf(part)
  // Overwrites the last four bytes before the name, which are the place, and the name's first
  // letter. The copy has the same text, so sizes don't tell the two apart.
  expect(readParagraphs(archive.fill(1, at - 4, at + 1))).toEqual(paragraphs)
})

it('finds the last part when the directory lacks a byte there', () => {
  const archive = packParts({ 'word/styles.xml': '<w:styles/>', [part]: text })
  // Counted back from the end: the closing record, the name and the fixed fields of the last
  // entry, then forward to its method.
  const at = archive.length - endLength - part.length - entryLength + entryPlaces.method
  const bytes = Uint8Array.of(...archive.subarray(0, at), ...archive.subarray(at + 1))
  expect(readParagraphs(bytes)).toEqual(paragraphs)
})

it("doesn't unpack without end to find out what is right", () => {
  // Counting from 1000 gives all names four digits, so none is found within another.
  const names = Array.from({ length: 400 }, (_, at) => `${1000 + at}.xml`)
  const empty = Object.fromEntries(names.map(name => [name, '']))
  const archive = packParts({ zeros: new Uint8Array(10_000_000), [part]: note, ...empty })
  const view = new DataView(archive.buffer)
  const text = new TextDecoder('latin1').decode(archive)
  for (const name of names) {
    const at = text.lastIndexOf(name) - entryPlaces.name
    view.setUint16(at + entryPlaces.method, 8, true)
    // Every empty part now claims to be the packed zeros at the archive's start, with slightly
    // wrong sizes. Each claim looks possible until about 10 MB are unpacked, which makes 4 GB for
    // 400 of them.
    view.setUint32(at + entryPlaces.packedSize, view.getUint32(18, true) - 9, true)
    view.setUint32(at + entryPlaces.size, 9_999_999, true)
    view.setUint32(at + entryPlaces.offset, 0, true)
  }
  const start = performance.now()
  expect(readParagraphs(archive)).toEqual(['inner'])
  // Trying them all would take half a minute.
  expect(performance.now() - start).toBeLessThan(10_000)
})

it('looks for the end of a comment only once where none ends', () => {
  const links = relationshipsXml({ a: ['officeDocument', part] })
  // Each repetition opens a comment that nothing closes. Searching the rest of the text again for
  // each would take time that grows with the square of their number.
  const read = (count: number) =>
    readParagraphs(packParts({ '_rels/.rels': links + '<!-- >'.repeat(count), [part]: note }))
  expect(read(1)).toEqual(['inner'])
  expect(timeAtOnce(40_000, read)).toBeLessThan(5)
})

it('makes no room for the longest part of all to open small archives that are cut off', () => {
  const archive = packWhileWriting({ [part]: note })
  // Only this much can be left of the part, whose length isn't known then.
  const packed = archive.slice(30 + part.length, 70)
  // Measures the buffer behind the result, as a short view could hide a large one. 1e8 is the
  // length allowed, while only some 20 packed bytes are there.
  expect(unpackStart(packed, 1e8).bytes.buffer.byteLength).toBeLessThan(1e5)
})

it('counts what a stored part has, whatever length it is announced with', () => {
  const archive = zipSync({ [part]: new Uint8Array(1000) }, { level: 0 })
  const view = new DataView(archive.buffer)
  const directory = view.getUint32(archive.length - endLength + endPlaces.offset, true)
  // The directory now announces 0 bytes where 1000 are stored. One more than the budget's 999 has
  // to be refused, whatever is announced.
  view.setUint32(directory + entryPlaces.size, 0, true)
  const budget = new ReadingBudget(() => {}, { unpacked: 999, text: 0, elements: 0 })
  vi.spyOn(console, 'warn').mockReturnValueOnce()
  expect(openPackage(archive, budget).readBytes(part)).toBeUndefined()
})
