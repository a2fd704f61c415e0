import type { DocEngineConfig } from '#office/layout/viewer/doc-engine.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import type { DocEngineEntry } from './engine-entry.ts'

/** How an engine is had, and what it draws into. */
export interface DocumentEngine {
  readonly loadEngine: () => Promise<DocEngineEntry>
  /** Called once the engine is loaded. */
  readonly createDocEngine: (config: DocEngineConfig) => EditorView
  /** the classes of the element that the engine draws into */
  readonly viewClass: string
}

/** The engines publish themselves under names of their own, for apps that embed them as well. */
export const documentEngines = {
  docx: {
    loadEngine: () => import('#office/layout/viewer/document-entry.ts'),
    createDocEngine: config => globalThis.Vellumra.createDocEngine(config),
    viewClass: 'om-page-column orli-om-odoc-view orli-o-doc-viewer',
  },
  pptx: {
    loadEngine: () => import('#office/presentation/viewer/presentation-entry.ts'),
    createDocEngine: config => globalThis.PresentationViewer.createDocEngine(config),
    viewClass: 'om-page-column orli-om-oslides-view orli-o-slide-viewer',
  },
} satisfies Record<string, DocumentEngine>
