/*
 * Makes the docx page bar, which is hidden while the password store has a config.
 */
import { createPageBar } from '#om/framework/bars/create-page-bar.tsx'
import { docxStores, useDocxPasswordStore } from './stores.ts'

export const FloatingBar = createPageBar(docxStores, useDocxPasswordStore)
