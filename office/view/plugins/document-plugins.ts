import { PluginSpec } from '../core/plugin-host/plugin-spec.ts'
import { DocumentChartPlugin } from './chart.ts'
import chartInvalidIcon from './chart-invalid.svg?inline'
import { DocumentDrawPlugin } from './draw.ts'
import { FontPlugin } from './font.ts'
import { DocumentGeometryPlugin } from './geometry.ts'
import { HiddenRegionPlugin } from './hidden-region.ts'
import { DocumentImagePlugin } from './image.ts'
import { ImageLoaderPlugin } from './image-loader.ts'
import { DocumentLinkPlugin } from './link.ts'
import { ListPlugin } from './list.ts'
import { DocumentShapePlugin } from './shape.ts'
import { DocumentTablePlugin } from './table.ts'
import { DocumentTextBoxPlugin } from './text-box.ts'

/** Shown in place of a picture, while it loads and when there is none. */
export const imageFills = { loadingImageFill: '#F6F8FA', fallbackImageFill: '#F6F8FA' }

/** Part of the code, not a file beside it: a canvas that drew a file of its own refuses to give a picture. */
export const emptyChartIcon = {
  emptyImageUrl: chartInvalidIcon,
  emptyImageSize: { width: 144, height: 144 },
}

/** What draws the content of a document, in the order in which the plugins need each other. */
export const documentPlugins: readonly PluginSpec[] = [
  new PluginSpec(HiddenRegionPlugin),
  new PluginSpec(ImageLoaderPlugin),
  new PluginSpec(DocumentDrawPlugin),
  new PluginSpec(FontPlugin),
  new PluginSpec(DocumentLinkPlugin),
  new PluginSpec(ListPlugin),
  new PluginSpec(DocumentTablePlugin),
  new PluginSpec(DocumentGeometryPlugin),
  new PluginSpec(DocumentImagePlugin, imageFills),
  new PluginSpec(DocumentChartPlugin, emptyChartIcon),
  new PluginSpec(DocumentShapePlugin),
  new PluginSpec(DocumentTextBoxPlugin),
]
