import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { documentPositionPlugins } from '../indicators/document-position-plugins.ts'
import { DocumentHighlighter } from './document-highlighter.ts'
import { HighlightManager } from './highlight-manager.ts'
import type { StyleMarker } from './markers.ts'

/** What highlights a document, with the plugins that find and mark places. */
export function createHighlightManager(pm: EditorView, styleMarker: StyleMarker): HighlightManager {
  if (!pm.getPlugin('indicator')) {
    pm.initPlugins(documentPositionPlugins, pm.getOption('pluginConfigs'))
  }
  return new HighlightManager(new DocumentHighlighter(pm, styleMarker))
}
