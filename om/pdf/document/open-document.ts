import {
  GlobalWorkerOptions,
  getDocument,
  type PDFDocumentLoadingTask,
  PDFWorker,
} from 'pdfjs-dist/legacy/build/pdf.mjs'
import { takeFirstWorker, workerUrl } from './first-worker.ts'

/** Where a file comes from: its address, or its bytes, which the library takes away. */
export type PdfSource = { readonly url: string } | { readonly data: Uint8Array }

/** A document that is being opened, with the worker that parses it. */
export interface OpeningDocument {
  readonly loadingTask: PDFDocumentLoadingTask
  /** Also ends the document that has been opened. */
  destroy(): Promise<void>
}

GlobalWorkerOptions.workerSrc = workerUrl

export async function openDocument(
  source: PdfSource,
  disableRange: boolean,
): Promise<OpeningDocument> {
  // One worker a document: a file that keeps its worker busy for ever holds up no other.
  const port = await takeFirstWorker()
  const worker = port ? new PDFWorker({ port }) : new PDFWorker()
  const loadingTask = getDocument({
    ...source,
    worker,
    disableRange,
    httpHeaders: { 'Cache-Control': 'max-age=0' },
    cMapUrl: besidePage('pdf/cmaps/'),
    cMapPacked: true,
    standardFontDataUrl: besidePage('pdf/fonts/'),
    wasmUrl: besidePage('pdf/wasm/'),
    isEvalSupported: false,
  })
  return {
    loadingTask,
    async destroy() {
      try {
        await loadingTask.destroy()
      } finally {
        worker.destroy()
        port?.terminate()
      }
    },
  }
}

/** In full, because the worker fetches these files, and it lives in another folder. */
function besidePage(folder: string): string {
  return new URL(folder, document.baseURI).href
}
