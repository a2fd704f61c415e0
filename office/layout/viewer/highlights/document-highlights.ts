/*
 * Wires up highlighting for one viewer: the drawer marks and scrolls in the viewer's editor view,
 * while the viewer itself styles the markers.
 */
import { documentPositionPlugins } from '../indicators/document-position-plugins.ts'
import type { ViewerPlugin } from '../viewer-plugin.ts'
import { DocumentHighlightDrawer } from './document-highlight-drawer.ts'
import { HighlightManager } from './highlight-manager.ts'

/** What highlights a document, with the plugins that find and mark places. */
export function createHighlighter(viewer: ViewerPlugin): HighlightManager {
  const { pm: view } = viewer
  // The plugins are registered once per view, so a second highlighter reuses them.
  if (!view.getPlugin('indicator')) {
    view.initPlugins(documentPositionPlugins, view.getOption('pluginConfigs'))
  }
  const drawer = new DocumentHighlightDrawer(view, (marker, target) =>
    viewer.fillHighlightMarkerStyle(marker, target),
  )
  return new HighlightManager(drawer)
}
