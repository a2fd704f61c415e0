import './newer-functions.ts'
import 'pdfjs-dist/build/pdf.worker.mjs'
