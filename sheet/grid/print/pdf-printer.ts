import type { CellForeDesc } from '../../cell/cell-fore-desc.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { UIBridge } from '../../model/workbook/ui-bridge.ts'
import { CanvasDrawer } from '../../paint/canvas-drawer.ts'
import type { SheetBound } from '../../paint/render-types.ts'
import type { DrawingSurface } from '../../paint/sharp-canvas.ts'
import { toPdfText } from './pdf-text.ts'
import { lineWidth } from './print-layout.ts'
import type { PrintOptions } from './print-options.ts'
import { type PageContent, SheetPrinter } from './sheet-printer.ts'

/** What the caller writes the PDF with. It knows the fonts "roboto", "c", "j", "k", "arabic" and "thai". */
export interface PdfObject extends DrawingSurface {
  /** What is drawn from now on goes there. */
  addPage(): void
}

export interface PdfPrintOptions extends PrintOptions {
  /** px around the cells, which `width` and `height` leave out */
  readonly margin?: number
}

class PdfCellDrawer extends CanvasDrawer {
  override drawCellText(fore: CellForeDesc, clip: SheetBound, textBound: SheetBound): void {
    const { text } = fore
    if (!text) return
    fore.text = toPdfText(text, fore.font, this.context)
    super.drawCellText(fore, clip, textBound)
    fore.text = text
  }
}

/** Draws a sheet into a PDF, one page after the other. */
export class PdfPrinter extends SheetPrinter<PdfPrintOptions> {
  readonly pdf: PdfObject

  constructor(sheet: Sheet, pdf: PdfObject, options: PdfPrintOptions, uiBridge: UIBridge) {
    super(sheet, options, uiBridge)
    this.pdf = pdf
  }

  protected override printPage(content: PageContent): void {
    const { sheet, layout, pdf } = this
    const { margin = 0 } = this.options
    const { rows, cols, fitRatio } = content
    const size = layout.sizeOf({
      from: { row: rows[0]!, col: cols[0]! },
      to: { row: rows.at(-1)!, col: cols.at(-1)! },
    })
    const width = Math.min(pdf.width - 2 * margin, size.width * fitRatio)
    const height = Math.min(pdf.height - 2 * margin, size.height * fitRatio)
    pdf.addPage()
    const context = pdf.getContext('2d')!
    context.save()
    context.beginPath()
    context.rect(sheet.isRtl() ? pdf.width - margin - width : margin, margin, width, height)
    context.clip()
    const drawer = new PdfCellDrawer(pdf, { scale: fitRatio, rtl: sheet.isRtl() })
    this.drawPage(drawer, content, lineWidth + margin / fitRatio)
    context.restore()
  }
}
