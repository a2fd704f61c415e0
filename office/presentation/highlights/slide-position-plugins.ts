import { PluginSpec } from '#office/view/core/plugin-host/plugin-spec.ts'
import { PresentationDomPosPlugin } from '#office/view/plugins/dompos/presentation-dom-pos-plugin.ts'
import { SlideIndicatorPlugin } from './slide-indicators.ts'

/** For highlights and editors: where positions are on the slides, and marks there. */
export const slidePositionPlugins: readonly PluginSpec[] = [
  new PluginSpec(PresentationDomPosPlugin),
  new PluginSpec(SlideIndicatorPlugin),
]
