/*
 * Connects the shared document handler with presentations: it hands over the password store, the
 * stores for component and pages, and the engine to draw with.
 */
import type { ComponentStore, PageStore } from '#om/framework/stores/type-stores.ts'
import {
  type DocEngineEntry,
  DocEngineViewHandler,
} from '#om/office/document-view/doc-engine-view-handler.ts'
import { ItemType } from '#om/shell/types/item-type.ts'
import type { ViewContext } from '#om/shell/viewer/view-context.ts'
import type { OMPptxView } from './om-pptx-view.ts'
import { pptxStores, usePptxPasswordStore } from './stores.ts'

export class PptxViewHandler extends DocEngineViewHandler {
  static override readonly itemType = ItemType.PPTX

  constructor(view: ViewContext) {
    super(view, usePptxPasswordStore)
  }

  override getComponentStore(): ComponentStore<OMPptxView> {
    return pptxStores.useComponentStore()
  }

  override getPageStore(): PageStore {
    return pptxStores.usePageStore()
  }

  protected override loadEngine(): Promise<DocEngineEntry> {
    // Imported on demand, so the engine's code isn't loaded along with this module; repeated calls
    // get the same module.
    return import('#office/presentation/viewer/presentation-entry.ts')
  }
}
