/*
 * Draws a picture of 4800 by 3600 points, one bit each, over a whole page, and compares a colour
 * from its upper half with one from its lower half. The data have ones above and zeros below, and
 * each case reads these bits in another way: inverted, by a palette, as a stencil or as
 * differences between rows.
 */
import { PDFHexString, PDFName, type PDFPage } from '@cantoo/pdf-lib'
import { afterAll, expect, it, vi } from 'vitest'
import { makePdf } from '../testing/make-pdf.ts'
import { find, openPdf, viewer } from '../testing/open-pdf.ts'

afterAll(() => viewer.clear())

/** More points than any picture keeps, in bytes of eight */
const [width, height] = [4800, 3600]
/**
 * Eight points share a byte, so a row has 600.
 */
const rowBytes = width / 8

async function pack(bytes: Uint8Array<ArrayBuffer>): Promise<Uint8Array> {
  const packed = new Blob([bytes]).stream().pipeThrough(new CompressionStream('deflate'))
  return new Uint8Array(await new Response(packed).arrayBuffer())
}

/** The upper half has ones. */
const plain = new Uint8Array(rowBytes * height).fill(255, 0, (rowBytes * height) / 2)

/** The same, where each row says how it differs from the one above. */
function asDifferences(): Uint8Array<ArrayBuffer> {
  // Each row begins with one more byte, which names its filter: 601 bytes in all.
  const rows = new Uint8Array((rowBytes + 1) * height)
  // Filter 2 adds to each byte the one above it, modulo 256. Above the first row there are zeros.
  for (let row = 0; row < height; row++) rows[row * (rowBytes + 1)] = 2
  // The first row becomes 255, and the zeros in the rows below repeat it.
  rows.fill(255, 1, rowBytes + 1)
  const middle = (height / 2) * (rowBytes + 1)
  // At row 1800, 255 + 1 overflows to 0, and the zeros after it keep that to the end.
  rows.fill(1, middle + 1, middle + rowBytes + 1)
  return rows
}

function drawOver(page: PDFPage, packed: Uint8Array, look: object): void {
  const { context } = page.doc
  const common = { Subtype: 'Image', Width: width, Height: height, BitsPerComponent: 1 }
  const picture = context.stream(packed, { ...common, Filter: 'FlateDecode', ...look })
  page.node.setXObject(PDFName.of('Large'), context.register(picture))
  // Red is the fill colour that a stencil paints with; the other pictures bring their own.
  const drawing = '1 0 0 rg 612 0 0 792 0 0 cm /Large Do'
  page.node.addContentStream(context.register(context.stream(drawing)))
}

/**
 * Index 0 is blue and index 1 green, so the upper half is green.
 */
const palette = ['Indexed', 'DeviceRGB', 1, PDFHexString.of('0000ff00ff00')]

// A stencil paints where its bits are 0. Its upper half therefore leaves the page white, and the
// lower one is red.
it.each<[name: string, look: object, upper: number[], lower: number[], bytes?: typeof plain]>([
  ['turned', { ColorSpace: 'DeviceGray', Decode: [1, 0] }, [0, 0, 0], [255, 255, 255]],
  ['of a palette', { ColorSpace: palette }, [0, 255, 0], [0, 0, 255]],
  ['that is a stencil', { ImageMask: true }, [255, 255, 255], [255, 0, 0]],
  [
    'of differences',
    {
      ColorSpace: 'DeviceGray',
      DecodeParms: { Predictor: 15, Columns: width, BitsPerComponent: 1 },
    },
    [255, 255, 255],
    [0, 0, 0],
    asDifferences(),
  ],
])('draws a large picture %s', async (_, look, upper, lower, bytes = plain) => {
  const packed = await pack(bytes)
  await openPdf(await makePdf({ pages: [{}], change: ([page]) => drawOver(page!, packed, look) }))
  const colorAt = (share: number) => {
    const canvas = find<HTMLCanvasElement>('canvas')
    const y = Math.round(canvas.height * share)
    return [
      ...canvas
        .getContext('2d')!
        .getImageData(canvas.width / 2, y, 1, 1)
        .data.slice(0, 3),
    ]
  }
  await vi.waitFor(() => expect([colorAt(0.25), colorAt(0.75)]).toEqual([upper, lower]))
})
