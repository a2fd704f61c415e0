import type { PDFDocumentLoadingTask } from 'pdfjs-dist'
import { isMobileDevice } from '#common/browser.ts'
import { getDocument, PDFWorker } from '#common/pdf-library/library.ts'
import { mostPhonePoints } from '#common/pictures/phone-canvas.ts'
import { LimitedCanvasFactory } from '../pages/drawing-limits.ts'
import { arrivalOf } from './file-arrival.ts'
import { LargeFileTransport } from './large-file-transport.ts'
import { createLibraryFiles } from './library-files.ts'
import type { PdfSource } from './request-file.ts'
import { returnWorker, takeWorker } from './workers.ts'

/** A document that is being opened or has been opened, with the worker that parses it. */
export interface OpeningDocument {
  readonly loadingTask: PDFDocumentLoadingTask
  /** Gives the file's length in bytes when all of it has arrived. */
  readonly arrival: Promise<number>
  destroy(): void
}

/** ms that a worker has to let its document go; the next document may be waiting for it */
const closingTime = 500

/**
 * Points of the largest picture that is drawn in its own size; larger ones are drawn smaller. Without it the
 * library tries canvases as large as the pictures, which takes long.
 */
const largestPicture = isMobileDevice ? mostPhonePoints : 10_000 ** 2
const bytesPerPoint = 4

/** The library's level for errors alone: of a broken file it warns ten thousand times, each by a message to the page. */
const errorsAlone = 0

/**
 * Gives null when the file has been closed before a worker was free. `onMissing` hears of it when the texts of some
 * pages can't be drawn for want of a file of the library's own.
 */
export async function openDocument(
  source: PdfSource,
  disableRange: boolean,
  closing: AbortSignal,
  onMissing: () => void,
): Promise<OpeningDocument | null> {
  const port = await takeWorker()
  if (closing.aborted) {
    if (port) returnWorker(port, Promise.resolve(true))
    return null
  }
  // The library's type leaves out what its documentation gives.
  const worker = new PDFWorker({ port: port as null, verbosity: errorsAlone })
  const answer = port && firstMessage(port)
  const range = 'rest' in source ? new LargeFileTransport(source) : undefined
  const fileLength = 'data' in source ? source.data.length : undefined
  const loadingTask = getDocument({
    ...(range ? { range } : source),
    worker,
    disableRange,
    httpHeaders: { 'Cache-Control': 'max-age=0' },
    cMapUrl: besidePage('pdf/cmaps/'),
    cMapPacked: true,
    standardFontDataUrl: besidePage('pdf/fonts/'),
    wasmUrl: besidePage('pdf/wasm/'),
    BinaryDataFactory: createLibraryFiles(onMissing),
    isEvalSupported: false,
    verbosity: errorsAlone,
    CanvasFactory: LimitedCanvasFactory,
    canvasMaxAreaInBytes: bytesPerPoint * largestPicture,
  })
  return {
    loadingTask,
    arrival: arrivalOf(loadingTask, fileLength, range),
    destroy() {
      // Nobody may be waiting for the document any more.
      loadingTask.promise.catch(() => {})
      const isClosed = closesInTime(loadingTask, answer).finally(() => worker.destroy())
      if (port) returnWorker(port, isClosed)
    },
  }
}

function firstMessage(port: Worker): Promise<unknown> {
  return new Promise(resolve => port.addEventListener('message', resolve, { once: true }))
}

/**
 * Waits for the worker's first answer: the library closes nothing before it, and the next document would
 * take the answer for its own.
 */
function closesInTime(
  loadingTask: PDFDocumentLoadingTask,
  answer: Promise<unknown> | null,
): Promise<boolean> {
  return new Promise(resolve => {
    const timer = setTimeout(resolve, closingTime, false)
    Promise.resolve(answer)
      .then(() => loadingTask.destroy())
      .then(
        () => resolve(true),
        () => resolve(false),
      )
      .finally(() => clearTimeout(timer))
  })
}

/** In full: some of these files the worker loads by itself, and it lives in another folder. */
function besidePage(folder: string): string {
  return new URL(folder, document.baseURI).href
}
