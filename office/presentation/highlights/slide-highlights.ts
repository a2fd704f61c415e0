import type { StyleMarker } from '#office/layout/viewer/highlights/markers.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import { SlideHighlightManager } from './slide-highlight-manager.ts'
import { type FindObjectLayer, SlideHighlighter } from './slide-highlighter.ts'
import { slidePositionPlugins } from './slide-position-plugins.ts'

/** What highlights a presentation, with the plugins that find and mark places. */
export function createSlideHighlights(
  view: EditorView,
  findLayer: FindObjectLayer,
  styleMarker: StyleMarker,
): SlideHighlightManager {
  if (!view.getPlugin('indicator')) {
    view.initPlugins(slidePositionPlugins, view.getOption('pluginConfigs'))
  }
  return new SlideHighlightManager(new SlideHighlighter(view, findLayer, styleMarker))
}
