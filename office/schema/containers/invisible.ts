/*
 * Draws its children into a `div` marked `orli_invisible`, finds such an element again by that
 * mark when DOM is parsed, and reports itself as not printable.
 */
import type { Node } from '#office/model/nodes/node.ts'
import { contentHole, type RenderSpec } from '#office/model/rendering/render-spec.ts'
import { EditableType } from '#office/model/schema/editable-type.ts'
import type { NodeMatcher } from '#office/model/schema/node-type.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'

/** Holds the floating drawings, which layout places on the pages apart from the text. */
export class InvisibleType extends EditableType {
  get isInvisible(): boolean {
    return true
  }

  override get printable(): boolean {
    return false
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    return { 'div[orli_invisible]': null }
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec {
    // The attribute has to match the selector in `matchDOMTag`, or what is drawn here would no
    // longer be recognised.
    return ['div', this.renderAttrs({ orli_invisible: 'true' }, node, options), contentHole]
  }
}
