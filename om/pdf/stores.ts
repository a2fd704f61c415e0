/*
 * Creates the stores that the PDF code shares: those for its component, with the zoom steps for
 * paper, and the one for the password dialog.
 */
import { createPasswordDialogStore } from '#om/framework/password/password-store.ts'
import { createTypeStores } from '#om/framework/stores/type-stores.ts'
import { paperZoomConfig } from '#om/framework/stores/zoom-steps.ts'
import type { OMPdfContent } from './pages/om-pdf-content.ts'

export const pdfStores = createTypeStores<OMPdfContent>('pdf', paperZoomConfig)

export const usePdfPasswordStore = createPasswordDialogStore('pdf-password')
