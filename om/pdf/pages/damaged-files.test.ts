/*
 * Makes small PDFs, breaks each in one way, and checks what the viewer still shows of them.
 * `makePdf` takes a `change` callback that damages the structure before the file is written; the
 * cut file is shortened afterwards instead. Files that can be shown go through `openPdf`, and the
 * others through `showPdf` and a wait for the state `FAIL`. The drawing tests poll the colour in
 * the middle, as the page may be drawn later.
 */
import { PDFName, PDFNumber, PDFRef } from '@cantoo/pdf-lib'
import { afterAll, describe, expect, it, vi } from 'vitest'
import { ItemState } from '#om/shell/types/item-state.ts'
import { makePdf } from '../testing/make-pdf.ts'
import { colorAt, findAll, openPdf, showPdf, stateIs, viewer } from '../testing/open-pdf.ts'

afterAll(() => viewer.clear())

const size = [100, 100] as const
const blue = [0, 0, 255]

it('shows the pages beside one that is missing', async () => {
  const file = await makePdf({
    pages: ['First', 'Last'].map(line => ({ size, lines: [line] })),
    change(_, { catalog }) {
      // No object 999 is made here, so the reference between the two good pages leads nowhere.
      // `Count` has to become 3 as well, to agree with the list.
      catalog.Pages().Kids().insert(1, PDFRef.of(999))
      catalog.Pages().set(PDFName.of('Count'), PDFNumber.of(3))
    },
  })
  await openPdf(file)
  const areBlank = findAll('.orli-om-pdf-page').map(page => page.classList.contains('blank-page'))
  expect(areBlank).toEqual([false, true, false])
})

describe('a file whose end is cut off', () => {
  async function makeCut(password?: string): Promise<File> {
    const pages = ['First', 'Last'].map(line => ({ size, lines: [line] }))
    const whole = await makePdf({ pages, ...(password && { password }) })
    // The last match is the start of the cross-reference table. The cut takes the table and the
    // trailer after it, so the pages have to be found without them.
    const end = (await whole.text()).lastIndexOf('xref\n0')
    return new File([whole.slice(0, end)], 'cut.pdf', { type: whole.type })
  }

  it('shows its pages', async () => {
    await openPdf(await makeCut())
    expect(findAll('.orli-om-pdf-page')).toHaveLength(2)
  })

  // The trailer is also where a PDF names its encryption, so it is lost with the end of the file.
  it('has no preview where it is encrypted', async () => {
    showPdf(await makeCut('secret'))
    await stateIs(ItemState.FAIL)
  })
})

it('says that there is no preview of a file without pages', async () => {
  const file = await makePdf({
    pages: [{}],
    change(_, { catalog }) {
      catalog.Pages().Kids().remove(0)
      catalog.Pages().set(PDFName.of('Count'), PDFNumber.of(0))
    },
  })
  showPdf(file)
  await stateIs(ItemState.FAIL)
})

it('draws a page as far as its packed data goes', async () => {
  // The blue rectangle comes first and 50 harmless line widths follow, so the cut falls on those
  // and not on the rectangle.
  const drawing = `0 0 1 rg 0 0 100 100 re f ${Array.from({ length: 50 }, (_, x) => `${x} w`).join(' ')}`
  const packed = new Blob([drawing]).stream().pipeThrough(new CompressionStream('deflate'))
  const bytes = new Uint8Array(await new Response(packed).arrayBuffer())
  const file = await makePdf({
    pages: [{ size }],
    change([page], { context }) {
      // Of the nine bytes, the last four are the checksum of the format; the other five are packed
      // data.
      const cut = context.stream(bytes.slice(0, -9), { Filter: 'FlateDecode' })
      page!.node.addContentStream(context.register(cut))
    },
  })
  await openPdf(file)
  await vi.waitFor(() => expect(colorAt(0.5, 0.5)).toEqual(blue))
})

it('draws a picture that lacks its last rows', async () => {
  const file = await makePdf({
    pages: [{ size }],
    change([page], { context }) {
      const look = { Subtype: 'Image', Width: 9, Height: 9, BitsPerComponent: 8 }
      // 243 samples would be needed and 183 are there: 61 points, which is six full rows of nine
      // and seven points of the next. The middle point is the 41st, so it has its colour.
      const samples = Uint8Array.from({ length: 3 * 81 - 60 }, (_, at) => blue[at % 3]!)
      const picture = context.stream(samples, { ...look, ColorSpace: 'DeviceRGB' })
      page!.node.setXObject(PDFName.of('Short'), context.register(picture))
      const drawing = context.stream('100 0 0 100 0 0 cm /Short Do')
      page!.node.addContentStream(context.register(drawing))
    },
  })
  await openPdf(file)
  await vi.waitFor(() => expect(colorAt(0.5, 0.5)).toEqual(blue))
})
