/*
 * Reads the same one-letter text in different fonts and compares the whole content as JSON, so
 * everything but the East Asian font has to agree, not just the family. Georgia is the measure for
 * fonts that should be drawn as it.
 */
import { afterAll, expect, it } from 'vitest'
import { readOfficeFile } from '../read-office-file.ts'
import { packParts, relationshipsXml } from '../testing/make-package.ts'
import { forgetFonts } from './forget-fonts.ts'

// The next test file on this page may ask for one of these fonts.
afterAll(forgetFonts)

/** What is drawn, but for letters of East Asia: some devices have a font of their own for them. */
async function readIn(font: string): Promise<string> {
  // House Face 45 passes over its first other name, which is unknown too, and takes Georgia.
  // Trebuchet MS is known, but the zeros in its description mark it as missing where the file was
  // written.
  const file = packParts({
    'word/document.xml': `<w:document><w:body><w:p><w:r><w:rPr><w:rFonts w:ascii="${font}"/><w:sz w:val="20"/></w:rPr><w:t>a</w:t></w:r></w:p></w:body></w:document>`,
    'word/_rels/document.xml.rels': relationshipsXml({ rId1: ['fontTable', 'fontTable.xml'] }),
    'word/fontTable.xml':
      '<w:fonts><w:font w:name="House Face 45"><w:altName w:val="House Face,Georgia"/></w:font><w:font w:name="Verdana"><w:altName w:val="Georgia"/></w:font><w:font w:name="Trebuchet MS"><w:altName w:val="Georgia"/><w:panose1 w:val="00000000000000000000"/></w:font><w:font w:name="House Code"><w:pitch w:val="fixed"/></w:font></w:fonts>',
  })
  const reading = readOfficeFile(file, '', () => {})
  for (;;) {
    const { done, value } = await reading.next()
    if (done) return JSON.stringify(value.payload?.content).replace(/"eastAsia":"[^"]*"/g, '')
  }
}

it('draws a font that nobody knows as the one that its author saw instead, in lines as high', async () => {
  const seen = await readIn('Georgia')
  expect(await readIn('House Face 45')).toEqual(seen)
  // Verdana names Georgia as well, but without a description of zeros it keeps its own letters.
  expect(await readIn('Verdana')).not.toEqual(seen)
})

it('does so for a usual font where the file says that it was missing', async () => {
  expect(await readIn('Trebuchet MS')).toEqual(await readIn('Georgia'))
})

it('draws a font that nobody knows with letters as wide as each other where the file says so', async () => {
  expect(await readIn('House Code')).toContain('"value":"Courier New"')
})
