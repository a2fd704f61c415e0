import { AttrSpec } from '../attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '../attrs/attr-values.ts'
import type { Node } from '../nodes/node.ts'
import { RootNode } from '../nodes/root-node.ts'
import type { Slice } from '../nodes/slice.ts'
import { contentHole, type RenderSpec } from '../rendering/render-spec.ts'
import { type NodeClass, NodeType } from './node-type.ts'
import type { RenderOptions } from './render-options.ts'

const rootAttrs: AttrMap = {
  schema: new AttrSpec({ default: 1 }),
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
   * Has attributes that name nodes by their places name the same ones after a change. `after` is the document in which
   * the slice stands between two positions of the one before.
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

  /** What such attributes say of the content between two positions, for the slice that brings it back. */
  placesBetween(_root: RootNode, _from: number, _to: number): AttrValues | undefined {
    return undefined
  }

  override toRenderDOM(_node: Node, _options: RenderOptions): RenderSpec | null {
    return ['div', contentHole]
  }
}
