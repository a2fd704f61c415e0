// First: the library uses them from the start.
import './newer-functions.ts'
import { GlobalWorkerOptions } from 'pdfjs-dist'
import workerUrl from './pdf-worker.ts?worker&url'

GlobalWorkerOptions.workerSrc = workerUrl

export { getDocument, PDFDataRangeTransport, PDFWorker } from 'pdfjs-dist'
