/*
 * Binds the shared page bar to the stores for PDF files.
 */
import { createPageBar } from '#om/framework/bars/create-page-bar.tsx'
import { pdfStores, usePdfPasswordStore } from './stores.ts'

export const FloatingBar = createPageBar(pdfStores, usePdfPasswordStore)
