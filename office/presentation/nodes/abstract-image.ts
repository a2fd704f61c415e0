/*
 * Splits the body of a drawn element into two groups, one for the picture and one for the line
 * around it. `renderBody` and the two lookup methods share `bodyGroups`, so a group is found again
 * under the name it was drawn with. A subclass supplies its picture by overriding `renderPicture`,
 * which here gives an empty group.
 */
import { drawingSpecs } from '#office/drawing/drawing-specs.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { DrawnParts } from '#office/model/rendering/drawn-parts.ts'
import type { RenderAttrs, RenderSpec } from '#office/model/rendering/render-spec.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import { describedAs } from '#office/schema/objects/description.ts'
import { SvgElementType } from './svg-element.ts'

const bodyGroups = new DrawnParts('picture', 'stroke')

/** A picture, a chart or a video. */
export class AbstractImageType extends SvgElementType {
  get isAbstractImage(): boolean {
    return true
  }

  getPictureGroupDOM(dom: Element): Element | null {
    return bodyGroups.find(this.getBodyGroupDOM(dom), 'picture')
  }

  getStrokeGroupDOM(dom: Element): Element | null {
    return bodyGroups.find(this.getBodyGroupDOM(dom), 'stroke')
  }

  renderPicture(_node: Node): RenderSpec {
    return drawingSpecs.createGroup()
  }

  /**
   * The description is spread last, so it wins over an attribute of the same name from the base
   * class.
   */
  override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
    return { ...super.renderAttrsDom(attrs, node, options), ...describedAs(node) }
  }

  override renderBody(node: Node): RenderSpec {
    const groups = { picture: this.renderPicture(node), stroke: this.renderStroke(node) }
    return drawingSpecs.createGroup(...bodyGroups.draw(groups))
  }
}
