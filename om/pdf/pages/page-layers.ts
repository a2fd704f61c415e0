import type { PDFPageProxy } from 'pdfjs-dist'
import {
  AnnotationLayerBuilder,
  DownloadManager,
  type EventBus,
  type PDFFindController,
  type PDFLinkService,
  TextLayerBuilder,
} from 'pdfjs-dist/web/pdf_viewer.mjs'
import { PdfTextHighlighter } from '../search/pdf-text-highlighter.ts'
import { inReadingOrder } from '../text/page-text.ts'
import { PdfL10n } from './pdf-l10n.ts'
import { inSlices } from './text-in-slices.ts'

/** What marks the matches of a search, and follows links. */
interface LayerServices {
  readonly eventBus: EventBus
  readonly findController: PDFFindController
  readonly linkService: PDFLinkService
}

/** Saves a file attached to a document, whatever its type: this page opens no second document. */
class AttachmentSaver extends DownloadManager {
  override openOrDownloadData(data: Uint8Array, filename: string): boolean {
    this.downloadData(data, filename, '')
    return false
  }
}

const findsMarks = 'orli-om-pdf-finds-marks'

/** What a reviewer says about marked words shows when these are clicked, or is closed again. */
function openNoteOfWords({ currentTarget, target, clientX, clientY }: MouseEvent): void {
  const isOnText = (target as Element).closest('.textLayer')
  if (!isOnText || document.getSelection()?.isCollapsed === false) return
  const { classList } = currentTarget as Element
  // Marks leave the mouse to the words otherwise.
  classList.add(findsMarks)
  const elements = document.elementsFromPoint(clientX, clientY)
  classList.remove(findsMarks)
  const mark = elements.find(element => element.matches('.popupTriggerArea'))
  mark?.dispatchEvent(new MouseEvent('click'))
}

/**
 * Links, notes and fields of a page. The browser lays all of them out at once, and again when the page gets another
 * size.
 */
const mostAnnotations = 4000

/**
 * What lies over the canvas of a page: the library's text layer, for selection and search marks, and
 * its annotation layer, for links. Both are laid out once, in page units.
 */
export class PageLayers {
  /** Fulfilled also when the layers can't be made: the page shows without them. */
  readonly complete: Promise<void>
  readonly #text: TextLayerBuilder
  readonly #annotations: AnnotationLayerBuilder
  #l10n: PdfL10n | null = null
  #isDestroyed = false

  constructor(
    private readonly pdfPage: PDFPageProxy,
    private readonly overlay: HTMLElement,
    services: LayerServices,
    copyable: boolean,
  ) {
    overlay.style.setProperty('--total-scale-factor', String(pdfPage.userUnit))
    overlay.addEventListener('click', openNoteOfWords)
    this.#text = this.#createTextLayer(services, copyable)
    this.#annotations = this.#createAnnotationLayer(services)
    this.complete = this.#render().catch(error => {
      if (this.#isDestroyed) return
      console.warn(`Page ${pdfPage.pageNumber} lacks its text or its links.`, error)
    })
  }

  hasSelection(): boolean {
    return document.getSelection()?.containsNode(this.#text.div, true) ?? false
  }

  destroy(): void {
    this.#isDestroyed = true
    this.#text.cancel()
    this.#text.div.remove()
    this.#annotations.cancel()
    this.#annotations.div?.remove()
    void this.#l10n?.destroy()
  }

  async #render(): Promise<void> {
    const viewport = this.pdfPage.getViewport({ scale: 1 })
    // The library's types ask for pictures to describe, which it does without.
    await this.#text.render({ viewport } as Parameters<TextLayerBuilder['render']>[0])
    await this.#annotations.render({ viewport })
    const layer = this.#annotations.div
    if (this.#isDestroyed || !layer?.firstChild) return
    this.#l10n = new PdfL10n()
    await this.#l10n.translate(layer)
  }

  #createTextLayer(
    { findController, eventBus }: LayerServices,
    copyable: boolean,
  ): TextLayerBuilder {
    const { pdfPage } = this
    const pageIndex = pdfPage.pageNumber - 1
    const highlighter = new PdfTextHighlighter({ findController, eventBus, pageIndex })
    const textSource: Pick<typeof pdfPage, 'streamTextContent'> = {
      streamTextContent: options => inSlices(inReadingOrder(pdfPage.streamTextContent(options))),
    }
    const builder = new TextLayerBuilder({
      // All that the layer asks of its page.
      pdfPage: textSource as typeof pdfPage,
      // The library's own highlighter isn't exported, and its type has private parts.
      highlighter: highlighter as unknown as TextLayerBuilder['highlighter'],
      enablePermissions: !copyable,
    })
    builder.div.classList.add('orli-om-pdf-page-text-layer')
    this.overlay.append(builder.div)
    return builder
  }

  #createAnnotationLayer({ linkService }: LayerServices): AnnotationLayerBuilder {
    const { pdfPage } = this
    const annotationSource: Pick<typeof pdfPage, 'view' | 'getAnnotations'> = {
      view: pdfPage.view,
      getAnnotations: async options =>
        (await pdfPage.getAnnotations(options)).slice(0, mostAnnotations),
    }
    return new AnnotationLayerBuilder({
      // All that the layer asks of its page.
      pdfPage: annotationSource as typeof pdfPage,
      linkService,
      downloadManager: new AttachmentSaver(),
      imageResourcesPath: './pdf/images/',
      renderForms: false,
      onAppend: (layer: HTMLElement) => {
        layer.classList.add('orli-om-pdf-page-annotation-layer')
        this.overlay.append(layer)
      },
    })
  }
}
