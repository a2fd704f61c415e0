/*
 * Builds small texts and decks in memory that bring a tiny font along, reads them with
 * `readOfficeFile`, and checks both the faces in the payload and the widths that their families
 * measure. The number given to `tinyFont` is the width that the letter "a" is to have, which tells
 * the file's own font from a substitute. Loaded faces are state shared by the whole worker, so a
 * read also affects what earlier families measure.
 */
import { expect, it } from 'vitest'
import { namedCssFont } from '#common/fonts/css-font.ts'
import type { FileFontFace } from '#common/fonts/file-fonts.ts'
import { loadFileFonts } from '#common/fonts/load-file-fonts.ts'
import { measuringContext } from '#common/measuring-context.ts'
import type { DocumentPayload } from '../document-json.ts'
import { readOfficeFile } from '../read-office-file.ts'
import { packParts, relationshipsXml } from '../testing/make-package.ts'
import { tinyFont } from './testing/tiny-font.ts'

const key = '{01234567-89AB-CDEF-0123-456789ABCDEF}'
const name = 'Own Letters'

function scramble(font: Uint8Array): Uint8Array {
  // These are the bytes of `key` from its last pair of digits to its first: it ends in CDEF, so
  // they begin with 0xef, 0xcd. Both have to change together.
  const bytes = [0xef, 0xcd, 0xab, 0x89, 0x67, 0x45, 0x23, 0x01, 0xef, 0xcd, 0xab, 0x89]
  bytes.push(0x67, 0x45, 0x23, 0x01)
  // XOR undoes itself, so reading with the same key restores the font. The first 32 bytes go
  // through the 16 of the key twice.
  return font.map((byte, at) => (at < 32 ? byte ^ bytes[at % 16]! : byte))
}

/**
 * Without a second font, the bold cut holds the same bytes as the normal one.
 */
function textWith(font: Uint8Array, bold = font): Uint8Array {
  return packParts({
    'word/document.xml': `<w:document><w:body><w:p><w:r><w:rPr><w:rFonts w:ascii="${name}"/></w:rPr><w:t>a</w:t></w:r></w:p></w:body></w:document>`,
    'word/_rels/document.xml.rels': relationshipsXml({ rId1: ['fontTable', 'fontTable.xml'] }),
    'word/fontTable.xml': `<w:fonts><w:font w:name="${name}"><w:embedRegular r:id="rId1" w:fontKey="${key}"/><w:embedBold r:id="rId2" w:fontKey="${key}"/></w:font></w:fonts>`,
    'word/_rels/fontTable.xml.rels': relationshipsXml({
      rId1: ['font', 'fonts/font1.odttf'],
      rId2: ['font', 'fonts/font2.odttf'],
    }),
    'word/fonts/font1.odttf': font,
    'word/fonts/font2.odttf': bold,
  })
}

/** `flags`: 4 says that it is packed, 0x10000000 that all its bytes are masked. */
function deckWith(font: Uint8Array, flags: number): Uint8Array {
  // Only the first 16 bytes are filled, with four little-endian numbers. A font of 1000 bytes
  // gives 1120 and 1000 as the first two.
  const header = new DataView(new ArrayBuffer(120))
  for (const [at, value] of [120 + font.length, font.length, 0x20001, flags].entries()) {
    header.setUint32(4 * at, value, true)
  }
  // Flag 4 changes no bytes here: such a deck merely says that it is packed.
  const bytes = flags & 0x10000000 ? font.map(byte => byte ^ 0x50) : font
  return packParts({
    'ppt/presentation.xml': `<p:presentation><p:sldIdLst><p:sldId r:id="rId1"/></p:sldIdLst><p:sldSz cx="9144000" cy="6858000"/><p:embeddedFontLst><p:embeddedFont><p:font typeface="${name}"/><p:bold r:id="rId2"/></p:embeddedFont></p:embeddedFontLst></p:presentation>`,
    'ppt/_rels/presentation.xml.rels': relationshipsXml({
      rId1: ['slide', 'slides/slide1.xml'],
      rId2: ['font', 'fonts/font1.fntdata'],
    }),
    'ppt/slides/slide1.xml': `<p:sld><p:cSld><p:spTree><p:sp><p:spPr><a:xfrm><a:off x="0" y="0"/><a:ext cx="900000" cy="900000"/></a:xfrm></p:spPr><p:txBody><a:p><a:r><a:rPr b="1"><a:latin typeface="${name}"/></a:rPr><a:t>a</a:t></a:r></a:p></p:txBody></p:sp></p:spTree></p:cSld></p:sld>`,
    'ppt/fonts/font1.fntdata': Uint8Array.from([...new Uint8Array(header.buffer), ...bytes]),
  })
}

/**
 * Steps through the reading until it returns its result, dropping what it yields on the way. The
 * fonts are kept out of `json`, so a family found there is one that the content itself names.
 */
async function read(file: Uint8Array): Promise<{ json: string; fonts: readonly FileFontFace[] }> {
  const reading = readOfficeFile(file, '', () => {})
  for (;;) {
    const { done, value } = await reading.next()
    if (!done) continue
    const { fonts = [], ...payload } = value.payload as DocumentPayload
    return { json: JSON.stringify(payload), fonts }
  }
}

/**
 * At a size of 1000 px, the measured px equal thousandths of the font's size. A family that isn't
 * loaded falls back to another font, with another width.
 */
function widthOf(family: string, look = ''): number {
  const context = measuringContext()!
  context.font = `${look}${namedCssFont(1000, family)}`
  return Math.round(context.measureText('a').width)
}

it.each([
  ['a text', () => textWith(scramble(tinyFont(1500))), ''],
  ['a deck', () => deckWith(tinyFont(1500), 0), 'bold '],
  ['a deck that masks them', () => deckWith(tinyFont(1500), 0x10000000), 'bold '],
])('draws %s in the fonts that it brings along', async (_fact, makeFile, look) => {
  const { json, fonts } = await read(makeFile())
  const [{ family }] = fonts as [FileFontFace]
  expect(json).toContain(`"${family}"`)
  expect(widthOf(family, look)).toBe(1500)
})

it('leaves it to the browser to thicken letters whose bold cut is the normal one once more', async () => {
  // Byte 20 holds the place of the first table in the font's directory, and the weight is 4 bytes
  // into that table. This works as long as `tinyFont` puts its OS/2 table first.
  const bold = tinyFont(1500)
  // Its weight
  new DataView(bold.buffer).setUint16(new DataView(bold.buffer).getUint32(12 + 8) + 4, 700)
  const weightsOf = async (...fonts: [Uint8Array, Uint8Array]) =>
    (await read(textWith(scramble(fonts[0]), scramble(fonts[1])))).fonts.map(({ weight }) => weight)
  // Both cuts say the same of themselves, so the second takes over the weight of the first. With
  // 700 in its table, it counts as a cut of its own.
  expect(await weightsOf(tinyFont(1500), tinyFont(1500))).toEqual(['normal', 'normal'])
  expect(await weightsOf(tinyFont(1500), bold)).toEqual(['normal', 'bold'])
})

it("doesn't mix the fonts of two files that have the same name", async () => {
  const first = await read(textWith(scramble(tinyFont(1500))))
  const family = first.fonts[0]!.family
  const second = await read(textWith(scramble(tinyFont(700))))
  expect(widthOf(second.fonts[0]!.family)).toBe(700)
  // Gone with its file, also from a page that takes it back.
  expect(widthOf(family)).not.toBe(1500)
  // Loading the faces from the payload again is enough to bring the family back, and `remove`
  // takes it away once more.
  const { remove } = await loadFileFonts(first.fonts)
  expect(widthOf(family)).toBe(1500)
  remove()
  expect(widthOf(family)).not.toBe(1500)
})

it.each([
  ['packed', () => deckWith(tinyFont(1500), 4)],
  ['damaged', () => textWith(scramble(tinyFont(1500).subarray(0, 300)))],
  ['no font', () => textWith(new Uint8Array(100))],
])('draws text in the usual font where its own is %s', async (_fact, makeFile) => {
  const { json, fonts } = await read(makeFile())
  expect(fonts).toEqual([])
  expect(json).toContain('"text":"a"')
  expect(json).toContain('"Arial"')
})
