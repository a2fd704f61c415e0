import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'
import { BlockType } from '#office/model/schema/block-types.ts'
import type { NodeMatcher } from '#office/model/schema/node-type.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'

export const breakAttrs = {
  /** It only ends the column: the text goes on in the next one, if the page has another. */
  endsColumn: AttrSpec.createOptional({ empty_value: false, normalizer: 'boolean' }),
} satisfies AttrMap

/** Ends the page. Only the edit area holds it. */
export class PageBreakType extends BlockType {
  get isPageBreak(): boolean {
    return true
  }

  /** For editors; nothing here reads it. */
  get forceJoinBackward(): boolean {
    return true
  }

  override get attrs(): AttrMap {
    return { ...super.attrs, ...breakAttrs }
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    return { 'div[data-orli-page-break]': null }
  }

  override renderBlockStructure(node: Node, options: RenderOptions): RenderSpec {
    return ['div', this.renderAttrs({ 'data-orli-page-break': 'true' }, node, options)]
  }
}
