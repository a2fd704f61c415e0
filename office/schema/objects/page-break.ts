import type { Node } from '#office/model/nodes/node.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'
import { BlockType } from '#office/model/schema/block-types.ts'
import type { NodeMatcher } from '#office/model/schema/node-type.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'

/** Ends the page. Only the edit area holds it. */
export class PageBreakType extends BlockType {
  get isPageBreak(): boolean {
    return true
  }

  get forceJoinBackward(): boolean {
    return true
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    return { 'div[data-orli-page-break]': null }
  }

  override renderBlockStructure(node: Node, options: RenderOptions): RenderSpec {
    return ['div', this.renderAttrs({ 'data-orli-page-break': 'true' }, node, options)]
  }
}
