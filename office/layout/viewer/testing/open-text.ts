import { onTestFinished } from 'vitest'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { type DocEngineConfig, openDocument } from '../doc-engine.ts'
import { documentParts } from '../document-entry.ts'

/**
 * A text on the page, which goes with the test. It names the parts of its engine, as the global one is that for changes
 * as soon as any test has loaded this.
 */
export function openText(config: DocEngineConfig = {}, parts = documentParts): EditorView {
  const view = openDocument(parts, { place: document.body, ...config })
  onTestFinished(() => {
    view.destroy()
    view.wrapper.remove()
  })
  return view
}
