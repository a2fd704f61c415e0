import { AttrSpec } from '../attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '../attrs/attr-values.ts'
import type { Node } from '../nodes/node.ts'
import { RootNode } from '../nodes/root-node.ts'
import type { Slice } from '../nodes/slice.ts'
import { contentHole, type RenderSpec } from '../rendering/render-spec.ts'
import { type NodeClass, NodeType } from './node-type.ts'
import type { RenderOptions } from './render-options.ts'

const rootAttrs: AttrMap = {
  /** the version of the schema that the document was made for; `Schema.transformSpec` puts the schema's own in place of 1 */
  schema: new AttrSpec({ default: 1 }),
  /** "document" or "presentation", by which older documents find their migration */
  type: new AttrSpec({ default: '' }),
}

/** The type "doc" of every schema: the whole document. */
export class RootType extends NodeType {
  static getSelfPropertyName(): string {
    return 'RootType'
  }

  override get attrs(): AttrMap {
    return rootAttrs
  }

  override get unbreakable(): boolean {
    return true
  }

  override get Node(): NodeClass {
    return RootNode
  }

  /** CSS properties of text that nothing else styles. */
  createDefaultContentStyles(): Readonly<Record<string, unknown>> {
    return {}
  }

  /**
   * Some attributes refer to nodes by position, such as sections of pages, which begin at a block. Once the slice has
   * replaced what was between `from` and `to`, this gives the new document with such attributes moved along.
   */
  keepPlaces(
    _before: RootNode,
    after: RootNode,
    _from: number,
    _to: number,
    _slice: Slice,
  ): RootNode {
    return after
  }

  /** What such attributes say about a range that is deleted. The slice that undoes the deletion takes it along. */
  placesBetween(_root: RootNode, _from: number, _to: number): AttrValues | undefined {
    return undefined
  }

  override toRenderDOM(_node: Node, _options: RenderOptions): RenderSpec | null {
    return ['div', contentHole]
  }
}
