import {
  type PDFDocument,
  PDFName,
  PDFOperator,
  PDFOperatorNames,
  type PDFPage,
  StandardFonts,
} from '@cantoo/pdf-lib'
import { afterAll, expect, it } from 'vitest'
import { makePdf } from '../testing/make-pdf.ts'
import { appears, findAll, openPdf, viewer } from '../testing/open-pdf.ts'

afterAll(() => viewer.clear())

/** Each letter is 6 units wide. `text` is what the file says that the letters mean. */
function draw(page: PDFPage, letters: string, x: number, y: number, text = ''): void {
  const { BeginMarkedContentSequence: begin, EndMarkedContent: end } = PDFOperatorNames
  const code = [...text].map(sign => sign.charCodeAt(0).toString(16).padStart(4, '0')).join('')
  if (text) {
    const properties = `<</ActualText <feff${code}>>>`
    page.pushOperators(PDFOperator.of(begin, [PDFName.of('Span'), properties]))
  }
  page.drawText(letters, { x, y, size: 10 })
  if (text) page.pushOperators(PDFOperator.of(end))
}

it('reads letters as the file says, and its hidden signs as none', async () => {
  const change = ([page]: readonly PDFPage[], document: PDFDocument) => {
    page!.setFont(document.embedStandardFont(StandardFonts.Courier))
    draw(page!, 'ab', 72, 700, 'हि')
    draw(page!, 'c', 84, 700)
    draw(page!, 'extra', 72, 600)
    draw(page!, ' ', 102, 600, '\u00ad')
    draw(page!, 'ord', 102, 600)
    draw(page!, '-', 72, 500, '\u00ad')
  }
  await openPdf(await makePdf({ pages: [{}], change }))
  await appears('.textLayer .endOfContent')
  const text = findAll('.textLayer').map(({ textContent }) => textContent)
  expect(text).toEqual(['हिcextraord-'])
})
