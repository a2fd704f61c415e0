/*
 * Runs a real mouse over a link that lies on a line of text, and checks after clicks and after a
 * drag both what is selected and how many clicks the link got.
 */
import { type PDFDocument, PDFName, type PDFPage, PDFString } from '@cantoo/pdf-lib'
import { afterAll, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { makePdf } from '../testing/make-pdf.ts'
import { appears, openPdf, viewer } from '../testing/open-pdf.ts'

afterAll(() => viewer.clear())

it('marks the words of a link from where they are pressed, and follows it on a mere click', async () => {
  const change = ([page]: readonly PDFPage[], { context }: PDFDocument) => {
    const URI = PDFString.of('https://example.com/')
    // Corners in points, counted from the bottom of the page: 128 wide and 20 high.
    const Rect = [72, 700, 200, 720]
    const link = context.obj({ Type: 'Annot', Subtype: 'Link', Rect, A: { S: 'URI', URI } })
    page!.node.set(PDFName.of('Annots'), context.obj([link]))
  }
  await openPdf(await makePdf({ pages: [{ lines: ['Linked words, others'] }], change }))
  const link = await appears('.linkAnnotation > a')
  const { width, height } = (await appears('.textLayer span')).getBoundingClientRect()
  // Counts the clicks and keeps the browser from opening the address.
  const clicked = vi.fn((event: Event) => event.preventDefault())
  link.addEventListener('click', clicked)
  const y = link.getBoundingClientRect().height - height / 2

  // As long as people press, and once more in the same place.
  for (const delay of [0, 200, 200]) await userEvent.click(link, { delay })
  expect([String(getSelection()), clicked.mock.calls.length]).toEqual(['', 3])
  await userEvent.dragAndDrop(link, link, {
    sourcePosition: { x: 1, y },
    targetPosition: { x: width - 1, y },
  })
  // Still 3: the drag has marked the line without a click reaching the link.
  expect([String(getSelection()), clicked.mock.calls.length]).toEqual(['Linked words, others', 3])
})
