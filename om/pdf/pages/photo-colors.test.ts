/*
 * Covers a page with a single JPEG that carries a colour profile, opens the file in the viewer and
 * reads a colour back from what is drawn. The picture's dictionary says DeviceRGB, so its samples
 * have to appear as they are; applying the embedded profile would give a redder colour and fail
 * the test.
 */
import { PDFName, type PDFPage } from '@cantoo/pdf-lib'
import { afterAll, expect, it } from 'vitest'
import { makePdf } from '../testing/make-pdf.ts'
import { colorAt, openPdf, viewer } from '../testing/open-pdf.ts'

afterAll(() => viewer.clear())

/** 8 by 8 points of the colour 200, 60, 60, with a profile by which they are redder. */
const photo = [
  '/9j/4AAQSkZJRgABAQAAAQABAAD/4gJESUNDX1BST0ZJTEUAAQEAAAI0AAAAAAIQAABtbnRyUkdCIFhZWiAAAAAAAAAA',
  'AAAAAABhY3NwQVBQTAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA9tYAAQAAAADTLQAAAAAAAAAAAAAAAAAAAAAAAAAA',
  'AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAApkZXNjAAAA/AAAAHxjcHJ0AAABeAAAACh3dHB0AAABoAAAABRi',
  'a3B0AAABtAAAABRyVFJDAAAByAAAAA5nVFJDAAAB2AAAAA5iVFJDAAAB6AAAAA5yWFlaAAAB+AAAABRnWFlaAAACDAAA',
  'ABRiWFlaAAACIAAAABRkZXNjAAAAAAAAACJBcnRpZmV4IFNvZnR3YXJlIEE5OCBJQ0MgUHJvZmlsZSAAAAAAAAAAAAAA',
  'ACJBcnRpZmV4IFNvZnR3YXJlIEE5OCBJQ0MgUHJvZmlsZSAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA',
  'dGV4dAAAAABDb3B5cmlnaHQgQXJ0aWZleCBTb2Z0d2FyZSAyMDE4AFhZWiAAAAAAAADzUQABAAAAARbMWFlaIAAAAAAA',
  'AAAAAAAAAAAAAABjdXJ2AAAAAAAAAAECMwAAY3VydgAAAAAAAAABAjMAAGN1cnYAAAAAAAAAAQIzAABYWVogAAAAAAAA',
  'nBgAAE+lAAAE/FhZWiAAAAAAAAA0jQAAoCwAAA+VWFlaIAAAAAAAACYxAAAQLwAAvpz/2wBDAAIBAQEBAQIBAQECAgIC',
  'AgQDAgICAgUEBAMEBgUGBgYFBgYGBwkIBgcJBwYGCAsICQoKCgoKBggLDAsKDAkKCgr/2wBDAQICAgICAgUDAwUKBwYH',
  'CgoKCgoKCgoKCgoKCgoKCgoKCgoKCgoKCgoKCgoKCgoKCgoKCgoKCgoKCgoKCgoKCgr/wAARCAAIAAgDAREAAhEBAxEB',
  '/8QAFAABAAAAAAAAAAAAAAAAAAAAB//EABQQAQAAAAAAAAAAAAAAAAAAAAD/xAAVAQEBAAAAAAAAAAAAAAAAAAAHCf/E',
  'ABQRAQAAAAAAAAAAAAAAAAAAAAD/2gAMAwEAAhEDEQA/ABcPqMP/2Q==',
].join('')

it('draws a photo in the colours that the file names, whatever profile the photo has', async () => {
  const change = ([page]: readonly PDFPage[]) => {
    const { context } = page!.doc
    // `atob` gives a string with one character per byte, so the character codes are the bytes of
    // the JPEG.
    const bytes = Uint8Array.from(atob(photo), byte => byte.charCodeAt(0))
    const look = { Subtype: 'Image', Width: 8, Height: 8, BitsPerComponent: 8 }
    // With DCTDecode the stream holds the JPEG file as it is, so its bytes go in unchanged.
    const colors = { ColorSpace: 'DeviceRGB', Filter: 'DCTDecode' }
    const picture = context.register(context.stream(bytes, { ...look, ...colors }))
    page!.node.setXObject(PDFName.of('Photo'), picture)
    // An image fills a square of 1 by 1 unit; the matrix stretches it to 612 by 792 points from
    // the lower left corner. The name after the slash has to be the one registered above.
    page!.node.addContentStream(context.register(context.stream('612 0 0 792 0 0 cm /Photo Do')))
  }
  await openPdf(await makePdf({ pages: [{}], change }))
  const isNear = (color: readonly number[]) =>
    [200, 60, 60].every((part, at) => Math.abs(color[at]! - part) <= 2)
  // Asked repeatedly, as the picture may be drawn only after `openPdf` has resolved. JPEG is
  // lossy, so each part may be off by 2: red from 198 to 202, the others from 58 to 62.
  await expect.poll(() => colorAt(0.5, 0.5)).toSatisfy(isNear)
})
