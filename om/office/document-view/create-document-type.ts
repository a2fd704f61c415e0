/*
 * Builds the stores, page component, view handler, item view and late bar through which one engine
 * shows the files of one item type. A call makes one set of stores, and all the parts close over
 * it, so they work on the same state. The handler's `loadEngine` fetches the engine's code; after
 * that the page component can make its view by `createDocEngine`.
 */
import { loadPatiently } from '#common/waiting/load-patiently.ts'
import type { DocEngineConfig } from '#office/layout/viewer/doc-engine.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { createPasswordDialogStore } from '#om/framework/password/password-store.ts'
import {
  type ComponentStore,
  createTypeStores,
  type PageStore,
} from '#om/framework/stores/type-stores.ts'
import { paperZoomConfig } from '#om/framework/stores/zoom-steps.ts'
import type { ZoomableStore } from '#om/framework/stores/zoomable-store.ts'
import { lateComponent } from '#om/shell/components/late-component.ts'
import type { ItemType } from '#om/shell/types/item-type.ts'
import type { ViewContext } from '#om/shell/viewer/view-context.ts'
import { DocEnginePageComponent } from './doc-engine-page-component.ts'
import { DocEngineViewHandler } from './doc-engine-view-handler.ts'
import type { DocumentEngine } from './document-engines.ts'
import { createDocumentItemView } from './document-item-view.tsx'
import type { DocEngineEntry } from './engine-entry.ts'

interface DocumentTypeSettings {
  readonly type: ItemType
  /** the class of the element that holds the pages */
  readonly containerClass: string
  readonly engine: DocumentEngine
}

/** What the module of a type that an engine shows consists of, beside its items. */
export function createDocumentType(settings: DocumentTypeSettings) {
  const { type, containerClass, engine } = settings
  const stores = createTypeStores<DocEnginePageComponent>(type, paperZoomConfig)
  // The type is part of the name, which keeps the password dialogs of two types apart.
  const usePasswordStore = createPasswordDialogStore(`${type}-password`)

  // Each call defines new classes, since they read `engine` and `stores` from this scope:
  // `instanceof` fails between the results of two calls.
  class View extends DocEnginePageComponent {
    protected override get viewClass(): string {
      return engine.viewClass
    }

    override getZoomableStore(): ZoomableStore {
      return stores.useZoomableStore()
    }

    /**
     * Gives the view at once, not a promise, so the engine's code has to be there before.
     */
    override createDocEngine(config: DocEngineConfig): EditorView {
      return engine.createDocEngine(config)
    }
  }

  class ViewHandler extends DocEngineViewHandler {
    static override readonly itemType = type

    constructor(view: ViewContext) {
      super(view, usePasswordStore)
    }

    override getComponentStore(): ComponentStore<DocEnginePageComponent> {
      return stores.useComponentStore()
    }

    override getPageStore(): PageStore {
      return stores.usePageStore()
    }

    protected override loadEngine(): Promise<DocEngineEntry> {
      // Handed over uncalled and without its object: `loadEngine` of an engine can't rely on
      // `this`.
      return loadPatiently(engine.loadEngine)
    }
  }

  const ItemView = createDocumentItemView({ type, stores, usePasswordStore, View, containerClass })

  // Loaded when a page is there: the buttons below it bring much of the component kit along.
  const FloatingBar = lateComponent(async () => {
    const { createPageBar } = await import('#om/framework/bars/create-page-bar.tsx')
    return createPageBar(stores, usePasswordStore)
  })

  return { stores, View, ViewHandler, ItemView, FloatingBar }
}
