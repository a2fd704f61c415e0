import { MatrixUtil } from '#office/drawing/math/matrix-util.ts'
import type { PartialTransform } from '#office/drawing/math/transform-record.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import {
  contentHole,
  type RenderAttrs,
  type RenderSpec,
} from '#office/model/rendering/render-spec.ts'
import { addInlineStyle } from '#office/model/schema/add-inline-style.ts'
import type { NodeClass } from '#office/model/schema/node-type.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import { BoxNode } from '../floating/box-nodes.ts'
import { floatingState } from '../floating/floating-state.ts'
import { boxReflectionAttr, reflectionStyle } from './box-reflection.ts'
import { boxShadowAttr, shadowStyle } from './box-shadow.ts'
import { FloatingObjectType, floatingAttrs } from './floating-object.ts'
import { transformAttr } from './transform-attr.ts'

/** Gives a place and a size to the one thing that it holds. */
export class BoxType extends FloatingObjectType {
  get isBox(): boolean {
    return true
  }

  override get Node(): NodeClass {
    return BoxNode
  }

  /** The first child is drawn as SVG. */
  get hasSvgElement(): boolean {
    return true
  }

  get hasShape(): boolean {
    return false
  }

  get hasTextBlock(): boolean {
    return false
  }

  override get connectable(): boolean {
    return true
  }

  /** The whole box may be a link. */
  get supportNodeLink(): boolean {
    return false
  }

  hasNodeLink(node: Node): boolean {
    return this.supportNodeLink && Boolean(node.attrs.orlilink)
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    const { transform, transform_matrix: matrix } = floatingState(node)
    const isLink = options.target === 'viewer' && this.hasNodeLink(node)
    // The size of a mirrored box is negative. It is the matrix that mirrors it.
    const inline_style = {
      ...(isLink && { display: 'block' }),
      width: `${Math.abs(transform?.width ?? 0)}px`,
      height: `${Math.abs(transform?.height ?? 0)}px`,
      'transform-origin': '0px 0px',
      ...(matrix && { transform: MatrixUtil.toMatrixStr(matrix) }),
      ...shadowStyle(node),
      ...reflectionStyle(node),
    }
    return [isLink ? 'a' : 'div', this.renderAttrs({ inline_style }, node, options), contentHole]
  }
}

export const linkedBoxAttrs = {
  ...floatingAttrs,
  orlilink: AttrSpec.optional,
  shadow: boxShadowAttr,
  reflection: boxReflectionAttr,
} satisfies AttrMap

/** A box with text in it, be that in a shape or in a table. */
export class WithTextBoxType extends BoxType {
  get isWithTextBox(): boolean {
    return true
  }

  override get hasTextBlock(): boolean {
    return true
  }
}

/** A shape with text in it: a text box, a placeholder or any other shape. */
export class SimpleTextBoxType extends WithTextBoxType {
  get isSimpleTextBox(): boolean {
    return true
  }

  override get hasShape(): boolean {
    return true
  }

  override get supportNodeLink(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return linkedBoxAttrs
  }
}

const textBoxAttrs = {
  ...linkedBoxAttrs,
  /** The size is that of a box that stores none. */
  transform: transformAttr({ width: 600, height: 70 }),
} satisfies AttrMap

/** Its shape is only the frame of its text (`TextShapeType`). */
export class TextBoxType extends SimpleTextBoxType {
  get isTextBox(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return textBoxAttrs
  }
}

/** Its shape may have any outline (`SlideShapeType`). */
export class ShapeBoxType extends SimpleTextBoxType {
  get isShapeBox(): boolean {
    return true
  }
}

class LinkedBoxType extends BoxType {
  override get supportNodeLink(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return linkedBoxAttrs
  }
}

export class LineBoxType extends LinkedBoxType {
  get isLineBox(): boolean {
    return true
  }

  override get connectable(): boolean {
    return false
  }
}

export const imageBoxAttrs = {
  ...linkedBoxAttrs,
  /** What the picture covers is only made darker, as by a marker pen. */
  darkens: AttrSpec.optional,
} satisfies AttrMap

export class ImageBoxType extends LinkedBoxType {
  get isImageBox(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return imageBoxAttrs
  }

  override renderAttrsDom(attrs: RenderAttrs, node: Node, options: RenderOptions): RenderAttrs {
    const rendered = super.renderAttrsDom(attrs, node, options)
    return node.attrs.darkens ? addInlineStyle(rendered, { 'mix-blend-mode': 'darken' }) : rendered
  }
}

export class ChartBoxType extends LinkedBoxType {
  get isChartBox(): boolean {
    return true
  }
}

export class VideoBoxType extends BoxType {
  get isVideoBox(): boolean {
    return true
  }

  override get groupable(): boolean {
    return false
  }

  /** Of a new video. */
  getDefaultTransform(): PartialTransform {
    return { width: 480, height: 270 }
  }
}
