/*
 * Checks that form fields show their value even when the file carries no drawing of them, and that
 * the value is also in the text layer. Each case builds a one-page PDF with a single field, opens
 * it in the shared viewer, and then looks either at the colours on the page or at the pieces of
 * text.
 */
import { type PDFField, PDFName } from '@cantoo/pdf-lib'
import { afterAll, expect, it, vi } from 'vitest'
import { makePdf } from '../testing/make-pdf.ts'
import { appears, colorAt, find, findAll, openPdf, viewer } from '../testing/open-pdf.ts'

afterAll(() => viewer.clear())

/** Whether the middle of the page has a dark point. */
const hasInk = () =>
  Array.from({ length: 3600 }, (_, at) =>
    colorAt(0.2 + (at % 60) / 100, 0.2 + Math.floor(at / 60) / 100),
  ).some(([red = 255]) => red < 128)

it.each(['text', 'password', 'choice', 'tick', 'no tick'])(
  'draws what a filled field says: %s',
  async kind => {
    const file = await makePdf({
      pages: [{ size: [100, 100] }],
      change([page], document) {
        const form = document.getForm()
        // On a page of 100 this covers 0.2 to 0.8 each way, the square that hasInk samples.
        // Without a border, dark points can come only from the value.
        const place = { x: 20, y: 20, width: 60, height: 60, borderWidth: 0 }
        let field: PDFField
        if (kind === 'text' || kind === 'password') {
          const text = form.createTextField('a')
          text.setText('Text')
          if (kind === 'password') text.enablePassword()
          text.addToPage(page!, place)
          field = text
        } else if (kind === 'choice') {
          const choice = form.createDropdown('a')
          choice.addOptions(['One', 'Two'])
          choice.select('Two')
          choice.addToPage(page!, place)
          field = choice
        } else {
          const box = form.createCheckBox('a')
          box.addToPage(page!, place)
          if (kind === 'tick') box.check()
          field = box
        }
        // AP holds the finished appearance that addToPage has made. With it gone, the viewer has
        // to draw from the field's value.
        for (const widget of field.acroField.getWidgets()) widget.dict.delete(PDFName.of('AP'))
      },
    })
    await openPdf(file)
    await vi.waitFor(() => expect(hasInk()).toBe(kind !== 'no tick'))
  },
)

it.each(['drawn', 'undrawn', 'in boxes'])(
  'has what people wrote in a form as text, in its place: %s',
  async kind => {
    const file = await makePdf({
      pages: [{ size: [300, 300], lines: ['Name'] }],
      change([page], document) {
        const field = document.getForm().createTextField('a')
        field.setText('Anna')
        if (kind === 'in boxes') {
          // The length comes first, because combing divides the field into that many boxes: eight
          // here, four of them filled.
          field.setMaxLength(8)
          field.enableCombing()
        }
        field.addToPage(page!, { x: 72, y: 100, width: 100, height: 20, borderWidth: 0 })
        const [widget] = field.acroField.getWidgets()
        if (kind === 'undrawn') widget!.dict.delete(PDFName.of('AP'))
      },
    })
    await openPdf(file)
    await appears('.textLayer .endOfContent')
    const pieces = findAll('.textLayer span[role]')
    // Also in boxes the value has to be one piece, not one a letter.
    expect(pieces.map(({ textContent }) => textContent)).toEqual(['Name', 'Anna'])
    const page = find('.orli-om-pdf-page').getBoundingClientRect()
    const { left, top, bottom } = pieces[1]!.getBoundingClientRect()
    expect((left - page.left) / page.width).toBeCloseTo(74 / 300, 1)
    // PDF heights count from the bottom: the field's middle is at 100 + 10 = 110, which is 190
    // from the top of a page of 300.
    expect(((top + bottom) / 2 - page.top) / page.height).toBeCloseTo(190 / 300, 1)
  },
)
