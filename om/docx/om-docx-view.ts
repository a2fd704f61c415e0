/*
 * The docx variant of the paged document component: it adds the style classes, the zoom store and
 * the way to create the engine.
 */
import type { DocEngineConfig } from '#office/layout/viewer/doc-engine.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import type { ZoomableStore } from '#om/framework/stores/zoomable-store.ts'
import { DocEnginePageComponent } from '#om/office/document-view/doc-engine-page-component.ts'
import { docxStores } from './stores.ts'

export class OMDocxView extends DocEnginePageComponent {
  protected override get viewClass(): string {
    return 'orli-om-odoc-view orli-o-doc-viewer'
  }

  override getZoomableStore(): ZoomableStore {
    return docxStores.useZoomableStore()
  }

  override createDocEngine(config: DocEngineConfig): EditorView {
    // Looked up on the global object at the time of the call, so Vellumra has to be set by then.
    return globalThis.Vellumra.createDocEngine(config)
  }
}
