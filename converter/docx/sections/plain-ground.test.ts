/*
 * Runs documents with a filled background through `withPlainGround` and compares the one colour
 * left in `w:background`: that of the picture's larger part, the mean of a gradient's two colours,
 * or the file's own where the picture has no relationship.
 */
import { expect, it } from 'vitest'
import { makePackage, relationshipsXml } from '../../testing/make-package.ts'
import { childElement } from '../../xml/xml-element.ts'
import { withPlainGround } from './plain-ground.ts'

/**
 * The square covers 40 × 40 of 100 × 100 px, so 84 % of the picture stays #204060.
 */
async function picture(): Promise<Uint8Array> {
  const canvas = new OffscreenCanvas(100, 100)
  const pen = canvas.getContext('2d')!
  pen.fillStyle = '#204060'
  pen.fillRect(0, 0, 100, 100)
  pen.fillStyle = '#ffcc00'
  pen.fillRect(30, 30, 40, 40)
  return new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer())
}

// White and #204060 have the mean (255 + 32) / 2 = 143.5 in red, which rounds to 144, or 90 in
// hex.
it.each([
  ['a picture', '<v:fill r:id="p" type="frame"/>', '204060'],
  ['two colours', '<v:fill color2="#204060" type="gradient"/>', '90a0b0'],
  ['a missing picture', '<v:fill r:id="x" type="frame"/>', 'FFFFFF'],
])('gives pages one colour for %s', async (_case, fill, color) => {
  const ground = `<w:background w:color="FFFFFF"><v:background fillcolor="white">${fill}</v:background></w:background>`
  const file = makePackage({
    'word/document.xml': `<w:document>${ground}<w:body/></w:document>`,
    'word/media/a.png': await picture(),
    'word/_rels/document.xml.rels': relationshipsXml({ p: ['image', 'media/a.png'] }),
  })
  const root = await withPlainGround(file.readXml('word/document.xml')!, file)
  expect(childElement(root, 'w:background')?.attributes['w:color']).toBe(color)
})
