/*
 * Wires the parts together: the manager finds the targets, and the drawer it is given marks them
 * and scrolls, with the slide's layer and the marker's style coming from the viewer.
 */
import type { ViewerPlugin } from '#office/layout/viewer/viewer-plugin.ts'
import { type FindObjectLayer, SlideHighlightDrawer } from './slide-highlight-drawer.ts'
import { SlideHighlightManager } from './slide-highlight-manager.ts'
import { slidePositionPlugins } from './slide-position-plugins.ts'

interface SlideViewer extends ViewerPlugin {
  readonly getFloatingWrapperEl: FindObjectLayer
}

/** What highlights a presentation, with the plugins that find and mark places. */
export function createHighlighter(viewer: SlideViewer): SlideHighlightManager {
  const { pm: view } = viewer
  // The indicator stands for the whole set: a view that has it isn't given these plugins again.
  if (!view.getPlugin('indicator')) {
    view.initPlugins(slidePositionPlugins, view.getOption('pluginConfigs'))
  }
  const drawer = new SlideHighlightDrawer(
    view,
    $pos => viewer.getFloatingWrapperEl($pos),
    (marker, target) => viewer.fillHighlightMarkerStyle(marker, target),
  )
  return new SlideHighlightManager(drawer)
}
