/*
 * Creates the docx stores once per module, so that those who import them share the same state.
 */
import { createPasswordDialogStore } from '#om/framework/password/password-store.ts'
import { createTypeStores } from '#om/framework/stores/type-stores.ts'
import { paperZoomConfig } from '#om/framework/stores/zoom-steps.ts'
import type { OMDocxView } from './om-docx-view.ts'

/**
 * The view is imported as a type only, which avoids a cycle at run time.
 */
export const docxStores = createTypeStores<OMDocxView>('docx', paperZoomConfig)

export const useDocxPasswordStore = createPasswordDialogStore('docx-password')
