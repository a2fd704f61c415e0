import { documentPositionPlugins } from '../indicators/document-position-plugins.ts'
import type { ViewerPlugin } from '../viewer-plugin.ts'
import { DocumentHighlighter } from './document-highlighter.ts'
import { HighlightManager } from './highlight-manager.ts'

/** What highlights a document, with the plugins that find and mark places. */
export function createHighlighter(viewer: ViewerPlugin): HighlightManager {
  const { pm: view } = viewer
  if (!view.getPlugin('indicator')) {
    view.initPlugins(documentPositionPlugins, view.getOption('pluginConfigs'))
  }
  const highlighter = new DocumentHighlighter(view, (marker, target) =>
    viewer.fillHighlightMarkerStyle(marker, target),
  )
  return new HighlightManager(highlighter)
}
