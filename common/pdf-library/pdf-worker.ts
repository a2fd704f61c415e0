// In this order: the library uses what the first two add from the start.
import './newer-functions.ts'
import './image-decoder.ts'
import 'pdfjs-dist/build/pdf.worker.mjs'
