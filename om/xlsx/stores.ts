import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import { createPasswordDialogStore } from '#om/framework/password/password-store.ts'
import { createTypeStores } from '#om/framework/stores/type-stores.ts'
import { paperZoomConfig } from '#om/framework/stores/zoom-steps.ts'
import '#om/shell/stores/pinia.ts'
import type { OMXlsxContent } from './om-xlsx-content.ts'

/** Below a tenth a view would hold thousands of rows that nobody could read. */
const minRatio = 0.1

export const xlsxStores = createTypeStores<OMXlsxContent>('xlsx', { ...paperZoomConfig, minRatio })

export const useXlsxPasswordStore = createPasswordDialogStore('xlsx-password')

/** Set while the shown workbook lacks something that couldn't be loaded. */
export const useMissingPartsStore = defineStore('xlsx-missing-parts', () => ({
  /** Opens the file anew. */
  tryAgain: shallowRef<(() => void) | null>(null),
}))
