/*
 * Creates the stores that the presentation view, handler and bar share, with the zoom settings for
 * paper.
 */
import { createPasswordDialogStore } from '#om/framework/password/password-store.ts'
import { createTypeStores } from '#om/framework/stores/type-stores.ts'
import { paperZoomConfig } from '#om/framework/stores/zoom-steps.ts'
import type { OMPptxView } from './om-pptx-view.ts'

export const pptxStores = createTypeStores<OMPptxView>('pptx', paperZoomConfig)

/**
 * Kept apart from the others, under its own key.
 */
export const usePptxPasswordStore = createPasswordDialogStore('pptx-password')
