import './newer-functions.ts'
import './image-decoder.ts'
import 'pdfjs-dist/build/pdf.worker.mjs'
