/*
 * Draws a block container as a `nav` with fixed padding and reports the same padding to the
 * layout. The four getters, the text rectangle and the CSS all read one constant, so measured and
 * drawn positions agree as long as none of them gets numbers of its own.
 */
import type { Node } from '#office/model/nodes/node.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import { addInlineStyle } from '#office/model/schema/add-inline-style.ts'
import { ContainerBlockType } from '#office/model/schema/block-types.ts'
import type { TextRectInfo } from '#office/model/schema/editable-type.ts'
import type { NodeMatcher } from '#office/model/schema/node-type.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'

/** px */
const padding = { left: 8, right: 12, top: 8, bottom: 8 }

/** A table of contents, selected and deleted as a whole. */
export class NavigationType extends ContainerBlockType {
  get isNavigation(): boolean {
    return true
  }

  override get unbreakable(): boolean {
    return true
  }

  get selectionExtendable(): boolean {
    return true
  }

  override get deleteWhenEmpty(): boolean {
    return true
  }

  override getLeftPaddingWidth(): number {
    return padding.left
  }

  override getRightPaddingWidth(): number {
    return padding.right
  }

  override getTopPaddingHeight(): number {
    return padding.top
  }

  override getBottomPaddingHeight(): number {
    return padding.bottom
  }

  /**
   * Narrows the rectangle of the base type by the padding at both sides: a left of 0 and a width
   * of 600 become 8 and 580. The width isn't kept from going below 0.
   */
  override getTextRectInfo(node: Node): TextRectInfo {
    const { left, width } = super.getTextRectInfo(node)
    return { left: left + padding.left, width: width - padding.left - padding.right }
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    return { nav: null }
  }

  override renderBlockStructure(node: Node, options: RenderOptions): RenderSpec {
    const { left, right, top, bottom } = padding
    // CSS counts clockwise from the top, which gives `8px 12px 8px 8px`.
    const style = { padding: `${top}px ${right}px ${bottom}px ${left}px` }
    return ['nav', addInlineStyle(this.renderAttrs(null, node, options), style), contentHole]
  }
}
