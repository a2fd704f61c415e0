import { inheritFonts } from '#office/text/measuring/measurement-frame.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { GridPlugin } from '../grid-plugin.ts'
import type { PdfObject, PdfPrintOptions } from './pdf-printer.ts'
import type { PrintOptions } from './print-options.ts'
import { printOwnFrame } from './print-own-frame.ts'
import type { SheetPrinter } from './sheet-printer.ts'

export type PrintRangeKind = 'all_sheet' | 'selection' | 'current_sheet'

/** Without a range all that the sheet shows. */
interface PrintEntry {
  readonly sheetId: string
  readonly range?: SheetRange | undefined
}

interface FrameOptions {
  readonly printRange: PrintRangeKind
  readonly orientation: 'landscape' | 'portrait'
}

/** Makes pages of sheets: in the frame of a host, which then prints it, or in one of its own. */
export class PrintPlugin extends GridPlugin {
  static override readonly pluginName = 'orliPrint'

  readonly #closing = new AbortController()

  override initHook(): void {
    this.hot.addHook('beforeHotDestroy', () => this.#closing.abort())
  }

  /** Ends early, with whatever pages there are, when the workbook is closed. */
  async renderToIframe(
    frame: HTMLIFrameElement,
    title: string,
    options: PrintOptions,
    { printRange, orientation }: FrameOptions,
  ): Promise<void> {
    const page = frame.contentDocument!
    shareFonts(page)
    const wrapper = page.createElement('div')
    // Laid out once at the end, not anew with each page.
    wrapper.hidden = true
    page.body.append(wrapper)
    await this.printSheets(wrapper, this.analyzePrintRange(printRange), options)
    wrapper.hidden = false
    const style = page.createElement('style')
    style.textContent = `@page { size: ${orientation}; }`
    page.head.append(style)
    page.title = title
    // Every page ends with a page break, which would add an empty one behind the last.
    const last = wrapper.lastElementChild as HTMLElement | null
    if (last) last.style.breakAfter = 'avoid'
  }

  /** Never rejects: the page has to go on after a printing that failed. */
  async execPrint(
    title: string,
    options: PrintOptions,
    frameOptions: FrameOptions,
    onDone?: () => void,
  ): Promise<void> {
    try {
      await printOwnFrame(title, async frame => {
        await inheritFonts(frame.contentDocument!)
        await this.renderToIframe(frame, title, options, frameOptions)
      })
    } catch (error) {
      console.warn('The sheets could not be printed.', error)
    }
    onDone?.()
  }

  async printSheets(
    wrapper: HTMLElement,
    entries: readonly PrintEntry[],
    options: PrintOptions,
  ): Promise<void> {
    await this.#print(entries, async sheet => {
      const { DomPrinter } = await import('./dom-printer.ts')
      return new DomPrinter(sheet, wrapper, options, this.hot.getUIBridge())
    })
  }

  async printPdfs(pdf: PdfObject, kind: PrintRangeKind, options: PdfPrintOptions): Promise<void> {
    await this.#print(this.analyzePrintRange(kind), async sheet => {
      const { PdfPrinter } = await import('./pdf-printer.ts')
      return new PdfPrinter(sheet, pdf, options, this.hot.getUIBridge())
    })
  }

  /** Hidden sheets are among all sheets. Where nothing is selected, the selection is the whole sheet. */
  analyzePrintRange(kind: PrintRangeKind): PrintEntry[] {
    if (kind === 'all_sheet') {
      return (this.getWorkbook()?.getOrder() ?? []).map(sheetId => ({ sheetId }))
    }
    const sheetId = this.getSheet()?.sheetId
    if (sheetId === undefined) return []
    const selected = kind === 'selection' ? this.hot.getSelectedRange() : null
    return [{ sheetId, range: selected?.clone().normalize() }]
  }

  async #print(
    entries: readonly PrintEntry[],
    createPrinter: (sheet: Sheet) => Promise<SheetPrinter>,
  ): Promise<void> {
    const bridge = this.getDataBridge()
    if (!bridge) return
    const { signal } = this.#closing
    for await (const [sheet, { range }] of bridge.iteratePrintSheet(entries)) {
      if (signal.aborted) return
      const printer = await createPrinter(sheet)
      await printer.print(signal, range)
    }
  }
}

/** Texts were measured in the fonts that scripts gave to this page. */
function shareFonts(page: Document): void {
  for (const font of document.fonts) {
    try {
      page.fonts.add(font)
    } catch {
      // Those of style sheets belong to their page.
    }
  }
}
