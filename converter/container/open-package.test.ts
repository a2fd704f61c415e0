/*
 * Checks how an opened package finds its document and its other parts by links, usual names and
 * types, in whatever spelling the names come. Archives are packed in memory, and to damage them,
 * bytes at known places of the ZIP headers, directory and end record are overwritten before they
 * are opened. The last tests check that reading stops at its budget and that bytes without a
 * document are refused.
 */
import { strToU8, zipSync } from 'fflate'
import { expect, it } from 'vitest'
import { makePackage, packParts, relationshipsXml } from '../testing/make-package.ts'
import { contentTypeOf } from './content-type.ts'
import { joinBytes } from './join-bytes.ts'
import { openPackage } from './open-package.ts'
import { ReadingBudget } from './reading-budget.ts'

it('finds the document where the package says it is', () => {
  const file = makePackage({
    '_rels/.rels': relationshipsXml({ rId1: ['officeDocument', '/Word/Document2.xml'] }),
    'word/document.xml': '<old/>',
    'word/document2.xml': '<w:document/>',
  })
  expect(file.readXml(file.mainPart)?.name).toBe('w:document')
})

// The link leads to a part that exists, but the type listed for it doesn't have the word main in
// it, so the usual word/document.xml is preferred.
it("doesn't take another part for the document because a damaged list says so", () => {
  const type = 'application/vnd.openxmlformats-officedocument.extended-properties+xml'
  const file = makePackage({
    '[Content_Types].xml': `<Types><Override PartName="/docProps/app.xml" ContentType="${type}"/></Types>`,
    '_rels/.rels': relationshipsXml({ rId1: ['officeDocument', 'docProps/app.xml'] }),
    'docProps/app.xml': '<Properties/>',
    'word/document.xml': '<w:document/>',
  })
  expect(file.mainPart).toBe('word/document.xml')
})

it.each([
  ['sheets', { 'xl/worksheets/sheet1.xml': '<worksheet/>' }, 'xl/workbook.xml'],
  ['slides', { 'ppt/slides/slide1.xml': '<p:sld/>' }, 'ppt/presentation.xml'],
  [
    'a part of the type of documents',
    {
      '[Content_Types].xml':
        '<Types><Override PartName="/book.xml" ContentType="sheet.main+xml"/></Types>',
      'book.xml': '<workbook/>',
    },
    'book.xml',
  ],
])('knows the document by %s when nothing leads to it', (_, parts, expected) => {
  expect(makePackage(parts).mainPart).toBe(expected)
})

it('knows the type of a part in whose name the list of types escapes signs', () => {
  const file = makePackage({
    '[Content_Types].xml': '<Types><Override PartName="/a%20b.xml" ContentType="main"/></Types>',
    '_rels/.rels': relationshipsXml({ rId1: ['officeDocument', 'a%20b.xml'] }),
    'a b.xml': '<w:document/>',
  })
  expect(contentTypeOf(file, file.mainPart)).toBe('main')
})

// All are resolved from word/sub, the folder of the part and not that of its list. The last one
// takes four steps up from a depth of two folders, so it must stop at the root.
it.each([
  ['../media/a.png', 'word/media/a.png'],
  ['/word/media/a.png', 'word/media/a.png'],
  ['..\\media\\a%20b.png', 'word/media/a b.png'],
  ['../../../../word/./x.png', 'word/x.png'],
])('follows the relationship to %s', (target, part) => {
  const file = makePackage({
    'word/document.xml': '<w:document/>',
    'word/sub/_rels/header.xml.rels': relationshipsXml({
      rId1: ['image', target],
      rId2: ['hyperlink', 'https://example.com/../a'],
    }),
  })
  expect([...file.relationshipsOf('word/sub/header.xml')]).toEqual([
    ['rId1', { type: 'image', target: part, external: false }],
    ['rId2', { type: 'hyperlink', target: 'https://example.com/../a', external: true }],
  ])
})

it('reads parts in whatever letter case and with either slash', () => {
  const file = openPackage(zipSync({ 'WORD\\Document.xml': strToU8('<w:document/>') }))
  expect(file.readXml('/word/document.xml')?.name).toBe('w:document')
})

it('opens an archive with something before and after it', () => {
  const archive = packParts({ 'word/document.xml': '<w:document/>' })
  // All places that the archive notes are now 3 too small, and its end record no longer stands at
  // the very end.
  const bytes = Uint8Array.of(1, 2, 3, ...archive, 4, 5, 6)
  expect(openPackage(bytes).readXml('word/document.xml')?.name).toBe('w:document')
})

/** What a program leaves that deletes the first part of an archive, and may write its long end record. */
function withoutFirst(archive: Uint8Array, hasLongEnd: boolean): Uint8Array {
  // The end record has 22 bytes when no comment follows it. They are copied by slice, so changing
  // them leaves the given archive as it was.
  const end = new DataView(archive.slice(-22).buffer)
  const start = end.getUint32(16, true)
  // An entry has 46 fixed bytes before its name. This counts on one without extra fields or a
  // comment, and on an archive that starts where its buffer does.
  const length = 46 + new DataView(archive.buffer).getUint16(start + 28, true)
  const size = end.getUint32(12, true) - length
  end.setUint32(12, size, true)
  end.setUint16(10, 1, true)
  const long = new DataView(new ArrayBuffer(hasLongEnd ? 76 : 0))
  if (hasLongEnd) {
    // This value sends the reader to the long record for the real count.
    end.setUint16(10, 0xffff, true)
    // A record of 56 bytes and its locator of 20 make up the 76. The count, size and places take
    // eight bytes each, whose upper halves stay 0 as in a new buffer.
    long.setUint32(0, 0x06064b50, true)
    long.setUint32(32, 1, true)
    long.setUint32(40, size, true)
    long.setUint32(48, start, true)
    long.setUint32(56, 0x07064b50, true)
    long.setUint32(64, start + size, true)
  }
  // The data of the first part stays in the archive; only its entry in the directory is cut out.
  const parts = [archive.subarray(0, start), archive.subarray(start + length, -22), long, end]
  return joinBytes(
    parts.map(part => (part instanceof DataView ? new Uint8Array(part.buffer) : part)),
  )
}

it.each([false, true])('leaves deleted parts alone, with a long end record: %s', hasLongEnd => {
  const archive = packParts({ 'word/styles.xml': '<old/>', 'word/document.xml': '<w:document/>' })
  const file = openPackage(withoutFirst(archive, hasLongEnd))
  expect(['word/styles.xml', 'word/document.xml'].map(part => file.has(part))).toEqual([
    false,
    true,
  ])
})

it("doesn't bring back deleted parts where another one's header is damaged", () => {
  const archive = packParts({ 'word/styles.xml': '<old/>', 'word/document.xml': '<w:document/>' })
  const name = new TextDecoder('latin1').decode(archive).indexOf('word/document.xml')
  // The document has to be found without its header, but the search must not take up the deleted
  // part, whose own header is still whole.
  const file = openPackage(withoutFirst(archive.fill(0, name - 30, name), false))
  expect(file.has('word/styles.xml')).toBe(false)
  expect(file.readXml('word/document.xml')?.name).toBe('w:document')
})

it('gives nothing for a part that is missing, no XML or larger than any real one', () => {
  const archive = packParts({
    'word/document.xml': '<w:document/>',
    'word/broken.xml': 'styles',
    'word/large.xml': '<w:styles/>',
  })
  const text = new TextDecoder('latin1').decode(archive)
  const view = new DataView(archive.buffer)
  view.setUint32(text.indexOf('word/large.xml') - 30 + 22, 0x7fff_ffff, true)
  view.setUint32(text.lastIndexOf('word/large.xml') - 46 + 24, 0x7fff_ffff, true)
  const file = openPackage(archive)
  expect(
    ['word/none.xml', 'word/broken.xml', 'word/large.xml'].map(part => file.readXml(part)),
  ).toEqual([undefined, undefined, undefined])
  expect(file.readXml('word/document.xml')).toBeDefined()
})

it('counts what a part becomes, whatever it says', () => {
  const name = 'word/document.xml'
  const archive = packParts({ [name]: ' '.repeat(1_000_000) })
  // The only entry of the directory starts before its 46 fixed bytes, the name and the 22 bytes of
  // the end record. Both sizes then say 9 where 1,000,000 bytes come out, twice what the budget
  // allows.
  const listed = archive.length - 22 - 46 - name.length
  for (const place of [22, listed + 24]) new DataView(archive.buffer).setUint32(place, 9, true)
  const budget = new ReadingBudget(undefined, { unpacked: 500_000, text: 1000, elements: 250 })
  openPackage(archive, budget).readBytes(name)
  expect(budget.isSpent).toBe(true)
})

it('reads no more than its budget, however often a part is asked for', () => {
  const budget = new ReadingBudget(undefined, { unpacked: 1000, text: 1000, elements: 250 })
  const file = openPackage(packParts({ 'word/document.xml': '<w:document/>' }), budget)
  // The package doesn't keep the tree that it has read, so the same part uses up some of the
  // budget each time.
  const results = Array.from({ length: 3 }, () => file.readXml('word/document.xml'))
  expect(results[0]).toBeDefined()
  expect(results.at(-1)).toBeUndefined()
  expect(budget.isSpent).toBe(true)
})

// The second one is a whole archive, but no link, name or type in it leads to a document.
it.each([
  ['something else', new Uint8Array(100)],
  ['an archive without a document', packParts({ 'a.txt': 'a' })],
])('refuses %s', (_, bytes) => {
  expect(() => openPackage(bytes)).toThrow()
})
