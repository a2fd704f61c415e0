import { degrees, PDFDocument, type PDFPage, StandardFonts } from '@cantoo/pdf-lib'

export interface TestPage {
  /** page units; 612 by 792 unless given */
  readonly size?: readonly [width: number, height: number]
  /** lines of text from the top */
  readonly lines?: readonly string[]
  /** degrees clockwise */
  readonly rotation?: number
}

interface TestPdf {
  readonly pages: readonly TestPage[]
  /** opens the file; without one it is open to all */
  readonly password?: string
  /** for what the pages alone can't say */
  readonly change?: (pages: readonly PDFPage[], document: PDFDocument) => void
}

/** For tests: a PDF file with the given pages. */
export async function makePdf({ pages, password, change }: TestPdf): Promise<File> {
  const document = await PDFDocument.create()
  const font = await document.embedFont(StandardFonts.Helvetica)
  for (const { size: [width, height] = [612, 792], lines = [], rotation = 0 } of pages) {
    const page = document.addPage([width, height])
    page.setRotation(degrees(rotation))
    lines.forEach((line, index) => {
      page.drawText(line, { x: 72, y: height - 84 - 16 * index, size: 12, font })
    })
  }
  change?.(document.getPages(), document)
  if (password) document.encrypt({ userPassword: password, ownerPassword: `${password}!` })
  const bytes = new Uint8Array(
    await document.save({ useObjectStreams: false, updateFieldAppearances: false }),
  )
  return new File([bytes], 'test.pdf', { type: 'application/pdf' })
}
