import { PluginSpec } from '#office/view/core/plugin-host/plugin-spec.ts'
import { DocumentChartPlugin } from '#office/view/plugins/document-chart.ts'
import { DocumentImagePlugin } from '#office/view/plugins/document-image.ts'
import { DocumentLinePlugin } from '#office/view/plugins/document-line.ts'
import { DocumentLinkPlugin } from '#office/view/plugins/document-link.ts'
import { DocumentShapePlugin } from '#office/view/plugins/document-shape.ts'
import { DocumentTextBoxPlugin } from '#office/view/plugins/document-text-box.ts'
import { DocumentDrawPlugin } from '#office/view/plugins/draw.ts'
import { FontPlugin } from '#office/view/plugins/font.ts'
import { DocumentGeometryPlugin } from '#office/view/plugins/geometry.ts'
import { HiddenRegionPlugin } from '#office/view/plugins/hidden-region.ts'
import { ImageLoaderPlugin } from '#office/view/plugins/image-loader.ts'
import { ListPlugin } from '#office/view/plugins/list.ts'
import { DocumentTablePlugin } from '#office/view/plugins/table.ts'
import { DocumentLineBreakerPlugin } from '../lines/document-line-breaker-plugin.ts'
import { PaginatorPlugin } from '../pagination/paginator-plugin.ts'
import { DocumentCopyPlugin } from './copying/document-copy-plugin.ts'
import { DocumentWholeSelectionPlugin } from './copying/document-whole-selection-plugin.ts'
import { DocumentPageViewerPlugin } from './document-page-viewer-plugin.ts'
import { FloatingPlugin } from './floating-plugin.ts'
import { LineNumbersPlugin } from './line-numbers-plugin.ts'
import { RestingPagesPlugin } from './resting-pages-plugin.ts'
import { DocumentScrollPlugin } from './scroll/scroll-plugin.ts'
import { ViewerPageDecoratorPlugin } from './viewer-page-decorator-plugin.ts'
import { WatermarkPlugin } from './watermark/watermark-plugin.ts'
import { ZoomPlugin } from './zoom-plugin.ts'

/** where pictures are still loading, or can't be had */
const missingImageFill = '#F6F8FA'

/** All that a view of a document's pages is made of. Each plugin needs some of those before it. */
export const documentPlugins: readonly PluginSpec[] = [
  new PluginSpec(HiddenRegionPlugin),
  new PluginSpec(ImageLoaderPlugin),
  new PluginSpec(DocumentDrawPlugin),
  new PluginSpec(FontPlugin),
  new PluginSpec(DocumentLinkPlugin),
  new PluginSpec(ListPlugin),
  new PluginSpec(DocumentTablePlugin),
  new PluginSpec(DocumentGeometryPlugin),
  new PluginSpec(DocumentImagePlugin, {
    loadingImageFill: missingImageFill,
    fallbackImageFill: missingImageFill,
  }),
  new PluginSpec(DocumentChartPlugin),
  new PluginSpec(DocumentShapePlugin),
  new PluginSpec(DocumentTextBoxPlugin),
  new PluginSpec(DocumentLinePlugin),
  new PluginSpec(DocumentLineBreakerPlugin),
  new PluginSpec(PaginatorPlugin),
  new PluginSpec(FloatingPlugin),
  new PluginSpec(WatermarkPlugin),
  new PluginSpec(DocumentScrollPlugin),
  new PluginSpec(ZoomPlugin),
  new PluginSpec(ViewerPageDecoratorPlugin),
  new PluginSpec(DocumentPageViewerPlugin),
  new PluginSpec(LineNumbersPlugin),
  new PluginSpec(RestingPagesPlugin),
  new PluginSpec(DocumentWholeSelectionPlugin),
  new PluginSpec(DocumentCopyPlugin),
]
