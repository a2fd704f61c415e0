import type { Node } from '../nodes/node.ts'
import { contentHole, type RenderSpec } from '../rendering/render-spec.ts'
import { NodeType } from './node-type.ts'
import type { RenderOptions } from './render-options.ts'

/** Parts of a document that hold settings or structure, and that nobody types into. */
export class NonEditableType extends NodeType {
  get isNonEditableType(): boolean {
    return true
  }

  override get unbreakable(): boolean {
    return true
  }

  override get allowContentMatchInside(): boolean {
    return false
  }

  override toRenderDOM(node: Node, options: RenderOptions): RenderSpec | null {
    const attrs = this.renderAttrs(null, node, options)
    return this.isLeaf ? ['div', attrs] : ['div', attrs, contentHole]
  }
}
