/*
 * Keeps the data and the look of a chart and draws the group that its picture belongs in. What
 * `renderPicture` returns becomes the picture part of the body that the base class draws. The
 * lookups go the same way back: first the picture group, then its first child element.
 */
import { createDefaultData, ensureData } from '#office/drawing/chart/chart-data.ts'
import { drawingSpecs } from '#office/drawing/drawing-specs.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'
import { description } from '#office/schema/objects/description.ts'
import { svgElementState } from '../floating/floating-state.ts'
import { AbstractImageType } from './abstract-image.ts'
import { strokeAttrs } from './paint-attrs.ts'

export const chartAttrs = {
  ...strokeAttrs(false),
  /** the first row and column hold labels */
  data: AttrSpec.create({ default: createDefaultData, normalizer: ensureData }),
  /** what the chart looks like, as `ChartNodeModel` reads it */
  config: AttrSpec.optional,
  alt: description,
} satisfies AttrMap

export class SlideChartType extends AbstractImageType {
  get isChart(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return chartAttrs
  }

  getImageGroupDOM(dom: Element): Element | null {
    return this.getPictureGroupDOM(dom)
  }

  /**
   * Gives null in two cases: the picture group isn't found, or it has no child element yet.
   */
  getImageDOM(dom: Element): Element | null {
    return this.getImageGroupDOM(dom)?.firstElementChild ?? null
  }

  /** The picture of the chart is drawn later. */
  override renderPicture(node: Node): RenderSpec {
    // The size is that of the element's state, and 0 by 0 as long as the state holds none.
    const { width = 0, height = 0 } = svgElementState(node)
    return drawingSpecs.createChartGroup('', { width, height })
  }
}
