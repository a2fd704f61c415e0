/*
 * Shows a presentation's pages by giving the shared page component its style classes, zoom store
 * and engine.
 */
import type { DocEngineConfig } from '#office/layout/viewer/doc-engine.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import type { ZoomableStore } from '#om/framework/stores/zoomable-store.ts'
import { DocEnginePageComponent } from '#om/office/document-view/doc-engine-page-component.ts'
import { pptxStores } from './stores.ts'

export class OMPptxView extends DocEnginePageComponent {
  protected override get viewClass(): string {
    return 'orli-om-oslides-view orli-o-slide-viewer'
  }

  override getZoomableStore(): ZoomableStore {
    return pptxStores.useZoomableStore()
  }

  override createDocEngine(config: DocEngineConfig): EditorView {
    // Looked up on the global object at the time of the call, so the engine has to be loaded
    // before.
    return globalThis.PresentationViewer.createDocEngine(config)
  }
}
