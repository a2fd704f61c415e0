/*
 * Checks that annotations without an appearance of their own still get drawn, and that text notes
 * get a picture. Each case puts one annotation on a small page, opens it, and reads colours at a
 * point or the address of an image.
 */
import { type PDFDocument, type PDFPage, PDFString } from '@cantoo/pdf-lib'
import { afterAll, expect, it } from 'vitest'
import { makePdf } from '../testing/make-pdf.ts'
import { appears, colorAt, openPdf, viewer } from '../testing/open-pdf.ts'

afterAll(() => viewer.clear())

const text = { Subtype: 'FreeText', Contents: PDFString.of('a') }
/**
 * The stroke covers heights 48 to 52, so a dark point at 0.4 from the top can only belong to an
 * arrowhead.
 */
const line = { Subtype: 'Line', L: [10, 50, 90, 50], BS: { W: 4 } }

it.each<[string, object, [x: number, y: number]]>([
  ['the edge of a circle', { Subtype: 'Circle' }, [0.5, 0.1]],
  [
    'the last side of a polygon',
    { Subtype: 'Polygon', Vertices: [10, 10, 90, 10, 50, 90], BS: { W: 4 } },
    [0.3, 0.5],
  ],
  ['an arrow at the end of a line', { ...line, LE: ['None', 'ClosedArrow'], IC: [0] }, [0.65, 0.4]],
  ['an arrow at its beginning', { ...line, LE: ['ClosedArrow', 'None'], IC: [0] }, [0.35, 0.4]],
  ['the ground of a text', text, [0.5, 0.5]],
  ['the frame of a text', { ...text, C: [1] }, [0.5, 0.1]],
  ['the frame of a stamp', { Subtype: 'Stamp', Name: 'Approved' }, [0.5, 0.14]],
])('draws %s, though the file has no drawing of it', async (_, note, [x, y]) => {
  const file = await makePdf({
    pages: [{ size: [100, 100] }],
    change([page], { context }) {
      // The note is spread last, so its own colour replaces the black default: C: [1] makes the
      // ground white and leaves only the frame dark.
      const about = { Type: 'Annot', Rect: [10, 10, 90, 90], F: 4, C: [0], ...note }
      page!.node.addAnnot(context.register(context.obj(about)))
    },
  })
  await openPdf(file)
  const darkest = () => {
    // Looks up to 3 points above and below, since a thin edge needn't lie exactly on the given
    // spot.
    const near = [-0.03, -0.02, -0.01, 0, 0.01, 0.02, 0.03]
    return Math.min(...near.map(up => colorAt(x, y + up)[0] ?? 255))
  }
  await expect.poll(darkest).toBeLessThan(128)
})

// A name without a picture falls back to the plain note, and must not end up in the image's
// address.
it.each([
  ['Comment', 'comment'],
  ['../Star', 'note'],
])('has a picture for a note named %s', async (name, picture) => {
  const note = { Type: 'Annot', Subtype: 'Text', Rect: [10, 10, 30, 30], F: 4, Name: name }
  const change = ([page]: readonly PDFPage[], { context }: PDFDocument) =>
    page!.node.addAnnot(context.register(context.obj(note)))
  await openPdf(await makePdf({ pages: [{}], change }))
  const image = await appears('.textAnnotation img')
  expect(image.getAttribute('src')).toContain(`/annotation-${picture}.svg`)
})
