import { drawingSpecs } from '#office/drawing/drawing-specs.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderSlot, RenderSpec } from '#office/model/rendering/render-spec.ts'
import { svgElementState } from '../floating/floating-state.ts'
import { AbstractImageType } from './abstract-image.ts'
import { strokeAttrs } from './paint-attrs.ts'

const videoAttrs = {
  ...strokeAttrs(false),
  // These are kept for editors. Nothing here plays videos.
  permanent_link: AttrSpec.optional,
  autoplay: AttrSpec.createOptional({ empty_value: true }),
  muted: AttrSpec.createOptional({ empty_value: false }),
  format: AttrSpec.optional,
  youtube_url: AttrSpec.optional,
} satisfies AttrMap

export class VideoType extends AbstractImageType {
  get isVideo(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return videoAttrs
  }

  getActionButtonGroupDOM(dom: Element): Element | null {
    return this.getAdditionDOM(dom)
  }

  /** Black, until there is a poster. */
  override renderPicture(node: Node): RenderSpec {
    const { width = 0, height = 0 } = svgElementState(node)
    const backdrop = drawingSpecs.createShapeGroup({ fill: '#000000' }, this.getRawPaths(node))
    // An empty picture, as charts have it until they are drawn.
    const poster = drawingSpecs.createChartGroup('', { width, height })
    return drawingSpecs.createGroup(backdrop, poster)
  }

  /** A place for the button that plays it. Nothing here fills it in. */
  override renderAddition(): RenderSlot {
    return ['g', ['image', { preserveAspectRatio: 'none' }]]
  }
}
