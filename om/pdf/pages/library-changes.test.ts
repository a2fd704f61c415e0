/*
 * Opens small made-up pages, each of which needs one particular behaviour of the PDF library, and
 * looks at the result: mostly colours on the canvas, otherwise elements of the text and annotation
 * layers or the library's list of operations. `pageOf` builds a page of 100 by 100 units from a
 * string of drawing operators, and its `change` adds the fonts, shadings or forms that the string
 * names. As drawing is asynchronous, the tests first wait for a colour or an element, and then
 * check the rest.
 */
import { PDFName, type PDFPage, PDFString } from '@cantoo/pdf-lib'
import { afterAll, expect, it, vi } from 'vitest'
import { getDocument } from '#common/pdf-library/library.ts'
import { makePdf } from '../testing/make-pdf.ts'
import { appears, colorAt, find, openPdf, viewer } from '../testing/open-pdf.ts'

/* The PDF library calls what the viewer adds to it (`tools/pdf-library-changes.mjs`), where no other test would miss that. */

afterAll(() => viewer.clear())

const size = [100, 100] as const
const white = [255, 255, 255]
const red = [255, 0, 0]

const pageOf = (content: string, change?: (page: PDFPage) => void) =>
  makePdf({
    pages: [{ size }],
    // `change` gets the page before the content is added, so a test can also add content of its
    // own, as the Brotli test does with an empty string here.
    change([page], { context }) {
      change?.(page!)
      page!.node.addContentStream(context.register(context.stream(content)))
    },
  })

it('draws no light line between rectangles that share an edge', async () => {
  // The shared edge at 33.37 is meant to fall within a pixel. Where both sides are smoothed there,
  // the white ground shows through.
  await openPdf(await pageOf('1 0 0 rg 0 0 33.37 100 re f 33.37 0 66.63 100 re f'))
  await vi.waitFor(() => expect(colorAt(0.5, 0.5)).toEqual(red))
  // The samples go from 0.3 to 0.399 of the width in steps of a thousandth, and so pass over the
  // edge at 0.3337.
  const colors = Array.from({ length: 100 }, (_, at) => colorAt(0.3 + at / 1000, 0.5))
  expect(new Set(colors.map(String))).toEqual(new Set([String(red)]))
})

it('leaves out a shape that would hold the browser up', async () => {
  // 9000 lines run between the bottom and the top while x grows from 0 to 99.99, so the shape
  // would cover the page with its crossings.
  const zigzag = Array.from({ length: 9000 }, (_, at) => `${at / 90} ${100 * (at % 2)} l`).join(' ')
  await openPdf(await pageOf(`0 0 m ${zigzag} f 1 0 0 rg 0 0 10 100 re f`))
  await vi.waitFor(() => expect(colorAt(0.05, 0.5)).toEqual(red))
  // The shape would be black, the default fill. The red strip was drawn after it, so white here
  // means that the shape was left out and not that it is still to come.
  expect(colorAt(0.5, 0.5)).toEqual(white)
})

it('paints no more triangles of a mesh than cover it a few times', async () => {
  // The leading 0 is the flag by which a corner belongs to a new triangle. Coordinates from 0 to
  // 255 are spread over 0 to 100 by `Decode`.
  const corner = (x: number, y: number, color: readonly number[]) => [0, x, y, ...color]
  const triangle = (color: readonly number[]) =>
    [corner(0, 0, color), corner(255, 0, color), corner(0, 255, color)].flat()
  const triangles = Array.from({ length: 20_000 }, () => triangle(red))
  // The one green triangle comes last and has the same place as the 20,000 red ones. If all were
  // painted, it would lie on top.
  const bytes = Uint8Array.from([...triangles, triangle([0, 255, 0])].flat())
  const addMesh = ({ node, doc: { context } }: PDFPage) => {
    const mesh = context.stream(bytes, {
      ShadingType: 4,
      ColorSpace: 'DeviceRGB',
      BitsPerCoordinate: 8,
      BitsPerComponent: 8,
      BitsPerFlag: 8,
      Decode: [0, 100, 0, 100, 0, 1, 0, 1, 0, 1],
    })
    const shadings = context.obj({ Mesh: context.register(mesh) })
    node.normalizedEntries().Resources.set(PDFName.of('Shading'), shadings)
  }
  await openPdf(await pageOf('/Mesh sh', addMesh))
  // Waits for any paint first, so that a green result fails at the next line and not by running
  // out of time.
  await vi.waitFor(() => expect(colorAt(0.2, 0.8)).not.toEqual(white))
  expect(colorAt(0.2, 0.8)).toEqual(red)
})

it('opens a note at the margin within the page', async () => {
  const addNote = ({ node, doc: { context } }: PDFPage) => {
    const note = {
      Type: 'Annot',
      Subtype: 'Text',
      Rect: [90, 50, 98, 58],
      Contents: PDFString.of('Why?'),
      Open: true,
    }
    node.set(PDFName.of('Annots'), context.obj([note]))
  }
  await openPdf(await pageOf('', addNote))
  const sign = await appears('.textAnnotation')
  sign.click()
  // The note begins at 90 of 100, which is 10% from the right edge. At 11%, the popup ends just
  // left of it instead of running off the page.
  await expect.poll(() => find('.popup')?.parentElement?.style.right).toBe('11%')
})

it('draws the signs of a font that is missing', async () => {
  const addFont = ({ node, doc: { context } }: PDFPage) => {
    const font = { Type: 'Font', Subtype: 'TrueType', BaseFont: 'Wingdings' }
    node.setFontDictionary(PDFName.of('F'), context.register(context.obj(font)))
  }
  // The font has no file and the code no mapping to a character. In Wingdings, `fc` is a tick,
  // which must come out as that sign and not as the letter ü.
  const file = await pageOf('BT /F 10 Tf <fc> Tj ET', addFont)
  const opening = getDocument({ data: await file.arrayBuffer() })
  // Reads the operations without drawing them, since pixels would hardly tell one sign from
  // another.
  const { argsArray } = await (await (await opening.promise).getPage(1)).getOperatorList()
  await opening.destroy()
  expect(JSON.stringify(argsArray)).toContain('"fontChar":"✓"')
})

it('draws text in a monospaced font that is missing in another such font', async () => {
  const addFont = ({ node, doc: { context } }: PDFPage) => {
    // The flag for a fixed pitch is 1, and 34 lacks it. The font must be known as monospaced by
    // something else, such as its name or its 26 equal widths.
    const descriptor = { Type: 'FontDescriptor', FontName: 'Mono821', Flags: 34, MissingWidth: 595 }
    const font = context.obj({
      Type: 'Font',
      Subtype: 'TrueType',
      BaseFont: 'Mono821',
      FirstChar: 65,
      LastChar: 90,
      Widths: new Array(26).fill(602),
      FontDescriptor: descriptor,
    })
    node.setFontDictionary(PDFName.of('F'), context.register(font))
  }
  await openPdf(await pageOf('BT /F 10 Tf (ABC) Tj ET', addFont))
  const text = await appears('.textLayer span')
  expect(text.style.fontFamily).toContain('monospace')
})

it('draws black ink as dark as it is printed', async () => {
  await openPdf(await pageOf('0 0 0 1 k 0 0 50 100 re f 0 0 0 0.5 k 50 0 50 100 re f'))
  // Full black ink gives a very dark grey and not 0, 0, 0; the right half, with 50% ink, gives a
  // middle grey.
  await vi.waitFor(() => expect(colorAt(0.2, 0.5)).toEqual([35, 31, 32]))
  expect(colorAt(0.8, 0.5)).toEqual([147, 149, 152])
})

it('reads what is packed by Brotli, with words of the format', async () => {
  const packed = Uint8Array.from(atob('GxAA+CVfiN5KEmXiitA='), letter => letter.charCodeAt(0))
  const addContent = ({ node, doc: { context } }: PDFPage) => {
    const form = { Type: 'XObject', Subtype: 'Form', BBox: [0, 0, 100, 100] }
    const drawing = context.stream('1 0 0 rg 0 0 100 100 re f', form)
    // The name is a long word so that the packed data can refer to Brotli's built-in dictionary.
    // If it were read wrongly, the form would not be found and the page would stay white.
    node.setXObject(PDFName.of('international'), context.register(drawing))
    // "/international Do"
    const content = context.stream(packed, { Filter: 'BrotliDecode' })
    node.addContentStream(context.register(content))
  }
  await openPdf(await pageOf('', addContent))
  await vi.waitFor(() => expect(colorAt(0.5, 0.5)).toEqual(red))
})
