declare module 'pdfjs-dist/web/pdf_viewer.mjs' {
  export * from 'pdfjs-dist/types/web/pdf_viewer.component.js'
}

declare module 'pdfjs-dist/build/pdf.worker.mjs'
