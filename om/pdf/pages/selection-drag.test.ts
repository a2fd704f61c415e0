import { type PDFDocument, PDFName, type PDFPage, PDFString } from '@cantoo/pdf-lib'
import { afterAll, expect, it, vi } from 'vitest'
import { makePdf } from '../testing/make-pdf.ts'
import { appears, openPdf, viewer } from '../testing/open-pdf.ts'

afterAll(() => viewer.clear())

it('marks the words of a link from where they are pressed, and follows it on a mere click', async () => {
  const change = ([page]: readonly PDFPage[], { context }: PDFDocument) => {
    const URI = PDFString.of('https://example.com/')
    const Rect = [72, 700, 200, 720]
    const link = context.obj({ Type: 'Annot', Subtype: 'Link', Rect, A: { S: 'URI', URI } })
    page!.node.set(PDFName.of('Annots'), context.obj([link]))
  }
  await openPdf(await makePdf({ pages: [{ lines: ['Linked words, others'] }], change }))
  const link = await appears('.linkAnnotation > a')
  const piece = await appears('.textLayer span')
  const layer = piece.closest('.textLayer')!
  const clicked = vi.fn((event: Event) => event.preventDefault())
  link.addEventListener('click', clicked)

  const { left, right, top, height } = piece.getBoundingClientRect()
  const send = (type: string, clientX: number) =>
    link.dispatchEvent(
      new MouseEvent(type, {
        clientX,
        clientY: top + height / 2,
        buttons: 1,
        detail: 1,
        bubbles: true,
      }),
    )
  const press = async (from: number, to: number) => {
    send('mousedown', from)
    // Links let the pointer through once the library has heard of the selection.
    await expect.poll(() => layer.classList.contains('selecting')).toBe(true)
    send('mousemove', to)
    send('mouseup', to)
    send('click', to)
  }
  await press(left + 1, right - 1)
  expect([String(getSelection()), clicked.mock.calls.length]).toEqual(['Linked words, others', 0])
  // Clicks aren't stopped any more in the next task.
  await new Promise(resolve => setTimeout(resolve))
  await press(left + 1, left + 1)
  expect([String(getSelection()), clicked.mock.calls.length]).toEqual(['', 1])
})
