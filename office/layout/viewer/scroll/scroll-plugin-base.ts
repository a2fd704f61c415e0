import type { BoundingBox } from '#office/drawing/math/bounding-box.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { ScrollOptions } from './scroll-delta.ts'
import { getSelectionRect } from './selection-rect.ts'

/** What works without a scroller: it says where a selection is on the screen. */
export abstract class ScrollPluginBase<Options extends object> extends EditorPlugin<Options> {
  getSelectionRect(
    selection: MultiSelection,
    options: ScrollOptions = {},
  ): BoundingBox | undefined {
    return getSelectionRect(this.pm, selection, options)
  }
}
