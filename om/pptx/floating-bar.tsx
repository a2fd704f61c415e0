/*
 * Builds the page bar for presentations from their stores and password store.
 */
import { createPageBar } from '#om/framework/bars/create-page-bar.tsx'
import { pptxStores, usePptxPasswordStore } from './stores.ts'

export const FloatingBar = createPageBar(pptxStores, usePptxPasswordStore)
