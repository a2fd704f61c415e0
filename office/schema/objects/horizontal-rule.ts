import type { Node } from '#office/model/nodes/node.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'
import { addInlineStyle } from '#office/model/schema/add-inline-style.ts'
import { BlockType } from '#office/model/schema/block-types.ts'
import type { NodeMatcher } from '#office/model/schema/node-type.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'

/** px above and below the line */
const padding = 6
/** px, of the upper and the lower border, which make the line */
const border = 1

/** A line from side to side between two paragraphs. */
export class HorizontalRuleType extends BlockType {
  get isHorizontalRule(): boolean {
    return true
  }

  /** For editors; nothing here reads it. */
  get forceJoinBackward(): boolean {
    return true
  }

  override getTopPaddingHeight(): number {
    return padding + border
  }

  override getBottomPaddingHeight(): number {
    return padding + border
  }

  override get matchDOMTag(): Readonly<Record<string, NodeMatcher>> {
    return {
      hr: (dom, context) => {
        const parent = dom.parentElement
        const own = parent?.hasAttribute('data-orli-hr') ? parent : dom
        return this.parseDOM(own, context)
      },
    }
  }

  override renderBlockStructure(node: Node, options: RenderOptions): RenderSpec {
    const attrs = this.renderAttrs({ 'data-orli-hr': 'true' }, node, options)
    const line = {
      class: `${this.className}-hr`,
      inline_style: { margin: '0px', 'border-width': `${border}px` },
    }
    return ['div', addInlineStyle(attrs, { padding: `${padding}px 0` }), ['hr', line]]
  }
}
