import { onTestFinished } from 'vitest'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { type DocEngineConfig, openDocument } from '../doc-engine.ts'
import { documentParts } from '../document-entry.ts'

/**
 * A text on the page, which goes with the test. It is opened as viewers do, unless other parts are given: the engine that
 * apps find by its name may be one for changes, as soon as any test of the page has loaded that.
 */
export function openText(config: DocEngineConfig = {}, parts = documentParts): EditorView {
  const view = openDocument(parts, { place: document.body, ...config })
  onTestFinished(() => {
    view.destroy()
    view.wrapper.remove()
  })
  return view
}
