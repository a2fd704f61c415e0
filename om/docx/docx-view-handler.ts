/*
 * Ties the shared document handler to docx: it supplies the item type, the password store, the
 * stores for component and pages, and the engine to load.
 */
import type { ComponentStore, PageStore } from '#om/framework/stores/type-stores.ts'
import {
  type DocEngineEntry,
  DocEngineViewHandler,
} from '#om/office/document-view/doc-engine-view-handler.ts'
import { ItemType } from '#om/shell/types/item-type.ts'
import type { ViewContext } from '#om/shell/viewer/view-context.ts'
import type { OMDocxView } from './om-docx-view.ts'
import { docxStores, useDocxPasswordStore } from './stores.ts'

export class DocxViewHandler extends DocEngineViewHandler {
  static override readonly itemType = ItemType.DOCX

  constructor(view: ViewContext) {
    super(view, useDocxPasswordStore)
  }

  override getComponentStore(): ComponentStore<OMDocxView> {
    return docxStores.useComponentStore()
  }

  override getPageStore(): PageStore {
    return docxStores.usePageStore()
  }

  protected override loadEngine(): Promise<DocEngineEntry> {
    // A dynamic import, so the engine is fetched at the first call. Later calls get the same
    // module.
    return import('#office/layout/viewer/document-entry.ts')
  }
}
