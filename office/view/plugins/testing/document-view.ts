/*
 * Builds small documents out of node JSON and opens them in a view that has the drawing plugins,
 * for tests of those plugins. The node builders only make plain objects. The two openers wrap them
 * in paragraphs, make a document and pass it to openView, and the elements that were drawn are
 * then looked up by selector.
 */
import { DocumentLineBreakerPlugin } from '#office/layout/lines/document-line-breaker-plugin.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { documentOf } from '#office/schema/testing/document-of.ts'
import type { PluginConfigs } from '../../core/plugin-host/plugin-configs.ts'
import { PluginSpec } from '../../core/plugin-host/plugin-spec.ts'
import type { EditorView } from '../../core/view/editor-view.ts'
import { openView } from '../../testing/test-view.ts'
import { DocumentChartPlugin } from '../document-chart.ts'
import { DocumentImagePlugin } from '../document-image.ts'
import { DocumentShapePlugin } from '../document-shape.ts'
import { DocumentTextBoxPlugin } from '../document-text-box.ts'
import { DocumentDrawPlugin } from '../draw.ts'
import { DocumentGeometryPlugin } from '../geometry.ts'
import { ImageLoaderPlugin } from '../image-loader.ts'

const plugins = [
  new PluginSpec(ImageLoaderPlugin),
  new PluginSpec(DocumentDrawPlugin),
  new PluginSpec(DocumentGeometryPlugin),
  new PluginSpec(DocumentImagePlugin, { fallbackImageFill: '#F6F8FA' }),
  new PluginSpec(DocumentChartPlugin),
  new PluginSpec(DocumentShapePlugin),
  new PluginSpec(DocumentTextBoxPlugin),
  new PluginSpec(DocumentLineBreakerPlugin),
]

/** Without pages. Nothing is drawn yet. */
export function openParagraphs(
  contents: readonly (readonly NodeJson[])[],
  pluginConfigs?: PluginConfigs,
) {
  // Each inner array fills one paragraph, so [[a, b], [c]] gives two paragraphs, the first with
  // two nodes.
  const doc = documentOf(...contents.map(content => ({ type: 'paragraph', content })))
  return openView({ doc, plugins, pluginConfigs })
}

/** A drawn document of one paragraph, without pages. */
export function drawParagraph(content: readonly NodeJson[], pluginConfigs?: PluginConfigs) {
  const view = openParagraphs([content], pluginConfigs)
  // Draws at once, so that a caller can look up elements right after the call.
  view.flush()
  return view
}

/**
 * The content goes into a single paragraph in a single text box. Without content the paragraph is
 * still there but empty, which gives tests an empty text box.
 */
export function shape(config: object, ...content: readonly NodeJson[]): NodeJson {
  const paragraph = { type: 'paragraph', content }
  return {
    type: 'shape',
    attrs: { config },
    content: [{ type: 'text_box', attrs: { tIns: 0, bIns: 0 }, content: [paragraph] }],
  }
}

export function picture(config: object): NodeJson {
  return { type: 'picture', attrs: { config } }
}

/**
 * Gives a real array instead of a NodeList, so that callers can map it, and looks only inside this
 * view's content.
 */
export function findAll({ content }: EditorView, selector: string): HTMLElement[] {
  return [...content.querySelectorAll<HTMLElement>(selector)]
}
