import { PresentationLineBreakerPlugin } from '#office/layout/lines/presentation-line-breaker-plugin.ts'
import { ZoomPlugin } from '#office/layout/viewer/zoom-plugin.ts'
import { PluginSpec } from '#office/view/core/plugin-host/plugin-spec.ts'
import { PresentationDrawPlugin } from '#office/view/plugins/draw.ts'
import { FontPlugin } from '#office/view/plugins/font.ts'
import { HiddenRegionPlugin } from '#office/view/plugins/hidden-region.ts'
import { ImageLoaderPlugin } from '#office/view/plugins/image-loader.ts'
import { ListPlugin } from '#office/view/plugins/list.ts'
import { PresentationChartPlugin } from '#office/view/plugins/presentation-chart.ts'
import { PresentationLinePlugin } from '#office/view/plugins/presentation-line.ts'
import { PresentationTextBoxPlugin } from '#office/view/plugins/presentation-text-box.ts'
import { TablePlugin } from '#office/view/plugins/table.ts'
import { GradualTablePlugin } from './gradual-table-plugin.ts'
import { GradualViewPlugin } from './gradual-view-plugin.ts'
import { SlideClonePlugin } from './slide-clone-plugin.ts'
import { SlideCopyPlugin } from './slide-copy-plugin.ts'
import { SlideImagePlugin } from './slide-image-plugin.ts'
import { SlideLinkPlugin } from './slide-link-plugin.ts'
import { SlideScrollPlugin } from './slide-scroll-plugin.ts'
import { SlideViewerPlugin } from './slide-viewer-plugin.ts'
import { SlideWholeSelectionPlugin } from './slide-whole-selection-plugin.ts'

/** Looks like #F6F8FA on white, and lets through what lies below a picture that can't be shown. */
const imageFill = '#00326409'

/** All that a view of slides is made of. Each plugin needs some of those before it. */
export const presentationPlugins: readonly PluginSpec[] = [
  new PluginSpec(HiddenRegionPlugin),
  new PluginSpec(ImageLoaderPlugin),
  new PluginSpec(PresentationDrawPlugin),
  new PluginSpec(GradualViewPlugin),
  new PluginSpec(GradualTablePlugin),
  new PluginSpec(FontPlugin),
  new PluginSpec(SlideLinkPlugin),
  new PluginSpec(ListPlugin),
  new PluginSpec(TablePlugin),
  new PluginSpec(SlideImagePlugin, { loadingImageFill: imageFill, fallbackImageFill: imageFill }),
  new PluginSpec(PresentationChartPlugin),
  new PluginSpec(PresentationTextBoxPlugin),
  new PluginSpec(PresentationLinePlugin),
  new PluginSpec(PresentationLineBreakerPlugin),
  new PluginSpec(SlideScrollPlugin),
  // Up to 1600 %
  new PluginSpec(ZoomPlugin, { defaultLevel: 'fit', maxValue: 16 }),
  new PluginSpec(SlideClonePlugin),
  new PluginSpec(SlideViewerPlugin),
  new PluginSpec(SlideWholeSelectionPlugin),
  new PluginSpec(SlideCopyPlugin),
]
