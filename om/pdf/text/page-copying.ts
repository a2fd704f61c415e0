import { debounce } from 'es-toolkit'
import type { PDFDocumentProxy } from 'pdfjs-dist'
import { mostCopied } from '#common/copying/most-copied.ts'
import { SlowCopy } from '#common/copying/slow-copy.ts'
import { type SelectedEnds, WholeSelection } from '#common/copying/whole-selection.ts'
import { runInSlices } from '#common/waiting/run-in-slices.ts'
import type { DrawnColumn } from '../pages/drawing-queue.ts'
import type { PdfPageBase } from '../pages/pdf-page-base.ts'
import { textWithin } from './selected-text.ts'

interface CopiedText {
  readonly text: string
}

type TextReader = typeof import('./page-text.ts')

/** What is selected of each page's layer, by index; null for all of it, which is read from the file. */
type SelectedParts = ReadonlyMap<number, string | null>

/** ms of rest after a selection before the texts in it are read: people copy no sooner */
const readingDelay = 150

/**
 * Selects and copies beyond the pages near the view, which alone have a layer of text. What lies within one page is
 * left to that layer, once it is there.
 */
export class PageCopying {
  readonly #doc: PDFDocumentProxy
  readonly #column: DrawnColumn
  readonly #selection = new WholeSelection(document, () => this.#findEnds())
  readonly #later = new SlowCopy<CopiedText>()
  /** of whole pages, by index; kept while they are selected */
  readonly #texts = new Map<number, string | Promise<string>>()
  /** what is selected, and read ahead in case somebody copies it */
  #ahead: SelectedParts | null = null
  /** Null until it is loaded. People select and copy as soon as they see the first page, which doesn't wait for it. */
  #reader: TextReader | null = null
  readonly #closing = new AbortController()

  constructor(doc: PDFDocumentProxy, column: DrawnColumn) {
    this.#doc = doc
    this.#column = column
    const { signal } = this.#closing
    const readAhead = debounce(() => void this.#readAhead(), readingDelay, { signal })
    const listen = { signal }
    document.addEventListener('selectstart', event => this.#selection.onSelectStart(event), listen)
    document.addEventListener('selectionchange', () => this.#selection.onSelectionChange(), listen)
    document.addEventListener('selectionchange', readAhead, listen)
    // Before the view begins a selection of its own, and before a layer of text keeps the event to itself.
    const first = { signal, capture: true }
    document.addEventListener('mousedown', event => this.#onMouseDown(event), first)
    document.addEventListener('copy', event => this.#onCopy(event), first)
  }

  /** To be called when other pages are in view. */
  follow(): void {
    this.#selection.follow()
  }

  close(): void {
    this.#closing.abort()
    this.#ahead = null
    this.#later.cancel()
  }

  /** Presses on the bars around the pages select nothing. */
  #onMouseDown(event: MouseEvent): void {
    const isOnPages = (event.target as Element).closest('.orli-om-pdf-view')
    if (isOnPages) this.#selection.onMouseDown(event)
  }

  #findEnds(): SelectedEnds | null {
    const pages = this.#column.getPages()
    if (pages.length === 0 || this.#isLeftToLayer(pages)) return null
    const { start, end } = this.#column.getPageRange(0)
    // The last one in view may still get its text.
    const last = Math.min(end + 1, pages.length - 1)
    return [pages[start]!.getPage(), pages[last]!.getPage()]
  }

  /** A single page that was selected before its text had come stays selected as a whole. */
  #isLeftToLayer(pages: readonly PdfPageBase[]): boolean {
    if (this.#doc.numPages > 1 || this.#selection.getRange()) return false
    // The library ends a text with this element.
    return pages[0]!.getPage().querySelector('.endOfContent') !== null
  }

  #onCopy(event: ClipboardEvent): void {
    this.#later.cancel()
    if (event.defaultPrevented || !event.clipboardData) return
    const content = this.#later.take() ?? this.#copySelection()
    if (!content) return
    event.preventDefault()
    event.stopPropagation()
    if ('text' in content) event.clipboardData.setData('text/plain', content.text)
    else void this.#later.finish(content)
  }

  #copySelection(): CopiedText | AsyncIterator<unknown, CopiedText> | null {
    const parts = this.#findSelected()
    if (!parts) return null
    const reader = this.#reader
    const texts = Array.from(parts, ([index, part]) =>
      part === null ? this.#texts.get(index) : reader?.toPlainText(part),
    )
    return texts.every(text => typeof text === 'string') ? join(texts) : this.#read(parts)
  }

  /** Null for what lies within one page. */
  #findSelected(): SelectedParts | null {
    if (this.#selection.getRange()) {
      return new Map(Array.from({ length: this.#doc.numPages }, (_, index) => [index, null]))
    }
    const selection = document.getSelection()
    const range = selection?.rangeCount ? selection.getRangeAt(0) : null
    if (!range || range.collapsed) return null
    const parts = new Map<number, string | null>()
    for (const [index, page] of this.#column.getPages().entries()) {
      const element = page.getPage()
      if (!range.intersectsNode(element)) continue
      const { startContainer, endContainer } = range
      const isPart = element.contains(startContainer) || element.contains(endContainer)
      parts.set(index, isPart ? textWithin(element, range) : null)
    }
    return parts.size > 1 ? parts : null
  }

  /** Some browsers take a text only while the event of a copy lasts. */
  async #readAhead(): Promise<void> {
    const parts = this.#findSelected()
    for (const index of this.#texts.keys()) if (!parts?.has(index)) this.#texts.delete(index)
    this.#ahead = parts
    if (!parts) return
    await runInSlices(this.#read(parts), () => parts === this.#ahead).catch(() => {
      // Whoever copies it is told.
    })
  }

  async *#read(parts: SelectedParts): AsyncGenerator<undefined, CopiedText> {
    const reader = await import('./page-text.ts')
    this.#reader = reader
    const texts: string[] = []
    let letters = 0
    for (const [index, part] of parts) {
      const text = part === null ? await this.#readPage(index, reader) : reader.toPlainText(part)
      letters += text.length
      if (letters > mostCopied.text) throw new Error('The pages hold more text than can be copied.')
      texts.push(text)
      yield
    }
    return join(texts)
  }

  async #readPage(index: number, { readPlainText }: TextReader): Promise<string> {
    const known = this.#texts.get(index)
    if (known !== undefined) return known
    const reading = readPlainText(this.#doc, index)
    this.#texts.set(index, reading)
    const text = await reading
    if (this.#texts.get(index) === reading) this.#texts.set(index, text)
    return text
  }
}

const join = (texts: readonly string[]): CopiedText => ({
  text: texts.map(text => text.replace(/\n$/, '')).join('\n'),
})
