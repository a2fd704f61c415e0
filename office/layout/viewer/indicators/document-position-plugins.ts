import { PluginSpec } from '#office/view/core/plugin-host/plugin-spec.ts'
import { DocumentDomPosPlugin } from '#office/view/plugins/dompos/document-dom-pos-plugin.ts'
import { DocumentIndicatorPlugin } from './document-indicators.ts'

/** For highlights and editors: where positions are on the page, and marks there. */
export const documentPositionPlugins: readonly PluginSpec[] = [
  new PluginSpec(DocumentDomPosPlugin),
  new PluginSpec(DocumentIndicatorPlugin),
]
