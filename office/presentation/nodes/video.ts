import { drawingSpecs } from '#office/drawing/drawing-specs.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'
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

export class VideoType extends AbstractImageType {
  get isVideo(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return videoAttrs
  }

  getPosterImageDOM(dom: Element): Element | null {
    return this.getBodyGroupDOM(dom)?.children[0]?.children[1]?.children[0] ?? null
  }

  getActionButtonGroupDOM(dom: Element): Element | null {
    return this.getSvgDOM(dom)?.children[3] ?? null
  }

  getPlayButtonImageDOM(dom: Element): Element | null {
    return this.getActionButtonGroupDOM(dom)?.children[0] ?? null
  }

  override renderBody(node: Node): RenderSpec {
    const { width = 0, height = 0 } = svgElementState(node)
    const backdrop = { fill: '#000000' }
    return drawingSpecs.createGroup(
      drawingSpecs.createGroup(
        drawingSpecs.createShapeGroup(backdrop, this.getRawPaths(node)),
        drawingSpecs.createChartGroup('', { width, height }),
      ),
      this.renderStroke(node),
    )
  }

  override renderSvg(node: Node): RenderSpec {
    const { width = 0, height = 0 } = svgElementState(node)
    return drawingSpecs.createSvg(
      width,
      height,
      drawingSpecs.createGroup(),
      this.renderBody(node),
      this.renderTrigger(node),
      ['g', ['image', { preserveAspectRatio: 'none' }]],
    )
  }
}
