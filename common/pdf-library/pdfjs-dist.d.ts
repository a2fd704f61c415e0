// The package has types for its viewer, but not under the name by which the module is imported.
declare module 'pdfjs-dist/web/pdf_viewer.mjs' {
  export * from 'pdfjs-dist/types/web/pdf_viewer.component.js'
}

// It has none for the worker, from which nothing is taken by name.
declare module 'pdfjs-dist/build/pdf.worker.mjs'
