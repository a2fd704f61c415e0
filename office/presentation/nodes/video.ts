import { drawingSpecs } from '#office/drawing/drawing-specs.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { DrawnParts } from '#office/model/rendering/drawn-parts.ts'
import type { RenderSlot, RenderSpec } from '#office/model/rendering/render-spec.ts'
import { svgElementState } from '../floating/floating-state.ts'
import { AbstractImageType } from './abstract-image.ts'
import { strokeAttrs } from './paint-attrs.ts'

const videoAttrs = {
  ...strokeAttrs(false),
  permanent_link: AttrSpec.optional,
  autoplay: AttrSpec.createOptional({ empty_value: true }),
  muted: AttrSpec.createOptional({ empty_value: false }),
  format: AttrSpec.optional,
  youtube_url: AttrSpec.optional,
} satisfies AttrMap

/** Black, until there is a poster. */
const pictureGroups = new DrawnParts('backdrop', 'poster')

export class VideoType extends AbstractImageType {
  get isVideo(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return videoAttrs
  }

  getPosterImageDOM(dom: Element): Element | null {
    const poster = pictureGroups.find(this.getPictureGroupDOM(dom), 'poster')
    return poster?.firstElementChild ?? null
  }

  getActionButtonGroupDOM(dom: Element): Element | null {
    return this.getAdditionDOM(dom)
  }

  getPlayButtonImageDOM(dom: Element): Element | null {
    return this.getActionButtonGroupDOM(dom)?.firstElementChild ?? null
  }

  override renderPicture(node: Node): RenderSpec {
    const { width = 0, height = 0 } = svgElementState(node)
    const groups = pictureGroups.draw({
      backdrop: drawingSpecs.createShapeGroup({ fill: '#000000' }, this.getRawPaths(node)),
      poster: drawingSpecs.createChartGroup('', { width, height }),
    })
    return drawingSpecs.createGroup(...groups)
  }

  /** The button that plays it. */
  override renderAddition(): RenderSlot {
    return ['g', ['image', { preserveAspectRatio: 'none' }]]
  }
}
