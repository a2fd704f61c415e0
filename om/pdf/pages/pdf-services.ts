import type { PDFDocumentProxy, PDFPageProxy } from 'pdfjs-dist'
import {
  EventBus,
  FindState,
  LinkTarget,
  PDFFindController,
  PDFLinkService,
} from 'pdfjs-dist/web/pdf_viewer.mjs'
import type { SelectedMatch } from '../search/pdf-text-highlighter.ts'
import { readPage } from '../text/page-text.ts'
import type { PdfLinkServiceAdapter } from './link-service-adapter.ts'
import { PageLayers } from './page-layers.ts'

/** What the services tell the column of pages. */
export interface SearchListener {
  /** `isNewMatch` unless only the count has changed. */
  reportMatches(current: number, total: number, isNewMatch: boolean): void
  showMatch(match: SelectedMatch): void
}

/** By the library's names: '' begins a search, and 'again' goes on to another match. */
export type FindType = '' | 'again'

interface MatchReport {
  /** missing in reports of counts alone */
  readonly state?: number
  readonly matchesCount: { readonly current: number; readonly total: number }
}

/**
 * What the library does for one document beside drawing it: search, links, and text to select. Loaded
 * on its own after the first page, which would otherwise wait for it.
 */
export class PdfServices {
  readonly eventBus = new EventBus()
  readonly linkService = new PDFLinkService({
    eventBus: this.eventBus,
    externalLinkTarget: LinkTarget.BLANK,
  })
  #isSearching = false
  readonly findController = new PDFFindController({
    eventBus: this.eventBus,
    linkService: this.linkService,
  })

  constructor(doc: PDFDocumentProxy, viewer: PdfLinkServiceAdapter, listener: SearchListener) {
    const report = ({ state, matchesCount: { current, total } }: MatchReport) => {
      // Told to stop, the library reports the last match once more.
      if (!this.#isSearching || state === FindState.PENDING) return
      listener.reportMatches(current, total, state !== undefined)
    }
    this.eventBus.on('updatefindmatchescount', report)
    this.eventBus.on('updatefindcontrolstate', report)
    this.eventBus.on('orliscrolltoselectedmatch', (match: SelectedMatch) =>
      listener.showMatch(match),
    )
    this.linkService.setViewer(viewer)
    this.findController.setDocument(readableAs(doc))
    this.linkService.setDocument(doc)
  }

  createLayers(page: PDFPageProxy, overlay: HTMLElement, copyable: boolean): PageLayers {
    return new PageLayers(page, overlay, this, copyable)
  }

  /** A text, unlike a list of words, is looked for as one phrase. */
  find(type: FindType, query: string, findPrevious: boolean): void {
    this.#isSearching = true
    const command = { source: this, type, query, findPrevious, highlightAll: true }
    this.eventBus.dispatch('find', command)
  }

  /** Takes the marks away. */
  stopSearch(): void {
    this.#isSearching = false
    this.eventBus.dispatch('findbarclose', { source: this })
  }

  /** Ends also a search that still runs. */
  close(): void {
    this.findController.setDocument(null as never)
  }
}

/** All that the search asks of a document: texts in the order in which the layers have them. */
function readableAs(doc: PDFDocumentProxy): PDFDocumentProxy {
  const searched: Pick<PDFDocumentProxy, 'getPage'> = {
    getPage: async number => {
      const page = await doc.getPage(number)
      const read: Pick<typeof page, 'getTextContent'> = {
        getTextContent: options => readPage(page, options),
      }
      return read as typeof page
    },
  }
  return searched as PDFDocumentProxy
}
