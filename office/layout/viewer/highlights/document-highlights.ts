import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { documentPositionPlugins } from '../indicators/document-position-plugins.ts'
import { DocumentHighlighter } from './document-highlighter.ts'
import { HighlightManager } from './highlight-manager.ts'
import type { StyleMarker } from './markers.ts'

/** What highlights a document, with the plugins that find and mark places. */
export function createHighlightManager(
  view: EditorView,
  styleMarker: StyleMarker,
): HighlightManager {
  if (!view.getPlugin('indicator')) {
    view.initPlugins(documentPositionPlugins, view.getOption('pluginConfigs'))
  }
  return new HighlightManager(new DocumentHighlighter(view, styleMarker))
}
