/*
 * Reads small packages made in memory to their end and checks what becomes of fonts that need the
 * rarer figures: which names stay in the content, which rows `fontRows` hands on, and how wide
 * text is then measured. What one test loads stays in place for those after it, so only the first
 * can see the figures arrive.
 */
import { expect, it } from 'vitest'
import { namedCssFont } from '#common/fonts/css-font.ts'
import { fitFont } from '#common/fonts/fitted-fonts.ts'
import { measuringContext } from '#common/measuring-context.ts'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import type { DocumentPayload } from '../document-json.ts'
import { readOfficeFile } from '../read-office-file.ts'
import { packParts, relationshipsXml } from '../testing/make-package.ts'

/**
 * The payload is what the generator returns, not one of its yields, and `for await` would drop it,
 * so the steps are taken by hand.
 */
async function readAll(file: Uint8Array): Promise<DocumentPayload> {
  const reading = readOfficeFile(file, '', () => {})
  for (;;) {
    const { done, value } = await reading.next()
    if (done) return value.payload as DocumentPayload
  }
}

/**
 * Only ratios of two such widths are compared, so the 100 px cancel out.
 */
function widthIn(font: string): number {
  const context = measuringContext()!
  context.font = namedCssFont(100, font)
  return context.measureText('the people in the town').width
}

// The figures load once for all files, so the order of these matters.
itInTestFonts('looks up a rarer font that a slide has, and tells the page of it', async () => {
  const slide = (font: string) =>
    `<p:sld><p:cSld><p:spTree><p:sp><p:spPr><a:xfrm><a:off x="0" y="0"/><a:ext cx="900000" cy="900000"/></a:xfrm></p:spPr><p:txBody><a:p><a:r><a:rPr><a:latin typeface="${font}"/></a:rPr><a:t>a</a:t></a:r></a:p></p:txBody></p:sp></p:spTree></p:cSld></p:sld>`
  const { content, fontRows } = await readAll(
    packParts({
      'ppt/presentation.xml':
        '<p:presentation><p:sldIdLst><p:sldId r:id="rId1"/><p:sldId r:id="rId2"/></p:sldIdLst><p:sldSz cx="9144000" cy="6858000"/></p:presentation>',
      'ppt/_rels/presentation.xml.rels': relationshipsXml({
        rId1: ['slide', 'slides/slide1.xml'],
        rId2: ['slide', 'slides/slide2.xml'],
      }),
      'ppt/slides/slide1.xml': slide('Arial'),
      'ppt/slides/slide2.xml': slide('Perpetua'),
    }),
  )
  expect(JSON.stringify(content)).toContain('"Perpetua"')
  // One row alone: Arial on the first slide adds none.
  expect(fontRows).toEqual([expect.stringMatching(/^\s*perpetua:/)])
  expect(fitFont('Perpetua')).toBe(true)
  // One digit allows a difference below 0.05, so 0.86 would pass and 0.96 would not.
  expect(widthIn('Perpetua') / widthIn('Times New Roman')).toBeCloseTo(0.9, 1)
})

it('shows an icon of a missing font as a sign', async () => {
  const run = '<w:r><w:rPr><w:rFonts w:ascii="FontAwesome"/></w:rPr><w:t>\uf095</w:t></w:r>'
  const { content } = await readAll(
    packParts({
      'word/document.xml': `<w:document><w:body><w:p>${run}</w:p></w:body></w:document>`,
    }),
  )
  expect(JSON.stringify(content)).toContain('"text":"📞"')
})

it('does so for texts, and leaves fonts alone that nobody knows', async () => {
  const run = (font: string) =>
    `<w:r><w:rPr><w:rFonts w:ascii="${font}"/></w:rPr><w:t>a</w:t></w:r>`
  const { content, fontRows } = await readAll(
    packParts({
      'word/document.xml': `<w:document><w:body><w:p>${run('Papyrus')}${run('Nowhere')}</w:p></w:body></w:document>`,
    }),
  )
  expect(fontRows?.some(row => row.includes('papyrus'))).toBe(true)
  const json = JSON.stringify(content)
  expect(json).toContain('"Papyrus"')
  // Unlike Papyrus, a name without any figures doesn't get into the content at all.
  expect(json).not.toContain('Nowhere')
  // Web editors offer it.
  expect(fitFont('Lobster')).toBe(true)
  expect(widthIn('Lobster') / widthIn('Arial')).toBeLessThan(0.9)
})

it('tells the page of the fonts of cells, and of no earlier file, in letters that ask for no rules of other scripts', async () => {
  // The sheet has no cells, so the row can only come from the fonts of the styles. The name there
  // is in full-width letters and katakana, while the pattern takes nothing but printable ASCII,
  // from the space to the tilde. The second reading must give the same single row, although the
  // figures are loaded by then.
  const workbook = packParts({
    'xl/workbook.xml':
      '<s:workbook><s:sheets><s:sheet name="a" r:id="rId1"/></s:sheets></s:workbook>',
    'xl/_rels/workbook.xml.rels': relationshipsXml({
      rId1: ['worksheet', 'sheet1.xml'],
      rId2: ['styles', 'styles.xml'],
    }),
    'xl/sheet1.xml': '<s:worksheet><s:sheetData/></s:worksheet>',
    'xl/styles.xml':
      '<s:styleSheet><s:fonts><s:font><s:name val="ＭＳ Ｐゴシック"/></s:font></s:fonts></s:styleSheet>',
  })
  // Also when the file is opened once more
  for (const { fontRows } of [await readAll(workbook), await readAll(workbook)])
    expect(fontRows).toEqual([expect.stringMatching(/^ms pgothic[ -~]+$/)])
})
